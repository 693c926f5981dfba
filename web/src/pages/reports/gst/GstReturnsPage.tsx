import type { DateRange } from '@mirvo/domain/dates.ts';
import Alert from '@mui/material/Alert';
import Box from '@mui/material/Box';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useSearchParams } from 'react-router';
import { useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { useCurrentShop } from '#platform/shop.ts';
import { useToday } from '#platform/today.ts';
import { DateRangePresetPicker } from '#topics/reports/DateRangePresetPicker.tsx';
import { ExportButton, useMayExport } from '#topics/reports/ExportButton.tsx';
import { ReportTable } from '#topics/reports/ReportTable.tsx';
import { EmptyState } from '#ui/EmptyState.tsx';
import { formatDate } from '#ui/format.ts';
import { Hint } from '#ui/Hint.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { toOptions } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { PageHeader } from '#ui/PageHeader.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { ToggleChoice } from '#ui/ToggleChoice.tsx';
import { reportQuery, reportSheetPath } from '../api.ts';
import { gstMonthLabel, gstPeriodState, gstQuarterLabel } from './gstPeriod.ts';
import { GstProblemsList } from './GstProblemsList.tsx';
import { Gstr1Card } from './Gstr1Card.tsx';
import { Gstr3bCard } from './Gstr3bCard.tsx';
import { GstHelpText } from './texts.tsx';

const ROW = { display: 'flex', flexWrap: 'wrap', alignItems: 'center', gap: 2 };

/**
 * The three parts get the same period, and the problems come above the two returns.
 */
function RegularGstReturns({ period }: { period: DateRange }) {
  return (
    <>
      <GstProblemsList period={period} />
      <Gstr1Card period={period} />
      <Gstr3bCard period={period} />
    </>
  );
}

function TurnoverStatement({ period }: { period: DateRange }) {
  const t = useT();
  // Asks with the same code and period as `Returns`, so both use one cached answer and the
  // statement needs no request of its own once that is in.
  const turnover = useQuery(reportQuery('gst-turnover', period));
  // Undefined until the answer is in, and then no help text shows. Two schemes have a text; under
  // another one the table stands alone.
  const gstMode = turnover.data?.meta.gstMode;
  return (
    <SectionCard
      title={t('reports.gst.turnoverTitle')}
      actions={
        turnover.data && (
          <ExportButton
            url={reportSheetPath('gst-turnover')}
            params={period}
            name="turnover.xlsx"
            label={t('reports.excel')}
          />
        )
      }
    >
      {gstMode === 'COMPOSITION' && <GstHelpText>{t('reports.gst.turnoverHelpComposition')}</GstHelpText>}
      {gstMode === 'UNREGISTERED' && <GstHelpText>{t('reports.gst.turnoverHelp')}</GstHelpText>}
      <Loaded query={turnover}>
        {({ columns, rows, totals }) => (
          <ReportTable columns={columns} rows={rows} totals={totals} empty={t('reports.noRowsPeriod')} />
        )}
      </Loaded>
    </SectionCard>
  );
}

/** Follows the page's period until a range is picked here. */
function TallyExportCard({ period }: { period: DateRange }) {
  const t = useT();
  // Undefined means that nothing was picked, which is why the range is worked out on each render
  // instead of copying `period` into the state, where it would stop following the page.
  const [picked, setPicked] = useState<DateRange>();
  const range = picked ?? period;
  // Stands after the other hooks, so leaving early here doesn't change which hooks run in this
  // component.
  if (!useMayExport()) return null;
  return (
    <SectionCard title={t('reports.gst.tallyTitle')}>
      <GstHelpText>{t('reports.gst.tallyHelp')}</GstHelpText>
      <Box sx={ROW}>
        <DateRangePresetPicker value={range} onChange={setPicked} presets={['thisMonth', 'lastMonth', 'thisFy']} />
        <ExportButton
          variant="contained"
          url="/gst/tally"
          params={range}
          name="tally.xml"
          label={t('reports.gst.tallyButton')}
        />
      </Box>
      <Alert severity="info" sx={{ mt: 2 }}>
        {t('reports.gst.tallyNote')}
      </Alert>
    </SectionCard>
  );
}

function Returns({ regular }: { regular: boolean }) {
  const t = useT();
  // The address is the one place where the chosen period is kept, so a reload or a shared link
  // opens the same period.
  const [address, setAddress] = useSearchParams();
  // The result depends on the address and today's date alone: which kind of period is in force,
  // which ones are offered, and the newest of each kind.
  const { mode, offered, chosen, period, newest } = gstPeriodState(address, useToday());
  // After a change of scheme the months before are still filed as they were billed.
  const filed = useQuery(reportQuery('gst-turnover', period)).data?.meta;
  // Until the period's answer arrives, or if it lacks the field, the shop's present scheme
  // decides. Say the shop is now on composition, so `regular` is false: a month whose answer has
  // `hasReturns` true still gets its returns.
  const hasReturns = filed?.hasReturns ?? regular;
  // Worked out apart from `hasReturns`, so the answer can call for both sections. An answer with
  // `gstMode` REGULAR hides the statement even when the shop has since left that scheme.
  const isOnTurnover = filed?.gstMode ? filed.gstMode !== 'REGULAR' : !regular;
  // Replaces the whole query string with one field, so a month and a quarter can't stand in the
  // address together. `replace` keeps each choice out of the browser history, so Back leaves the
  // page. Switching the kind of period passes that kind's newest entry, since a chosen month is no
  // valid choice among quarters.
  const choose = (field: typeof mode, month: string) => setAddress({ [field]: month }, { replace: true });
  const modeLabel = (field: typeof mode) => t(field === 'm' ? 'reports.gst.month' : 'reports.gst.quarter');
  return (
    <>
      <SectionCard>
        <Box sx={ROW}>
          <ToggleChoice
            aria-label={t('reports.gst.periodKind')}
            value={mode}
            options={toOptions(['m', 'q'] as const, modeLabel)}
            onChange={(field) => choose(field, newest[field])}
          />
          <OptionSelect
            label={modeLabel(mode)}
            value={chosen}
            options={toOptions(offered, mode === 'm' ? gstMonthLabel : gstQuarterLabel)}
            onChange={(month) => choose(mode, month)}
            sx={{ width: 'auto', minWidth: mode === 'm' ? 200 : 240, maxWidth: '100%' }}
          />
          <Hint>{`${formatDate(period.from)} – ${formatDate(period.to)}`}</Hint>
        </Box>
      </SectionCard>
      {isOnTurnover && <TurnoverStatement period={period} />}
      {hasReturns && <RegularGstReturns period={period} />}
      <TallyExportCard period={period} />
    </>
  );
}

export function GstReturnsPage() {
  const t = useT();
  const rights = useCurrentStaffRights();
  // A return is nothing but totals.
  const allowed = rights.can('reports') && rights.special('seeTotals');
  // Undefined while the shop loads. The page then counts it as regular and shows the general
  // subtitle; both are corrected when the shop arrives. Without the rights, `Returns` is not
  // mounted, so none of its queries run.
  const shop = useCurrentShop().data;
  return (
    <>
      <PageHeader
        back="/reports"
        title={t('reports.gst.title')}
        subtitle={allowed && (shop?.gstin ? `GSTIN ${shop.gstin}` : t('reports.gst.sub'))}
      />
      {allowed ? (
        <Returns regular={!shop || shop.settings.gstMode === 'REGULAR'} />
      ) : (
        <EmptyState title={t('reports.noAccess')} />
      )}
    </>
  );
}
