import type { FamilyMember } from '@mirvo/domain/api/family.ts';
import type { PreviewCustomer } from '@mirvo/domain/api/sales.ts';
import Card from '@mui/material/Card';
import Typography from '@mui/material/Typography';
import { memo, type Ref, useId } from 'react';
import type { BillCart } from '#cart/cart.ts';
import { useT } from '#platform/messages.ts';
import type { CartStore } from '../state/cartStore.ts';
import { ChosenCustomer } from './ChosenCustomer.tsx';
import { CustomerEntry } from './CustomerEntry.tsx';

interface Props extends Pick<BillCart, 'customer' | 'newCustomer'> {
  store: CartStore;
  /** Balances and points, once the server has priced the cart. */
  info: PreviewCustomer | null;
  family: FamilyMember[];
  online: boolean;
  mobileField: Ref<HTMLInputElement>;
  onFindByName: () => void;
}

/** A bill is for a cash customer until a mobile is typed here. */
export const BillCustomerBox = memo(function BillCustomerBox({ customer, info, family, ...entry }: Props) {
  const t = useT();
  const titleId = useId();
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
          onRemove={entry.store.removeCustomer}
        />
      ) : (
        <CustomerEntry {...entry} />
      )}
    </Card>
  );
});
