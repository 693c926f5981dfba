/*
 * Shows a karigar's account for a chosen period, with its summary, its pairs and wages by stage
 * and its ledger, and lets it be printed or sent by WhatsApp. The period is part of the query, so
 * changing the dates asks for another statement. Stage codes are turned into names as the answer
 * is selected, and the screen, the print and the message all use that one result. Payments in the
 * ledger can be cancelled from their own line by those who may delete.
 */
import type { KarigarStatement, StatementEntry } from '@mirvo/domain/api/production/karigars.ts';
import { daysAgoIst, todayIst } from '@mirvo/domain/dates.ts';
import { formatRupees, formatSignedMoney } from '@mirvo/domain/money.ts';
import WhatsAppIcon from '@mui/icons-material/WhatsApp';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { useActivityText } from '#topics/activity/activityText.ts';
import { printKarigarStatement } from '#topics/print/production/karigarStatement.ts';
import { karigarLedgerName, useShopProductionStages } from '#topics/print/production/texts.ts';
import { useSlipPrint } from '#topics/print/useSlipPrint.ts';
import { ReportPrintButton } from '#topics/reports/ReportPrintButton.tsx';
import { DataTable } from '#ui/DataTable.tsx';
import { DateRangeChips } from '#ui/DateRangeChips.tsx';
import { DefinitionList } from '#ui/DefinitionList.tsx';
import { FieldGrid } from '#ui/FieldGrid.tsx';
import { formatDate, joinParts } from '#ui/format.ts';
import { Hint } from '#ui/Hint.tsx';
import { ListRow } from '#ui/ListRow.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { THEME_COLOURS } from '#ui/theme.ts';
import { ToneChip } from '#ui/ToneChip.tsx';
import { TwoLines } from '#ui/TwoLines.tsx';
import { useDateRange } from '#ui/useDateRange.ts';
import { cancelKarigarPayment, statementQuery } from '../api.ts';
import { ProductionLoaded } from '../kit/failures.tsx';
import { useProductionRights } from '../kit/rights.ts';
import { CancelDialog } from '../kit/saving.tsx';
import { shareKarigarStatement, statementFigures, withStageNames } from './statementText.ts';

export function StatementCard({ karigarId }: { karigarId: string }) {
  const t = useT();
  const runSlipPrint = useSlipPrint();
  const { nameOfStage } = useShopProductionStages();
  // Starts with seven calendar days, counting both ends: on the 10th it runs from the 4th to the
  // 10th. Both dates are taken in Indian time, so they agree with each other whatever zone the
  // device is in.
  const [period, setPeriod] = useDateRange(() => ({ from: daysAgoIst(6), to: todayIst() }));
  // `select` changes what this component receives and leaves the cached answer with its codes. As
  // an inline function it runs again on every render, so stage names that arrive later than the
  // statement still replace the codes.
  const query = useQuery({
    ...statementQuery(karigarId, period),
    select: (answer) => withStageNames(answer, nameOfStage),
  });
  // Undefined until a statement has arrived, which keeps the print and share buttons away while
  // there is nothing to send. The buttons stand in the card's header, outside ProductionLoaded, so
  // they need this check of their own.
  const loaded = query.data;

  const actions = loaded && (
    <>
      <ReportPrintButton
        onPrint={() => runSlipPrint((shop, options) => printKarigarStatement(loaded, shop, options))}
      />
      <Button
        variant="outlined"
        color="success"
        startIcon={<WhatsAppIcon />}
        onClick={() => shareKarigarStatement(loaded)}
      >
        {t('common.whatsapp')}
      </Button>
    </>
  );
  return (
    <SectionCard title={t('production.statement.title')} actions={actions}>
      <Stack useFlexGap spacing={2}>
        <DateRangeChips value={period} onChange={setPeriod} />
        <ProductionLoaded query={query}>
          {(statement) => (
            <>
              <StatementSummary statement={statement} />
              <Typography component="h3" sx={{ fontWeight: 700 }}>
                {t('production.statement.ledger')}
              </Typography>
              <AccountEntries entries={statement.entries} />
            </>
          )}
        </ProductionLoaded>
      </Stack>
    </SectionCard>
  );
}

/**
 * The last figure is made large and bold by its position alone, so statementFigures has to keep
 * the closing balance at the end. The table by stage is left out when the period has no stage
 * totals, instead of showing an empty one.
 */
