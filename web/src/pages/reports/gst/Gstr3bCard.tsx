/*
 * Fetches the GSTR-3B figures for a period and shows them from top to bottom as outward supplies,
 * the split by tax head, inter-state supplies, input tax credit and the amount payable. Figure
 * draws the single amounts, and ReportTable the inter-state rows. Nearly all amounts are shown as
 * the query returns them; the total GST on outward supplies is the one added up here, by totalGst.
 */
import type { ReportColumn } from '@mirvo/domain/api/reports.ts';
import type { DateRange } from '@mirvo/domain/dates.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import { totalGst } from '@mirvo/domain/taxRows.ts';
import Box from '@mui/material/Box';
import Card from '@mui/material/Card';
import { useQuery } from '@tanstack/react-query';
import { useT } from '#platform/messages.ts';
import { ReportTable } from '#topics/reports/ReportTable.tsx';
import { Hint } from '#ui/Hint.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { MoneyText } from '#ui/MoneyText.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { THEME_COLOURS } from '#ui/theme.ts';
import { gstr3bQuery } from '../api.ts';
import { GstHelpText, ReportLink, Subsection } from './texts.tsx';

/**
 * The keys name fields of the interStateUnregistered rows, so they have to change together with
 * that answer.
 */
const INTER_STATE_COLUMNS: ReportColumn[] = [
  { key: 'posName', type: 'text', label: 'Place of supply' },
  { key: 'taxable', type: 'money', label: 'Taxable' },
  { key: 'igst', type: 'money', label: 'IGST' },
];

const FIGURES = { display: 'flex', flexWrap: 'wrap', alignItems: 'baseline', columnGap: 5, rowGap: 1, mb: 0.5 };
/**
 * The child selector gives each Figure its padding and background, so Figure needs no variant for
 * this grid. The three columns start at the sm width; below it the heads stack in one column.
 */
const HEADS = {
  display: 'grid',
  gridTemplateColumns: { sm: 'repeat(3, 1fr)' },
  gap: 1.5,
  '& > *': { p: 1.5, borderRadius: 1, bgcolor: 'background.default' },
};

/**
 * The money props are spread after size={18}, so a size from the caller wins and 18 holds only
 * when none is passed. Placed the other way round, the larger headline figures would shrink to 18.
 */
function Figure({ label, ...money }: { label: string; value: number; size?: number; color?: string }) {
  return (
    <div>
      <Hint>{label}</Hint>
      <MoneyText bold size={18} {...money} />
    </div>
  );
}

/**
 * Two parts depend on the data: the inter-state table needs at least one row, and blocked credit
 * must be above zero. The other figures stay on screen even at zero, so a payable of 0 is still
 * shown.
 */
export function Gstr3bCard({ period }: { period: DateRange }) {
  const t = useT();
  const query = useQuery(gstr3bQuery(period));
  // The split under the payable figure is a single message, so its three amounts are formatted
  // here before they go in, unlike those that MoneyText formats.
  return (
    <SectionCard title={t('reports.gst.gstr3bTitle')}>
      <GstHelpText>{t('reports.gst.gstr3bHelp')}</GstHelpText>
      <Loaded query={query}>
        {({ outward, interStateUnregistered, itc, itcBlocked, payable }) => (
          <>
            <Box sx={FIGURES}>
              <Figure label={t('reports.gst.r3.outward')} value={outward.taxable} size={24} />
              <Figure label={t('reports.col.gst')} value={totalGst(outward)} size={24} />
            </Box>
            <GstHelpText>{t('reports.gst.r3Help.outward')}</GstHelpText>
            <Box sx={HEADS}>
              {(['igst', 'cgst', 'sgst'] as const).map((head) => (
                <Figure key={head} label={t(`reports.col.${head}`)} value={outward[head]} />
              ))}
            </Box>
            {interStateUnregistered.length > 0 && (
              <>
                <Subsection title={t('reports.gst.r3.interState')} help={t('reports.gst.r3Help.interState')} />
                <Card>
                  <ReportTable columns={INTER_STATE_COLUMNS} rows={interStateUnregistered} />
                </Card>
              </>
            )}
            <Subsection title={t('reports.gst.itcTitle')} help={t('reports.gst.itcHelp')} />
            <Box sx={FIGURES}>
              <Figure label={t('reports.meta.itc')} value={itc.total} color={THEME_COLOURS.success} />
              {itcBlocked > 0 && (
                <Figure label={t('reports.meta.itcBlocked')} value={itcBlocked} color={THEME_COLOURS.alert} />
              )}
              <Figure label={t('reports.meta.payable')} value={payable.total} size={24} color={THEME_COLOURS.brown} />
            </Box>
            <Hint>
              {t('reports.gst.payableSplit', {
                igst: formatRupees(payable.igst),
                cgst: formatRupees(payable.cgst),
                sgst: formatRupees(payable.sgst),
              })}
            </Hint>
            <ReportLink code="gst-itc" period={period}>
              {t('reports.gst.openItc')}
            </ReportLink>
          </>
        )}
      </Loaded>
    </SectionCard>
  );
}
