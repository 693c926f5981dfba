import { canTakeCredit } from '#cart/cart.ts';
import { toSaleVariant } from '#cart/saleVariant.ts';
import { CustomerPicker } from '#customers/CustomerPicker.tsx';
import { ArticlePicker } from '#footwear/ArticlePicker.tsx';
import { CameraScanDialog } from '#footwear/CameraScanDialog.tsx';
import { SizeGuideDialog } from '#footwear/SizeGuideDialog.tsx';
import { SizePicker } from '#footwear/SizePicker.tsx';
import { PaymentDialog } from '#payments/PaymentDialog.tsx';
import { useT } from '#platform/messages.ts';
import { AppDialog } from '#ui/AppDialog.tsx';
import { joinParts } from '#ui/format.ts';
import type { Counter } from '../state/useCounter.ts';
import { BillDiscountDialog } from './BillDiscountDialog.tsx';
import { LostSaleDialog } from './LostSaleDialog.tsx';
import { VariantChooserDialog } from './VariantChooserDialog.tsx';

/**
 * The one dialog that is open. Each is mounted only while it shows: it starts fresh, and it closes without
 * fading, so the scanner's next key is never swallowed by a dialog on its way out.
 */
export function CounterDialogs({ counter }: { counter: Counter }) {
  const t = useT();
  const { dialog, store, cart, selected, pricing, scanning, sale } = counter;
  const close = () => counter.show(null);

  switch (dialog?.kind) {
    case undefined:
      return null;
    case 'search':
      return (
        <AppDialog title={t('billing.scan.searchTitle')} compact atTop onClose={close}>
          <ArticlePicker
            autoFocus
            inStockOnly
            onPick={({ id, articleNo, name }, variant) =>
              scanning.pickArticle({ articleId: id, articleNo, name }, variant && toSaleVariant(variant))
            }
          />
        </AppDialog>
      );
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
    case 'size':
      return <SizePicker open articleId={dialog.articleId} onPick={scanning.pickPair} onClose={close} />;
    case 'offlineSize':
      return (
        <VariantChooserDialog
          title={joinParts(dialog.articleNo, dialog.name)}
          variants={dialog.variants}
          onPick={scanning.add}
          onClose={close}
        />
      );
    case 'customer':
      return (
        <AppDialog title={t('billing.customer.find')} compact atTop onClose={close}>
          <CustomerPicker
            autoFocus
            value={null}
            onChange={(customer) => {
              if (!customer) return;
              store.update({ customer, newCustomer: null });
              close();
            }}
          />
        </AppDialog>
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
    case 'lost':
      return (
        <LostSaleDialog lastScan={scanning.lastScan} customer={cart.customer ?? cart.newCustomer} onClose={close} />
      );
    case 'guide':
      return <SizeGuideDialog open onClose={close} />;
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
  }
}
