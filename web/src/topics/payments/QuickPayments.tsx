import type { PreviewCustomer } from '@mirvo/domain/api/sales.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import { PAYMENT_MODES, type TenderMode } from '@mirvo/domain/paymentModes.ts';
import Box from '@mui/material/Box';
import Chip from '@mui/material/Chip';
import type { ReactNode } from 'react';
import { type Translate, useT } from '#platform/messages.ts';
import { TONE_COLOURS } from '#ui/tones.ts';
import { type BillPaymentRow, fillRest, pointValue, proposePayment } from './billPayments.ts';

interface Props {
  rows: BillPaymentRow[];
  total: number;
  modes: TenderMode[];
  customer: PreviewCustomer | null;
  onChange: (rows: BillPaymentRow[]) => void;
}

function restChoices(
  t: Translate,
  customer: PreviewCustomer | null,
): { mode: TenderMode; label: string; limit?: number }[] {
  const advance = customer?.balances.ADVANCE ?? 0;
  const creditNote = customer?.balances.CREDIT_NOTE ?? 0;
  const points = customer?.loyalty.maxRedeemable ?? 0;
  return [
    { mode: 'UDHAAR', label: t('billing.pay.restUdhaar') },
    { mode: 'ADVANCE', label: t('billing.pay.useAdvance', { amount: formatRupees(advance, 0) }), limit: advance },
    {
      mode: 'CREDIT_NOTE',
      label: t('billing.pay.useCreditNote', { amount: formatRupees(creditNote, 0) }),
      limit: creditNote,
    },
    { mode: 'LOYALTY', label: t('billing.pay.usePoints', { points }), limit: points * pointValue(customer) },
  ];
}

const LINE = { display: 'flex', flexWrap: 'wrap', alignItems: 'center', gap: 1 };

/** One tap for the usual ways to pay: everything in one mode. */
export function QuickPayments({ rows, onChange }: Pick<Props, 'rows' | 'onChange'>) {
  const t = useT();
  const onlyMode = rows.length === 1 ? rows[0]?.mode : undefined;
  return (
    <Box sx={{ ...LINE, mb: 0.5 }}>
      {PAYMENT_MODES.map((mode) => (
        <Chip
          key={mode}
          label={t('billing.pay.all', { mode: t(`billing.tender.${mode}`) })}
          aria-pressed={mode === onlyMode}
          color={mode === onlyMode ? 'primary' : 'default'}
          variant={mode === onlyMode ? 'filled' : 'outlined'}
          onClick={() => onChange(proposePayment(mode))}
        />
      ))}
    </Box>
  );
}

/**
 * One tap for the rest: as udhaar, or from what the customer has with the shop. That comes with the server's answer, so it
 * stands last, after `children`, and has a second line kept for it: nothing that is about to be pressed moves.
 */
export function RestPayments({ rows, total, modes, customer, onChange, children }: Props & { children: ReactNode }) {
  const t = useT();
  return (
    <Box sx={{ ...LINE, alignContent: 'start', my: -1, minHeight: { sm: 84 } }}>
      {children}
      {restChoices(t, customer)
        .filter(({ mode }) => modes.includes(mode))
        .map(({ mode, label, limit }) => (
          <Chip
            key={mode}
            label={label}
            onClick={() => onChange(fillRest(rows, total, mode, limit))}
            sx={{ bgcolor: TONE_COLOURS.accent.bg }}
          />
        ))}
    </Box>
  );
}
