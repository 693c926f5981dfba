import { useEffect, useState } from 'react';
import { useStore } from 'zustand';
import { canTakeCredit } from '#topics/cart/cart.ts';
import { couponError } from '#topics/cart/pricing.ts';
import { PaymentDialog } from '#topics/payments/PaymentDialog.tsx';
import { joinParts } from '#ui/format.ts';
import { useCart, useOpenCart } from '../state/cartStore.ts';
import type { Counter } from '../state/useCounter.ts';
import { READING_MS } from '../state/useSale.ts';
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
          shop={counter.shop}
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

type DiscountProps = Props & { line: string | undefined; startOn: 'line' | 'bill'; awaited?: boolean };

function Discount({ counter: { store, pricing }, line: key, startOn, awaited = false, onClose }: DiscountProps) {
  const { items, billDiscount } = useCart(store, (cart) => cart);
  const index = items.findIndex((item) => item.key === key);
  const line = useStore(pricing.state, ({ bill }) => bill.lines[index]);
  return (
    <BillDiscountDialog
      item={items[index]}
      line={line}
      billDiscount={billDiscount}
      awaited={awaited}
      startOn={startOn}
      onSave={(lineChange, onBill) => {
        const give = (to: number) => {
          if (lineChange) store.change(to, lineChange);
          store.update({ billDiscount: onBill });
        };
        if (awaited) store.turns.afterScan(() => give(store.selected()));
        else give(index);
      }}
      onClose={onClose}
    />
  );
}

/**
 * What the customer is told and pays is the first total that has stood there long enough to be read. Only a save that was
 * refused has the cashier read the one that took its place.
 */
function useTold(total: number | null, isRefused: boolean): number {
  const [told, setTold] = useState({ total, isRead: false });
  const isFinal = told.isRead && !isRefused;
  useEffect(() => {
    if (isFinal) return;
    const timer = setTimeout(() => setTold({ total, isRead: total !== null }), READING_MS);
    return () => clearTimeout(timer);
  }, [total, isFinal]);
  return told.total ?? total ?? 0;
}

function Payment({ counter: { store, pricing, online, shop, sale }, onClose }: Props) {
  const { bill, pending, error } = useStore(pricing.state);
  const canCredit = useOpenCart(store, canTakeCredit);
  const hasCoupon = useOpenCart(store, ({ couponCode }) => Boolean(couponCode));
  const isCaughtUp = useStore(store.turns.unfinished, store.turns.isCaughtUp);
  // Until then the price lacks the last pair or the coupon, or is that of the bill before.
  const isPriced = isCaughtUp && !(hasCoupon && pending);
  const total = isPriced ? bill.totals.total : null;
  const refused = isPriced ? couponError(bill.coupon) : null;
  const told = useTold(total, Boolean(sale.error));
  return (
    <PaymentDialog
      total={total}
      customer={(isPriced && bill.customer) || null}
      canCredit={canCredit}
      online={online}
      shop={shop}
      busy={sale.saving}
      error={sale.error ?? (isPriced ? error : null) ?? refused}
      onSave={(payments, dueDate) => sale.saveBill(told, payments, dueDate)}
      onClose={onClose}
    />
  );
}