function StatementSummary({ statement }: { statement: KarigarStatement }) {
  const t = useT();
  return (
    <FieldGrid minWidth={300}>
      <Box
        sx={{
          p: 2,
          borderRadius: 1,
          bgcolor: THEME_COLOURS.tableHead,
          '& dd:last-child': { fontSize: 18, fontWeight: 700 },
        }}
      >
        <DefinitionList figures rows={statementFigures(statement)} />
      </Box>
      {statement.byStage.length > 0 && (
        <DataTable
          bare
          rows={statement.byStage}
          columns={[
            { header: t('production.work.stage'), bold: true, cell: (row) => row.stage },
            { header: t('common.pairs'), count: (row) => row.pairs },
            { header: t('common.amount'), money: (row) => row.amount },
          ]}
        />
      )}
    </FieldGrid>
  );
}

/**
 * Lays out the ledger twice from the same entries: as table columns, and as a ListRow for narrow
 * screens. A field added to one has to be added to the other by hand.
 */
function AccountEntries({ entries }: { entries: StatementEntry[] }) {
  const t = useT();
  const activityText = useActivityText();
  // Decides in both layouts whether cancelling is offered. Without it, the wide table gets `false`
  // in place of the last column, so no empty column remains.
  const { canDelete } = useProductionRights();
  // Shared by the narrow row and the wide column, so both tell an entry the same way. The note is
  // built from a code and its parameters, where withStageNames has already put the stage's name.
  const describe = ({ type, cancelled, refNo, noteCode, noteParams, note }: StatementEntry) => (
    <TwoLines
      main={
        <>
          <b>{karigarLedgerName(type)}</b> {cancelled && <ToneChip label={t('production.cancelled')} />}
        </>
      }
      sub={joinParts(refNo, activityText('supplierLedger', noteCode, noteParams, note))}
    />
  );
  return (
    <DataTable
      bare
      rows={entries}
      rowKey={(entry) => entry.id}
      narrowRow={(entry) => (
        <ListRow
          title={describe(entry)}
          sub={formatDate(entry.date)}
          chips={canDelete && <CancelPaymentButton entry={entry} />}
          right={formatSignedMoney(entry.amount)}
          rightSub={formatRupees(entry.balance)}
        />
      )}
      rowTone={(entry) => entry.cancelled && 'muted'}
      empty={<Hint>{t('production.statement.noEntries')}</Hint>}
      columns={[
        { header: t('common.date'), noWrap: true, cell: (entry) => formatDate(entry.date) },
        { header: t('production.statement.what'), cell: describe },
        {
          header: t('common.amount'),
          align: 'right',
          bold: true,
          noWrap: true,
          // The sign is kept here but dropped in the cancel dialog: -50000 is formatted with its
          // sign in the ledger and as 50000 in the question.
          cell: (entry) => formatSignedMoney(entry.amount),
        },
        { header: t('production.statement.balance'), money: (entry) => entry.balance },
        canDelete && { header: '', align: 'right', cell: (entry) => <CancelPaymentButton entry={entry} /> },
      ]}
    />
  );
}

/**
 * Both layouts put this on every entry when the user may delete, so it decides for itself whether
 * there is anything to cancel.
 */
function CancelPaymentButton({ entry: { paymentId, cancelled, type, amount, date } }: { entry: StatementEntry }) {
  const t = useT();
  // The dialog hangs on this state and not on `cancelled`. If the ledger refreshes with the
  // payment already cancelled, the button goes but the open dialog stays until it closes itself.
  const [asking, setAsking] = useState(false);
  // Entries without a payment behind them, having no paymentId, get no button. The check stands
  // after the hooks, since returning before them would change their order between renders.
  if (!paymentId) return null;
  return (
    <>
      {!cancelled && (
        <Button size="small" color="error" onClick={() => setAsking(true)}>
          {t('production.pay.cancel')}
        </Button>
      )}
      {asking && (
        <CancelDialog
          title={t('production.pay.cancelTitle')}
          body={t('production.pay.cancelBody', {
            what: karigarLedgerName(type),
            amount: formatRupees(Math.abs(amount)),
            date: formatDate(date),
          })}
          confirmLabel={t('production.pay.cancel')}
          onConfirm={(reason) => cancelKarigarPayment(paymentId, reason)}
          onClose={() => setAsking(false)}
        />
      )}
    </>
  );
}
