import type { Shortage } from '@mirvo/domain/api/wholesale/bills.ts';
import Alert from '@mui/material/Alert';
import { useT } from '#platform/messages.ts';
import { sizeLabel } from '#topics/footwear/labels.ts';
import { TotalButton } from '#ui/TotalButton.tsx';
import { WholesaleErrorBox } from '../frame/WholesaleErrorBox.tsx';
import { articleAndColour } from '../kit/text.tsx';

interface ShortageProps {
  shortages: Shortage[] | undefined;
  /** An order may well ask for more than is in stock today. */
  forOrder?: boolean;
}

export function ShortageAlert({ shortages, forOrder }: ShortageProps) {
  const t = useT();
  if (!shortages?.length) return null;
  const cells = shortages.map(
    (short) => `${articleAndColour(short)} ${sizeLabel(short.size)} (${short.available}/${short.wanted})`,
  );
  return (
    <Alert severity={forOrder ? 'warning' : 'error'}>
      {t(forOrder ? 'wholesale.order.shortNow' : 'wholesale.bill.short')}: {cells.join(', ')}
    </Alert>
  );
}

interface SaveProps {
  label: string;
  enabled: boolean;
  /** The total that is to be saved is still being worked out. */
  pending?: boolean;
  saving: { run: () => Promise<boolean>; busy: boolean; error: unknown };
}

/** The foot of an entry screen: why the last save failed, and the button. */
export function SaveButton({ label, enabled, pending = false, saving }: SaveProps) {
  return (
    <>
      <WholesaleErrorBox error={saving.error} />
      <TotalButton
        fullWidth
        size="large"
        pending={pending}
        disabled={!enabled}
        loading={saving.busy}
        onClick={() => void saving.run()}
        sx={{ minHeight: 52 }}
      >
        {label}
      </TotalButton>
    </>
  );
}
