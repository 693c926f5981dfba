import type { GiftVoucherView } from '@mirvo/domain/api/offers.ts';
import Button from '@mui/material/Button';
import { useState } from 'react';
import { apiGet } from '#platform/http.ts';
import { useT } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { billingErrorText } from '#topics/billing/billingError.ts';
import { afterPress } from '#ui/afterPress.ts';
import { CapitalsInput } from '#ui/CapitalsInput.tsx';
import { useCursorAfterChoice } from '#ui/useCursorAfterList.ts';

const SHORTEST_CODE = 4;

const findVoucher = (code: string) => apiGet<GiftVoucherView>(path`/vouchers/${code}`);

interface Props {
  code: string;
  /** Then a scan, Enter or leaving the field looks the voucher up too. */
  unchecked: boolean;
  onChange: (code: string) => void;
  onChecked: (voucher: { code: string; balance: number }) => void;
}

/** A gift voucher's code, with the button that asks the server what is left on it. */
export function VoucherField({ code, unchecked, onChange, onChecked }: Props) {
  const t = useT();
  const [problem, setProblem] = useState<string | null>(null);
  const input = useCursorAfterChoice();

  async function check() {
    setProblem(null);
    try {
      const { voucher } = await findVoucher(code.trim());
      if (voucher.status === 'ACTIVE' && !voucher.expired && voucher.balance > 0) onChecked(voucher);
      else setProblem(t('billing.pay.voucherUsed'));
    } catch (error) {
      setProblem(billingErrorText(error));
    }
  }

  return (
    <>
      <CapitalsInput
        inputRef={input}
        code={unchecked ? 'find' : 'keep'}
        label={t('billing.pay.voucher')}
        maxLength={30}
        value={code}
        onChange={onChange}
        error={problem !== null}
        helperText={problem}
        onBlur={() => unchecked && afterPress(() => void check())}
        onKeyDown={(event) => {
          if (event.key !== 'Enter' || !unchecked) return;
          event.preventDefault();
          void check();
        }}
      />
      <Button
        variant={unchecked ? 'contained' : 'outlined'}
        disabled={code.trim().length < SHORTEST_CODE}
        onClick={() => void check()}
        sx={{ alignSelf: 'start', flexShrink: 0 }}
      >
        {t('billing.pay.check')}
      </Button>
    </>
  );
}
