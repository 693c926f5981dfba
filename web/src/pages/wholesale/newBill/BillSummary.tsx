import type { WholesalePreview } from '@mirvo/domain/api/wholesale/bills.ts';
import { todayIst } from '@mirvo/domain/dates.ts';
import { formatPercent, formatRupees } from '@mirvo/domain/money.ts';
import { PAYMENT_MODES } from '@mirvo/domain/paymentModes.ts';
import Alert from '@mui/material/Alert';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { CheckField } from '#ui/CheckField.tsx';
import { DateField } from '#ui/DateField.tsx';
import { joinParts } from '#ui/format.ts';
import { Hint } from '#ui/Hint.tsx';
import { LoadingBlock } from '#ui/LoadingBlock.tsx';
import { toOptions } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { Outdated } from '#ui/Outdated.tsx';
import { RupeeField } from '#ui/RupeeField.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import { ToggleChoice } from '#ui/ToggleChoice.tsx';
import { Verdict } from '#ui/Verdict.tsx';
import { WholesaleTotalsPanel } from '../bills/WholesaleTotalsPanel.tsx';
import { SaveButton, ShortageAlert } from '../entry/summaryParts.tsx';
import { useWholesaleRights } from '../frame/rights.ts';
import { WholesaleErrorBox } from '../frame/WholesaleErrorBox.tsx';
import { Wrap } from '../kit/text.tsx';
import { WholesalePaymentEditor } from '../kit/WholesalePaymentEditor.tsx';
import type { NewBill } from './useNewBill.ts';

const CHARGES_GST_RATES = [0, 500, 1200, 1800];

export function BillSummary({ bill }: { bill: NewBill }) {
  const t = useT();
  const { form, preview, money } = bill;
  const [wasPaying] = useState(form.values.terms === 'now');
  if (!bill.hasLines) return <Hint>{t('wholesale.bill.addLines')}</Hint>;
  return (
    <>
      {preview ? <Figures preview={preview} stale={bill.stale} /> : !bill.error && <LoadingBlock />}
      <WholesaleErrorBox error={bill.error} onRetry={bill.askAgain} />
      <Box sx={{ display: 'flex', gap: 1 }}>
        <RupeeField label={t('wholesale.bill.charges')} {...form.field('charges')} />
        {Boolean(form.values.charges) && preview?.taxMode !== 'NONE' && (
          <OptionSelect
            label={t('wholesale.bill.chargesGst')}
            options={toOptions(CHARGES_GST_RATES, formatPercent)}
            {...form.field('chargesGstBp')}
            sx={{ flex: '0 0 110px' }}
          />
        )}
      </Box>
      <ToggleChoice
        fullWidth
        aria-label={t('wholesale.pay.title')}
        options={toOptions(['credit', 'now'] as const, (terms) => t(`wholesale.pay.${terms}`))}
        {...form.field('terms')}
      />
      {form.values.terms === 'now' && <PaidNow autoFocus={!wasPaying} bill={bill} />}
      {money.setOff > 0 && <Hint>{t('wholesale.pay.setOff', { amount: formatRupees(money.setOff) })}</Hint>}
      {preview && money.onCredit > 0 && <OnCredit bill={bill} preview={preview} />}
      <TextInput label={t('common.notes')} maxLength={300} {...form.field('notes')} />
    </>
  );
}

export function SaveBillButton({ bill: { hasLines, preview, money, canSave, stale, saving } }: { bill: NewBill }) {
  const t = useT();
  const label = joinParts(t('wholesale.bill.save'), preview && formatRupees(money.total));
  return hasLines && <SaveButton label={label} enabled={canSave} pending={stale} saving={saving} />;
}

function Figures({ preview, stale }: { preview: WholesalePreview; stale: boolean }) {
  const t = useT();
  const { seeCost } = useWholesaleRights();
  const { totals, pack, taxMode, interState, shortages } = preview;
  return (
    <>
      <div>
        <Outdated when={stale}>
          <WholesaleTotalsPanel
            figures={{ ...totals, taxMode, interState }}
            packing={{ ...pack, pairs: totals.pairs }}
          />
          {seeCost && totals.profit != null && (
            <Hint>
              {t('wholesale.bill.profit')}: {formatRupees(totals.profit, 0)}
            </Hint>
          )}
        </Outdated>
      </div>
      <ShortageAlert shortages={shortages} />
    </>
  );
}

function PaidNow({ bill: { form, money }, autoFocus }: { bill: NewBill; autoFocus: boolean }) {
  const t = useT();
  const [only, second] = money.rows;
  const { paidWhole } = form.values;
  return (
    <>
      <WholesalePaymentEditor
        autoFocus={autoFocus}
        modes={PAYMENT_MODES}
        value={money.rows}
        onChange={(rows) =>
          form.set({ rows, paidWhole: paidWhole && rows.length === 1 && rows[0]?.amount === only?.amount })
        }
      />
      {!second && !only?.amount && money.onCredit > 0 && (
        <Button variant="outlined" onClick={() => form.set({ paidWhole: true })}>
          {t('wholesale.pay.full', { amount: formatRupees(money.onCredit) })}
        </Button>
      )}
      {money.advance > 0 && (
        <div>
          <CheckField
            label={t('wholesale.pay.useAdvance', { amount: formatRupees(money.advance) })}
            {...form.field('useAdvance')}
          />
        </div>
      )}
      {money.paid > money.total && <Hint color="error">{t('wholesale.pay.over')}</Hint>}
    </>
  );
}

function OnCredit({ bill: { form, money, entry }, preview }: { bill: NewBill; preview: WholesalePreview }) {
  const t = useT();
  const { credit } = useWholesaleRights();
  const { needsApproval, reasons, over, daysOverdue } = preview.credit;
  const why = reasons.includes('OVER_LIMIT')
    ? t('wholesale.pay.overLimit', { amount: formatRupees(over, 0) })
    : t('wholesale.pay.partyOverdue', { count: daysOverdue });
  return (
    <>
      <Wrap spread>
        {t('wholesale.pay.onCredit')} <Verdict bad>{formatRupees(money.onCredit)}</Verdict>
      </Wrap>
      <DateField
        look="around"
        label={t('wholesale.dueDate')}
        helperText={t('wholesale.pay.dueHelp', { count: entry.party?.creditDays })}
        min={todayIst()}
        value={form.values.dueDate || preview.dueDate}
        onChange={(dueDate) => form.set({ dueDate })}
      />
      {form.values.terms === 'credit' && needsApproval && (
        <Alert severity="warning">
          {why} {t('wholesale.pay.ownerAsk')}
        </Alert>
      )}
      {!credit && <Alert severity="error">{t('wholesale.pay.noCreditPerm')}</Alert>}
    </>
  );
}
