import type { FamilyMember } from '@mirvo/domain/api/family.ts';
import Card from '@mui/material/Card';
import Typography from '@mui/material/Typography';
import { memo, type RefObject, useId } from 'react';
import { useT } from '#platform/messages.ts';
import { type CartStore, useOpenCart } from '../state/cartStore.ts';
import { type PricingStore, useSummary } from '../state/pricingStore.ts';
import { ChosenCustomer } from './ChosenCustomer.tsx';
import { CustomerEntry } from './CustomerEntry.tsx';

interface Props {
  store: CartStore;
  pricing: PricingStore;
  family: FamilyMember[];
  online: boolean;
  mobileField: RefObject<HTMLInputElement | null>;
  onFindByName: () => void;
  onScan: (code: string) => void;
}

/** A bill is for a cash customer until a mobile is typed here. */
export const BillCustomerBox = memo(function BillCustomerBox({ store, pricing, family, ...entry }: Props) {
  const t = useT();
  const titleId = useId();
  const customer = useOpenCart(store, (cart) => cart.customer);
  const newCustomer = useOpenCart(store, (cart) => cart.newCustomer);
  // Balances and points, once the server has priced the cart.
  const info = useSummary(pricing, (bill) => bill.customer);
  return (
    <Card component="section" aria-labelledby={titleId} sx={{ display: 'grid', gap: 1.25, p: 2, pt: 1.5 }}>
      <Typography id={titleId} component="h2" variant="subtitle2" color="textSecondary">
        {t('common.customer')}
      </Typography>
      {customer ? (
        <ChosenCustomer
          customer={customer}
          info={info?.id === customer.id ? info : null}
          family={family}
          onRemove={store.removeCustomer}
        />
      ) : (
        <CustomerEntry store={store} newCustomer={newCustomer} {...entry} />
      )}
    </Card>
  );
});
