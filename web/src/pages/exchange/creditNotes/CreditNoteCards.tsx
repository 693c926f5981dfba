import type { CreditNoteView } from '@mirvo/domain/api/creditNotes.ts';
import { gstOf } from '@mirvo/domain/gst.ts';
import { formatPercent, formatRupees } from '@mirvo/domain/money.ts';
import Box from '@mui/material/Box';
import Link from '@mui/material/Link';
import Typography from '@mui/material/Typography';
import { Link as RouterLink } from 'react-router';
import { useT } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { translateCodeOrWords } from '#ui/codeLabels.ts';
import { DataTable } from '#ui/DataTable.tsx';
import { DefinitionList } from '#ui/DefinitionList.tsx';
import { formatDate, formatDateTime, joinParts } from '#ui/format.ts';
import { Hint } from '#ui/Hint.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { THEME_COLOURS } from '#ui/theme.ts';
import { ToneChip } from '#ui/ToneChip.tsx';
import { TwoLines } from '#ui/TwoLines.tsx';
import { AmountRow } from '../AmountRow.tsx';
import { colourAndSizeText, customerText } from '../texts.ts';

const CONDITION_TONES = { RESALEABLE: 'success', SECONDS: 'warning', DAMAGED: 'error' } as const;

function ReturnedPair({ line }: { line: CreditNoteView['lines'][number] }) {
  const t = useT();
  return (
    <Box sx={{ minWidth: 150 }}>
      <TwoLines main={<b>{joinParts(line.articleNo, line.name)}</b>} sub={colourAndSizeText(line)} />
      <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: 0.5, mt: 0.5 }}>
        <ToneChip tone="accent" label={t(`exchange.reason.${line.reason}`)} />
        <ToneChip tone={CONDITION_TONES[line.condition]} label={t(`exchange.condition.${line.condition}`)} />
      </Box>
    </Box>
  );
}

export function ReturnedPairsCard({ creditNote: note, lines }: CreditNoteView) {
  const t = useT();
  const taxed = note.taxMode === 'GST';
  const taxes = note.interState ? (['igst'] as const) : (['cgst', 'sgst'] as const);
  return (
    <SectionCard flush title={t('exchange.cn.lines', { count: note.pairs })}>
      <DataTable
        bare
        rows={lines}
        columns={[
          { header: t('exchange.cn.pair'), cell: (line) => <ReturnedPair line={line} /> },
          { header: t('common.qty'), count: (line) => line.qty },
          { header: t('exchange.cn.paidEach'), money: (line) => line.paidPerPair },
          taxed && {
            header: t('exchange.cn.gstBack'),
            align: 'right',
            cell: (line) => <TwoLines main={formatRupees(gstOf(line))} sub={formatPercent(line.gstRateBp)} />,
          },
          { header: t('exchange.cn.credit'), bold: true, money: (line) => line.total },
        ]}
      />
      <Box sx={{ maxWidth: { sm: 352 }, ml: 'auto', p: 2 }}>
        {taxed && <AmountRow label={t('exchange.cn.taxable')} amount={note.taxable} />}
        {taxed && taxes.map((tax) => <AmountRow key={tax} label={tax.toUpperCase()} amount={note[tax]} />)}
        {note.roundOff !== 0 && <AmountRow label={t('exchange.cn.roundOff')} amount={note.roundOff} />}
        <AmountRow big label={t('exchange.cn.credit')} amount={note.total} />
        {taxed && !note.noBill && (
          <Typography variant="caption" color="textSecondary">
            {t('exchange.cn.gstNote')}
          </Typography>
        )}
      </Box>
    </SectionCard>
  );
}

export function CreditUseCard({ creditNote: note, exchangeInvoice, customerBalance }: CreditNoteView) {
  const t = useT();
  const refundModes = (note.refunds ?? []).map(({ mode }) => translateCodeOrWords('exchange.mode', mode)).join(', ');
  const uses = [
    { label: t('exchange.cn.usedOnBill'), amount: note.usedOnExchange, caption: exchangeInvoice?.number },
    { label: t('exchange.cn.udhaarSetOff'), amount: note.udhaarAdjusted },
    { label: t('exchange.cn.refunded'), amount: note.refundAmount, caption: refundModes },
    { label: t('exchange.cn.balanceKept'), amount: note.balanceAmount },
  ].filter(({ amount }) => amount > 0);
  return (
    <SectionCard title={t('exchange.cn.where')}>
      {uses.map((use) => (
        <AmountRow key={use.label} {...use} />
      ))}
      {uses.length === 0 && <Typography color="textSecondary">{t('exchange.cn.nothingUsed')}</Typography>}
      {note.customerId && (
        <Box sx={{ mt: 1, px: 1.5, py: 0.5, borderRadius: 1, bgcolor: THEME_COLOURS.chipFill }}>
          <AmountRow bold label={t('exchange.cn.customerBalance')} amount={customerBalance} />
        </Box>
      )}
      {note.loyaltyReversed > 0 && (
        <Hint sx={{ mt: 1 }}>{t('exchange.cn.points', { count: note.loyaltyReversed })}</Hint>
      )}
    </SectionCard>
  );
}

function linked(to: string, text: string, remark?: string | false | null) {
  return (
    <>
      <Link component={RouterLink} to={to}>
        {text}
      </Link>
      {remark && (
        <>
          {' '}
          · <span style={{ whiteSpace: 'nowrap' }}>{remark}</span>
        </>
      )}
    </>
  );
}

export function NoteFactsCard({ creditNote: note, invoice, exchangeInvoice }: CreditNoteView) {
  const t = useT();
  const customer = customerText(note.customer);
  const saleBill =
    invoice && linked(path`/invoices/${invoice.id}`, invoice.number, note.invoiceDate && formatDate(note.invoiceDate));
  return (
    <SectionCard title={t('common.details')}>
      <DefinitionList
        rows={[
          [t('exchange.cn.kindCol'), joinParts(t(`exchange.kind.${note.kind}`), t(`exchange.reason.${note.reason}`))],
          [t('common.customer'), note.customerId ? linked(path`/customers/${note.customerId}`, customer) : customer],
          [t('exchange.cn.bill'), note.noBill ? t('exchange.cn.noBill') : saleBill],
          exchangeInvoice && [
            t('exchange.cn.exchangeBill'),
            linked(
              path`/invoices/${exchangeInvoice.id}`,
              exchangeInvoice.number,
              exchangeInvoice.status !== 'ACTIVE' && t('exchange.cn.cancelled'),
            ),
          ],
          !note.noBill && [t('exchange.cn.window'), t(note.withinWindow ? 'exchange.cn.inWindow' : 'exchange.cn.late')],
          [t('exchange.cn.takenBy'), joinParts(note.staffName, formatDateTime(note.createdAt))],
          note.notes && [t('common.notes'), note.notes],
        ]}
      />
    </SectionCard>
  );
}
