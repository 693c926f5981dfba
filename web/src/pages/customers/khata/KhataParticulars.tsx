/*
 * Draws the description of one ledger row: what happened, the document it refers to, a due date, a
 * note and, for a money voucher, the actions on it. The texts and links are derived by the helpers
 * in khataRows, and rights decide what can be opened or cancelled. Reprinting first fetches the
 * full voucher, while cancelling posts a reason and then refreshes the money queries.
 */
import { formatRupees } from '@mirvo/domain/money.ts';
import PrintOutlinedIcon from '@mui/icons-material/PrintOutlined';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import MuiLink from '@mui/material/Link';
import { Link } from 'react-router';
import { useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { composeActivityText } from '#topics/activity/activityText.ts';
import { printMoneyReceipt } from '#topics/print/printSlips.ts';
import type { SlipOptions, SlipShop } from '#topics/print/slip/slipKit.ts';
import { useSlipPrint } from '#topics/print/useSlipPrint.ts';
import { ButtonRow } from '#ui/ButtonRow.tsx';
import { CancelForReason } from '#ui/CancelForReason.tsx';
import { translateCodeOrUnknown } from '#ui/codeLabels.ts';
import { formatDate } from '#ui/format.ts';
import { Hint } from '#ui/Hint.tsx';
import { ToneChip } from '#ui/ToneChip.tsx';
import { cancelMoneyVoucher, fetchMoneyVoucher, MONEY_QUERIES } from '../api.ts';
import { ledgerEvent, ledgerNarration, ledgerRefLink, type KhataRow } from './khataRows.ts';

const ACCOUNT_TONES = { UDHAAR: 'error', ADVANCE: 'success', CREDIT_NOTE: 'info' } as const;

export function KhataParticulars({ row, showAccount }: { row: KhataRow; showAccount: boolean }) {
  const t = useT();
  const { can } = useCurrentStaffRights();
  // Depends on the person's rights. Without a link the reference number is still shown, as plain
  // text.
  const link = ledgerRefLink(row, can);
  const narration = ledgerNarration(row);
  // An event with no text of its own falls back to the label for OTHER. The due date appears only
  // on amounts above zero, so a receipt of -400 shows none even if it carries a date. The voucher
  // gets the amount without its sign, so the question before cancelling that receipt names 400.
  return (
    <Box sx={{ display: 'grid', gap: 0.5, py: 0.5, typography: 'body2' }}>
      <strong>{translateCodeOrUnknown('customers.ledgerType', ledgerEvent(row), 'customers.ledgerType.OTHER')}</strong>
      <ButtonRow>
        {showAccount && <ToneChip label={t(`customers.acc.${row.account}`)} tone={ACCOUNT_TONES[row.account]} />}
        {row.refNo &&
          (link ? (
            <MuiLink component={Link} to={link}>
              {row.refNo}
            </MuiLink>
          ) : (
            <span>{row.refNo}</span>
          ))}
        {row.dueDate && row.amount > 0 && <Hint>{t('customers.ledger.due', { date: formatDate(row.dueDate) })}</Hint>}
      </ButtonRow>
      {narration && <Hint>{narration}</Hint>}
      {row.voucher && <VoucherActions {...row.voucher} number={row.refNo} amount={Math.abs(row.amount)} />}
    </Box>
  );
}

/**
 * The ledger row lacks the payments and the other details of the slip, so they are fetched by id.
 * Whether it is cancelled is taken from the row. If the fetch fails, the promise rejects before
 * anything is printed.
 */
async function reprint({ id, cancelled }: VoucherProps, shop: SlipShop, options: SlipOptions) {
  const { kind, number, date, customer, payments, total, noteCode, noteParams, note, staffName } =
    await fetchMoneyVoucher(id);
  // Builds the note from its code and parameters or from the typed text; an empty result is passed
  // on as null.
  const text = composeActivityText('customerLedger', noteCode, noteParams, note);
  const party = { partyName: customer.name, partyPhone: customer.phone };
  await printMoneyReceipt(
    { kind, number, date, ...party, payments, total, note: text || null, staffName, cancelled },
    shop,
    options,
  );
}

/**
 * The amount here is unsigned, unlike the amount of the row it comes from.
 */
interface VoucherProps {
  id: string;
  cancelled: boolean;
  number: string | null | undefined;
  amount: number;
}

function VoucherActions(voucher: VoucherProps) {
  // The props are also kept whole, because reprint takes the voucher as one object.
  const { id, cancelled, number, amount } = voucher;
  const t = useT();
  const { can, isOwner } = useCurrentStaffRights();
  const printSlip = useSlipPrint();
  // A cancelled voucher can still be reprinted, but cancelling is no longer offered. Otherwise it
  // is open to the owner and to those who may create udhaar entries. Refreshing MONEY_QUERIES
  // covers this ledger too, as its key begins with 'customers', so the row comes back marked as
  // cancelled.
  return (
    <ButtonRow>
      {cancelled && <ToneChip label={t('customers.ledger.voucherCancelled')} tone="error" />}
      <Button
        size="small"
        startIcon={<PrintOutlinedIcon />}
        onClick={() => void printSlip((shop, options) => reprint(voucher, shop, options))}
      >
        {t('customers.ledger.reprint')}
      </Button>
      <CancelForReason
        offered={!cancelled && (isOwner || can('udhaar', 'create'))}
        size="small"
        label={t('customers.ledger.cancelVoucher')}
        title={t('customers.ledger.cancelTitle', { number })}
        body={t('customers.ledger.cancelBody', { amount: formatRupees(amount) })}
        onConfirm={(reason) => cancelMoneyVoucher(id, reason)}
        success={t('customers.ledger.voucherCancelledDone', { number })}
        refresh={MONEY_QUERIES}
      />
    </ButtonRow>
  );
}
