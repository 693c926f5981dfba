import { useStore } from 'zustand';
import { canTakeCredit } from '#topics/cart/cart.ts';
import { couponError } from '#topics/cart/pricing.ts';
import { PaymentDialog } from '#topics/payments/PaymentDialog.tsx';
import { joinParts } from '#ui/format.ts';
import { useCart } from '../state/cartStore.ts';
import type { Counter } from '../state/useCounter.ts';
import { BillDiscountDialog } from './BillDiscountDialog.tsx';
import { useLaterDialog } from './useLaterDialog.ts';
import { VariantChooserDialog } from './VariantChooserDialog.tsx';

/**
 * The one dialog that is open. Each is mounted only while it shows: it starts fresh, and it closes without
 * fading, so the scanner's next key is never swallowed by a dialog on its way out.
 */
export function CounterDialogs({ counter }: { counter: Counter }) {
  const { dialog } = counter;
  const close = () => counter.show(null);
  const loaded = useLaterDialog(dialog, counter.show);

  switch (dialog?.kind) {
    case 'offlineSize':
      return (
        <VariantChooserDialog
          title={joinParts(dialog.articleNo, dialog.name)}
          variants={dialog.variants}
          onPick={dialog.onPick}
          onClose={close}
        />
      );
    case 'discount':
      return <Discount {...dialog} counter={counter} onClose={close} />;
    case 'pay':
      return <Payment counter={counter} onClose={close} />;
    default:
      return dialog && loaded && <loaded.LaterDialog dialog={dialog} counter={counter} />;
  }
}

type Props = { counter: Counter; onClose: () => void };

type DiscountProps = Props & { line: string | undefined; startOn: 'line' | 'bill' };

function Discount({ counter: { store, pricing }, line: key, startOn, onClose }: DiscountProps) {
  const { items, billDiscount } = useCart(store, (cart) => cart);
  const index = items.findIndex((item) => item.key === key);
  const line = useStore(pricing.state, ({ bill }) => bill.lines[index]);
  return (
    <BillDiscountDialog
      item={items[index]}
      line={line}
      billDiscount={billDiscount}
      startOn={startOn}
      onSave={(lineChange, onBill) => {
        if (lineChange) store.change(index, lineChange);
        store.update({ billDiscount: onBill });
      }}
      onClose={onClose}
    />
  );
}

function Payment({ counter: { store, pricing, online, shop, sale }, onClose }: Props) {
  const { bill, error } = useStore(pricing.state);
  const canCredit = useCart(store, canTakeCredit);
  return (
    <PaymentDialog
      total={bill.totals.total}
      customer={bill.customer ?? null}
      canCredit={canCredit}
      online={online}
      shop={shop}
      busy={sale.saving}
      error={sale.error ?? error ?? couponError(bill.coupon)}
      onSave={sale.saveBill}
      onClose={onClose}
    />
  );
}
