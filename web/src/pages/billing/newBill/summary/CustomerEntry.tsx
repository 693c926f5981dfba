import { isWholeMobile, mobileDigits } from '@mirvo/domain/identifiers.ts';
import PersonSearchIcon from '@mui/icons-material/PersonSearchOutlined';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import { type Ref, useEffect, useEffectEvent, useRef, useState } from 'react';
import { useT } from '#platform/messages.ts';
import type { NewCustomer } from '#topics/cart/cart.ts';
import { searchCustomers } from '#topics/customers/api.ts';
import { letCursorFollow } from '#ui/cursor.ts';
import { PhoneInput } from '#ui/PhoneInput.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import type { CartStore } from '../state/cartStore.ts';

interface Props {
  store: CartStore;
  newCustomer: NewCustomer | null;
  online: boolean;
  mobileField: Ref<HTMLInputElement>;
  onFindByName: () => void;
}

/** A failed lookup never blocks the bill: the number is then kept as a new customer's. */
async function findByMobile(mobile: string) {
  const found = await searchCustomers(mobile, 5).catch(() => []);
  return found.find(({ phone }) => mobileDigits(phone ?? '') === mobile) ?? null;
}

export function CustomerEntry({ store, newCustomer, online, mobileField, onFindByName }: Props) {
  const t = useT();
  const [mobile, setMobile] = useState(newCustomer?.phone ?? '');
  const [looking, setLooking] = useState(false);
  // A draft that comes back with a new customer must not take the focus from the scan field.
  const [typedHere, setTypedHere] = useState(false);

  // An answer for a number that has been changed since, or for a bill that has left the screen, is dropped.
  const wanted = useRef<string | null>(null);

  async function lookUp(digits: string) {
    wanted.current = digits;
    const customer = online ? await findByMobile(digits) : null;
    if (wanted.current !== digits) return;
    setLooking(false);
    const name = store.cart().newCustomer?.name ?? '';
    store.update({ customer, newCustomer: customer ? null : { name, phone: digits } });
  }

  // The lock takes the bill from the screen too, and brings it back.
  const lookAgain = useEffectEvent(() => looking && void lookUp(mobile));
  useEffect(() => {
    lookAgain();
    return () => void (wanted.current = null);
  }, []);

  function type(digits: string) {
    if (digits === mobile) return;
    const complete = isWholeMobile(digits);
    wanted.current = null;
    setMobile(digits);
    setTypedHere(true);
    setLooking(complete && online);
    if (complete) {
      letCursorFollow();
      void lookUp(digits);
    } else if (newCustomer) store.update({ newCustomer: null });
  }

  return (
    <>
      {/* The Tamil hint needs the card's whole width, so there the button goes below the field. */}
      <Box sx={{ display: 'flex', alignItems: 'start', columnGap: 1, '&:lang(ta)': { flexWrap: 'wrap' } }}>
        <PhoneInput
          mobileOnly
          label={t('billing.customer.mobile')}
          placeholder={t('billing.customer.walkIn')}
          floatLabel
          inputRef={mobileField}
          value={mobile}
          onChange={type}
          error={false}
          helperText={looking && t('common.loading')}
        />
        {online && (
          <Button startIcon={<PersonSearchIcon />} onClick={onFindByName} sx={{ flexShrink: 0 }}>
            {t('billing.customer.byName')}
          </Button>
        )}
      </Box>
      {newCustomer && (
        <TextInput
          label={t('billing.customer.newName')}
          helperText={t('billing.customer.newHelp')}
          autoFocus={typedHere}
          maxLength={120}
          value={newCustomer.name}
          onChange={(name) => store.update({ newCustomer: { ...newCustomer, name } })}
          sx={{ mt: 0.5 }}
        />
      )}
    </>
  );
}
