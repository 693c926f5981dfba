import { useT } from '#platform/messages.ts';
import { CustomerPicker } from '#topics/customers/CustomerPicker.tsx';
import { ArticlePicker } from '#topics/footwear/ArticlePicker.tsx';
import { CameraScanDialog } from '#topics/footwear/CameraScanDialog.tsx';
import { SizeGuideDialog } from '#topics/footwear/SizeGuideDialog.tsx';
import { SizePicker } from '#topics/footwear/SizePicker.tsx';
import { usePairsForSale } from '#topics/footwear/usePairsForSale.ts';
import { AppDialog } from '#ui/AppDialog.tsx';
import { takeText } from '../ScanRow.tsx';
import { useCart } from '../state/cartStore.ts';
import type { LaterDialogState } from '../state/counterDialog.ts';
import type { Counter } from '../state/useCounter.ts';
import { LostSaleDialog } from './LostSaleDialog.tsx';

/** The dialogs that need the server or a camera, and so need not be part of the screen's first script. */
export function LaterDialog({ dialog, counter }: { dialog: LaterDialogState; counter: Counter }) {
  const t = useT();
  const { store, scanning, scanField } = counter;
  const contact = useCart(store, (cart) => cart.customer ?? cart.newCustomer);
  const { needsStock } = usePairsForSale();
  const close = () => counter.show(null);

  switch (dialog.kind) {
    case 'search':
      return (
        <AppDialog title={t('billing.scan.searchTitle')} compact onClose={close}>
          <ArticlePicker
            autoFocus
            initialText={dialog.text ?? scanField.current?.value}
            inStockOnly={needsStock}
            onPick={({ id, articleNo, name }, pair) => {
              takeText(scanField);
              scanning.pickArticle({ articleId: id, articleNo, name }, pair);
            }}
          />
        </AppDialog>
      );
    case 'size':
      return <SizePicker articleId={dialog.articleId} onPick={dialog.onPick} onClose={close} />;
    case 'customer':
      return (
        <AppDialog title={t('billing.customer.find')} compact onClose={close}>
          <CustomerPicker
            autoFocus
            whenLeft
            value={null}
            onChange={(customer) => {
              if (!customer) return;
              store.serve({ customer, newCustomer: null });
              close();
            }}
          />
        </AppDialog>
      );
    case 'camera':
      return (
        <CameraScanDialog
          onClose={close}
          onCode={(code) => {
            close();
            takeText(scanField);
            scanning.scan(code);
          }}
        />
      );
    case 'lost':
      return (
        <LostSaleDialog
          lastScan={scanning.lastScan()}
          customer={contact}
          onNoted={() => {
            scanning.clearError();
            // The next pair is another customer's.
            if (!store.isBegun()) store.moveOn();
          }}
          onClose={close}
        />
      );
    case 'guide':
      return <SizeGuideDialog onClose={close} />;
  }
}
