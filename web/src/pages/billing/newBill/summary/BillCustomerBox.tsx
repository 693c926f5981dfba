import type { FamilyMember } from '@mirvo/domain/api/family.ts';
import Card from '@mui/material/Card';
import Typography from '@mui/material/Typography';
import { memo, type Ref, useId, useImperativeHandle, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { hasGoneTo } from '#hands/cursor.ts';
import { isModalOpen } from '#hands/keyTargets.ts';
import { useT } from '#platform/messages.ts';
import { useWindowKeys } from '#ui/useWindowKeys.ts';
import { type CartStore, useOpenCart } from '../state/cartStore.ts';
import { type PricingStore, useSummary } from '../state/pricingStore.ts';
import { ChosenCustomer } from './ChosenCustomer.tsx';
import { CustomerEntry } from './CustomerEntry.tsx';
import { enterMobile, isForLastDigits, isModifier } from './lastDigits.ts';

interface Props {
  store: CartStore;
  pricing: PricingStore;
  family: FamilyMember[];
  online: boolean;
  goToMobile: Ref<() => void>;
  onFindByName: () => void;
  onScan: (code: string) => void;
}

/** A bill is for a cash customer until a mobile is typed here. */
export const BillCustomerBox = memo(function BillCustomerBox({ store, pricing, family, goToMobile, ...entry }: Props) {
  const t = useT();
  const titleId = useId();
  const customer = useOpenCart(store, (cart) => cart.customer);
  const newCustomer = useOpenCart(store, (cart) => cart.newCustomer);
  // Balances and points, once the server has priced the cart.
  const info = useSummary(pricing, (bill) => bill.customer);
  // A known customer stays until another number is whole.
  const [replacedId, setReplacedId] = useState<string>();
  const mobileField = useRef<HTMLInputElement>(null);
  function openMobile(event?: KeyboardEvent) {
    flushSync(() => setReplacedId(customer?.id));
    enterMobile(mobileField.current, event);
  }
  // What is typed next takes the place of the number. Added to half of one, it would make a stranger's.
  useImperativeHandle(goToMobile, () => () => openMobile());

  const isJustFound = useRef(false);
  useWindowKeys((event) => {
    const { target } = event;
    const isInUse = target instanceof HTMLInputElement && (target.value !== '' || hasGoneTo(target));
    if (isJustFound.current && customer && !isInUse && !isModalOpen() && isForLastDigits(event)) openMobile(event);
    // Enter leads nowhere, and what follows may yet put the number right.
    if (!isModifier(event) && event.key !== 'Enter') isJustFound.current = false;
  });
  return (
    <Card component="section" aria-labelledby={titleId} sx={{ display: 'grid', gap: 1.25, p: 2, pt: 1.5 }}>
      <Typography id={titleId} component="h2" variant="subtitle2" color="textSecondary">
        {t('common.customer')}
      </Typography>
      {customer && customer.id !== replacedId ? (
        <ChosenCustomer
          customer={customer}
          info={info?.id === customer.id ? info : null}
          family={family}
          onRemove={store.removeCustomer}
        />
      ) : (
        <CustomerEntry
          store={store}
          newCustomer={newCustomer}
          replaced={customer}
          onReplaced={() => setReplacedId(undefined)}
          onFound={() => (isJustFound.current = true)}
          mobileField={mobileField}
          {...entry}
        />
      )}
    </Card>
  );
});
