/*
 * Fetches the GSTR-1 summary for a period and shows it as a section card: a tax check chip, a
 * table of the return's parts, a line for each document series and links to two reports. The row
 * lists are reduced to counts and sums before they reach the table, which only lays them out. The
 * exported card alone runs the query; the other components get their data through props.
 */
import type { DocumentTax, Gstr1Summary, IssuedNumbers, TaxPart } from '@mirvo/domain/api/gst.ts';
import type { DateRange } from '@mirvo/domain/dates.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import { sumTaxableAndTax } from '@mirvo/domain/taxRows.ts';
import Card from '@mui/material/Card';
import Typography from '@mui/material/Typography';
import { useQuery } from '@tanstack/react-query';
import { useT } from '#platform/messages.ts';
import { ExportButton } from '#topics/reports/ExportButton.tsx';
import { reportEnumLabel } from '#topics/reports/labels.ts';
import { DataTable } from '#ui/DataTable.tsx';
import { joinParts } from '#ui/format.ts';
import { ListRow } from '#ui/ListRow.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { THEME_COLOURS } from '#ui/theme.ts';
import { TwoLines } from '#ui/TwoLines.tsx';
import { gstr1Query } from '../api.ts';
import { TaxCheckChip } from '../panels/TaxCheckChip.tsx';
import { GstHelpText, ReportLink, Subsection } from './texts.tsx';

/**
 * Counts rows as they stand. byDocument spreads this result first and sets count after it, an
 * order that lets its own count win. With three rows, two of them under the same number, byRow
 * counts 3 and byDocument 2, while the sums take in all three rows either way.
 */
const byRow = (rows: readonly TaxPart[]) => ({ count: rows.length, ...sumTaxableAndTax(rows) });

/** A document with two rates has two rows, and counts once. */
const byDocument = (rows: readonly DocumentTax[]) => ({
  ...byRow(rows),
  count: new Set(rows.map(({ number }) => number)).size,
});

/**
 * The HSN rows arrive as one list and are split here by supply, so a row with another supply value
 * would appear in neither part. A part without rows still gets its line, with a count of 0.
 */
function Gstr1PartsTable({ b2b, b2cl, b2cs, cdnr, cdnur, hsn }: Gstr1Summary) {
  const t = useT();
  // Each key also ends two message names, reports.gst.r1 and reports.gst.r1Help, so a new part
  // needs both texts. Without "as const" the keys would widen to string and the compiler would
  // lose track of which names are built.
  const parts = [
    { key: 'b2b', ...byDocument(b2b) },
    { key: 'b2cl', ...byDocument(b2cl) },
    { key: 'b2cs', ...byRow(b2cs) },
    { key: 'cdnr', ...byDocument(cdnr) },
    { key: 'cdnur', ...byDocument(cdnur) },
    { key: 'hsnB2b', ...byRow(hsn.filter(({ supply }) => supply === 'B2B')) },
    { key: 'hsnB2c', ...byRow(hsn.filter(({ supply }) => supply === 'B2C')) },
  ] as const;
  // The same figures are laid out twice, as a list row and as columns, so a change to one layout
  // usually belongs in the other too. The list row formats its own money, while the columns hand
  // over plain numbers.
  return (
    <Card>
      <DataTable
        bare
        rows={parts}
        narrowRow={({ key, count, taxable, gst }) => (
          <ListRow
            title={`${t(`reports.gst.r1.${key}`)} (${count})`}
            sub={t(`reports.gst.r1Help.${key}`)}
            right={formatRupees(taxable)}
            rightSub={`${t('reports.col.gst')} ${formatRupees(gst)}`}
          />
        )}
        columns={[
          {
            header: t('reports.gst.section'),
            cell: ({ key }) => (
              <TwoLines main={<b>{t(`reports.gst.r1.${key}`)}</b>} sub={t(`reports.gst.r1Help.${key}`)} />
            ),
          },
          { header: t('reports.gst.count'), count: (part) => part.count },
          { header: t('reports.col.taxable'), money: (part) => part.taxable },
          { header: t('reports.col.gst'), money: (part) => part.gst },
        ]}
      />
    </Card>
  );
}

/**
 * The numbers are shown as received; net is not worked out again from total and cancelled. The
 * missing count is added in the alert colour only when above zero, so an unbroken series stays a
 * plain line.
 */
function SeriesLine({ nature, series, total, cancelled, net, missing }: IssuedNumbers) {
  const t = useT();
  return (
    <Typography variant="body2" sx={{ mb: 0.5 }}>
      <b>{joinParts(reportEnumLabel('nature', nature), series)}</b> —{' '}
      {t('reports.gst.docsLine', { total, cancelled, net })}
      {missing > 0 && (
        <b style={{ color: THEME_COLOURS.alert }}> · {t('reports.gst.docsMissing', { count: missing })}</b>
      )}
    </Typography>
  );
}

/**
 * The one period goes to the query, both exports and both report links, which keeps them all on
 * the same dates.
 */
export function Gstr1Card({ period }: { period: DateRange }) {
  const t = useT();
  const query = useQuery(gstr1Query(period));
  // The export buttons sit outside Loaded and so must test query.data themselves. An absent check
  // counts as failed, because only a true ok passes. The series lines are keyed by index, which
  // does no harm as they hold no state of their own.
  return (
    <SectionCard
      title={t('reports.gst.gstr1Title')}
      actions={
        query.data && (
          <>
            <ExportButton url="/gst/gstr1/xlsx" params={period} name="gstr1.xlsx" label={t('reports.gst.excel')} />
            <ExportButton url="/gst/gstr1/json" params={period} name="gstr1.json" label={t('reports.gst.json')} />
          </>
        )
      }
    >
      <GstHelpText>{t('reports.gst.gstr1Help')}</GstHelpText>
      <Loaded query={query}>
        {(gstr1) => (
          <>
            <TaxCheckChip ok={gstr1.check?.ok === true} />
            <Gstr1PartsTable {...gstr1} />
            <Subsection title={t('reports.gst.docsTitle')} help={t('reports.gst.docsHelp')} />
            {gstr1.docs.length === 0 && <Typography variant="body2">{t('reports.noRowsPeriod')}</Typography>}
            {gstr1.docs.map((series, index) => (
              <SeriesLine key={index} {...series} />
            ))}
            <ReportLink code="gst-register" period={period}>
              {t('reports.gst.openRegister')}
            </ReportLink>
            <ReportLink code="gst-hsn" period={period}>
              {t('reports.gst.openHsn')}
            </ReportLink>
          </>
        )}
      </Loaded>
    </SectionCard>
  );
}
