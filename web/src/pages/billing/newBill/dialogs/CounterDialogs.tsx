import { canTakeCredit } from '#cart/cart.ts';
import { CameraScanDialog } from '#footwear/CameraScanDialog.tsx';
import { PaymentDialog } from '#payments/PaymentDialog.tsx';
import { joinParts } from '#ui/format.ts';
import type { Counter } from '../state/useCounter.ts';
import { BillDiscountDialog } from './BillDiscountDialog.tsx';
import { useOnlineDialog } from './useOnlineDialog.ts';
import { VariantChooserDialog } from './VariantChooserDialog.tsx';

/**
 * The one dialog that is open. Each is mounted only while it shows: it starts fresh, and it closes without
 * fading, so the scanner's next key is never swallowed by a dialog on its way out.
 */
export function CounterDialogs({ counter }: { counter: Counter }) {
  const { dialog, store, cart, selected, pricing, scanning, sale } = counter;
  const close = () => counter.show(null);
  const loaded = useOnlineDialog(dialog, counter.show);

  switch (dialog?.kind) {
    case 'camera':
      return (
        <CameraScanDialog
          open
          onClose={close}
          onCode={(code) => {
            close();
            scanning.scan(code);
          }}
        />
      );
    case 'offlineSize':
      return (
        <VariantChooserDialog
          title={joinParts(dialog.articleNo, dialog.name)}
          variants={dialog.variants}
          onPick={scanning.add}
          onClose={close}
        />
      );
    case 'discount':
      return (
        <BillDiscountDialog
          item={cart.items[selected]}
          line={pricing.bill.lines[selected]}
          billDiscount={cart.billDiscount}
          onSave={(lineChange, billDiscount) => {
            if (lineChange) store.change(selected, lineChange);
            store.update({ billDiscount });
          }}
          onClose={close}
        />
      );
    case 'pay':
      return (
        <PaymentDialog
          total={pricing.bill.totals.total}
          customer={pricing.bill.customer}
          canCredit={canTakeCredit(cart)}
          online={counter.online}
          shop={counter.shop}
          busy={sale.saving}
          error={sale.error}
          onSave={sale.saveBill}
          onClose={close}
        />
      );
    default:
      return dialog && loaded && <loaded.OnlineDialog dialog={dialog} counter={counter} />;
  }
}
