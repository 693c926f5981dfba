import { isWholeMobile, mobileDigits } from '@mirvo/domain/identifiers.ts';
import { toLatinDigits } from '@mirvo/domain/text.ts';
import PersonSearchIcon from '@mui/icons-material/PersonSearchOutlined';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import {
  type FocusEvent,
  type KeyboardEvent,
  type RefObject,
  useEffect,
  useEffectEvent,
  useRef,
  useState,
} from 'react';
import { isModalOpen } from '#hands/keyTargets.ts';
import { isSelectAll, pressKey } from '#hands/pressKey.ts';
import { keepTyped, useTypeAhead } from '#hands/typeAhead.ts';
import { useT } from '#platform/messages.ts';
import type { CartCustomer, NewCustomer } from '#topics/cart/cart.ts';
import { searchCustomers } from '#topics/customers/api.ts';
import { PhoneInput } from '#ui/PhoneInput.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import { useWindowKeys } from '#ui/useWindowKeys.ts';
import type { CartStore } from '../state/cartStore.ts';
import { enterMobile, isForLastDigits, isModifier } from './lastDigits.ts';

interface Props {
  store: CartStore;
  newCustomer: NewCustomer | null;
  /** On the bill until this number is whole. */
  replaced: CartCustomer | null;
  /** Also when that customer stays. */
  onReplaced: () => void;
  onFound: () => void;
  online: boolean;
  mobileField: RefObject<HTMLInputElement | null>;
  onFindByName: () => void;
  onScan: (code: string) => void;
}

/** Paying waits for it. */
const PATIENCE_MS = 4000;
/** A barcode that is scanned into the field has ten digits too, a moment before it is taken out again. */
const SCAN_MS = 100;
/** The first ten digits of a mobile typed with its 91 look whole too. By then a slow typist has gone on. */
const PREFIX_MS = 1000;
const mayHavePrefix = (digits: string) => /^91[6-9]/.test(digits);

/** Ctrl with one, say, pastes. */
const isLetter = ({ key, ctrlKey, metaKey }: KeyboardEvent) => /^\p{L}$/u.test(key) && !ctrlKey && !metaKey;

const pause = (ms: number) => new Promise<void>((resolve) => setTimeout(resolve, ms));

async function findByMobile(mobile: string) {
  const found = await searchCustomers(mobile, 5, { timeout: PATIENCE_MS });
  const holder = (number: 'phone' | 'altPhone') => found.find((each) => mobileDigits(each[number] ?? '') === mobile);
  return holder('phone') ?? holder('altPhone') ?? null;
}

export function CustomerEntry(props: Props) {
  const { store, newCustomer, replaced, onReplaced, onFound, online, mobileField, onFindByName, onScan } = props;
  const t = useT();
  const [typed, setTyped] = useState<string | null>(null);
  const phone = mobileDigits(replaced?.phone ?? '');
  const replacedMobile = isWholeMobile(phone) ? phone : '';
  const mobile = typed ?? newCustomer?.phone ?? replacedMobile;
  const [looking, setLooking] = useState(false);

  const place = useRef<HTMLDivElement>(null);
  const nameField = useRef<HTMLInputElement>(null);
  // The name of somebody new is typed next, or after a known number the next pair.
  useTypeAhead(looking && 'answer', place);

  // An answer for a number that has been changed since is dropped.
  const wanted = useRef('');
  /** Typed already, for a number that is being put right. */
  const nameBefore = useRef('');
  /** Set while the number may still go on. */
  const settle = useRef<(() => void) | null>(null);

  async function lookUp(digits: string) {
    // By the time of the answer the next bill may be on screen.
    const bill = store.openBill();
    if (mayHavePrefix(digits))
      await Promise.race([pause(PREFIX_MS), new Promise<void>((done) => (settle.current = done))]);
    if (wanted.current !== digits) return;
    settle.current = null;
    setLooking(true);
    // Also when a scan that strayed here has been taken out again. For a copy, too, the cursor goes to the scan field.
    const isSame = replaced !== null && digits === replacedMobile;
    // Without an answer the bill goes on: the number is then kept as a new customer's.
    let unanswered = online || isSame ? undefined : true;
    const find = () =>
      findByMobile(digits).catch(() => {
        unanswered = true;
        return null;
      });
    const [customer] = await Promise.all([isSame ? { ...replaced } : online ? find() : null, pause(SCAN_MS)]);
    if (wanted.current !== digits) return;
    setLooking(false);
    const cart = store.billNumbered(bill);
    if (!cart || cart.customer?.id !== replaced?.id) return;
    store.serve(
      { customer, newCustomer: customer ? null : { name: nameBefore.current, phone: digits, unanswered } },
      bill,
    );
    onReplaced();
    if (customer) onFound();
  }

  /** Somebody may have come on file since the number was typed, say with the GSTIN that their bill needs. */
  const lookUpAgain = useEffectEvent(async () => {
    if (!newCustomer) return;
    const { phone } = newCustomer;
    const bill = store.openBill();
    const customer = await findByMobile(phone).catch(() => undefined);
    const latest = store.billNumbered(bill)?.newCustomer;
    if (customer === undefined || latest?.phone !== phone) return;
    if (customer === null) store.update({ newCustomer: { ...latest, unanswered: undefined } }, bill);
    // Whoever is typing the name goes on with it.
    else if (!latest.name || !place.current?.contains(document.activeElement))
      store.serve({ customer, newCustomer: null }, bill);
  });
  /** With a draft, or a bill that was on hold. */
  const cameBack = typed === null && newCustomer?.phone;
  useEffect(() => {
    if (online) void store.turns.lookUp(lookUpAgain());
  }, [online, store, cameBack]);

  /** What is typed next is for the scan field. */
  function giveUp() {
    if (!replaced) return mobileField.current?.blur();
    wanted.current = '';
    store.serve({ customer: { ...replaced }, newCustomer: null });
    onReplaced();
  }

  function endReplacing() {
    // Whoever empties the field wants a bill without a customer.
    if (typed === '' && replacedMobile) store.removeCustomer();
    onReplaced();
  }

  function findByName() {
    endReplacing();
    onFindByName();
  }

  /** After a whole number the cursor goes on by itself, and many press Tab for that same step. */
  const goesOn = useRef(false);
  /** To the number, before the answer has moved the cursor. */
  const [wentBack, setWentBack] = useState(false);
  function hear(event: KeyboardEvent) {
    const { key, target } = event;
    // The keyboard of a phone names no keys: what it types is heard by its field.
    if (key === 'Unidentified' || isModifier(event)) return;
    if (key === 'Escape') return giveUp();
    const isInMobile = target === mobileField.current;
    const isForName = !isInMobile && newCustomer?.name && (isSelectAll(event.nativeEvent) || key === 'Home');
    if (goesOn.current && isForLastDigits(event) && !isForName) {
      setWentBack(true);
      if (!isInMobile || key === 'Tab') enterMobile(mobileField.current, event);
    } else if (goesOn.current && key === 'Tab') event.preventDefault();
    else if (isInMobile && newCustomer && isLetter(event)) {
      // No letter is for the number.
      event.preventDefault();
      nameField.current?.focus();
      pressKey(event.nativeEvent);
    } else if (settle.current && isLetter(event)) {
      // The answer would take the cursor from the name.
      keepTyped(event.nativeEvent);
    }
    // Enter leads nowhere, so that what follows may yet be for the number.
    if (key !== 'Enter') goesOn.current = false;
    // These change the number.
    if (!/^(\d|Backspace)$/.test(key)) settle.current?.();
  }

  // Also from the scan field, to which Enter has led. The answer would take the cursor from another number.
  useWindowKeys((event) => {
    if (event.key !== 'F4' || isModalOpen() || !(looking || settle.current)) return;
    keepTyped(event);
    goesOn.current = false;
    settle.current?.();
  });

  function type(digits: string) {
    if (digits === mobile) return;
    const complete = isWholeMobile(digits);
    wanted.current = digits;
    settle.current?.();
    settle.current = null;
    setTyped(digits);
    setLooking(false);
    goesOn.current = complete;
    setWentBack(false);
    nameBefore.current = newCustomer?.name ?? nameBefore.current;
    if (newCustomer) store.update({ newCustomer: null });
    if (complete) void store.turns.lookUp(lookUp(digits));
  }

  function leave({ currentTarget, relatedTarget }: FocusEvent) {
    if (replaced && !typed && !currentTarget.contains(relatedTarget)) endReplacing();
  }

  /** Whoever took the customer for a known one has typed the code of the next pair here. */
  function scanOnEnter(event: KeyboardEvent) {
    const code = toLatinDigits(newCustomer?.name.trim() ?? '');
    if (event.key !== 'Enter' || !newCustomer || !/^\d+$/.test(code)) return;
    store.update({ newCustomer: { ...newCustomer, name: '' } });
    onScan(code);
  }

  const note = looking ? t('common.loading') : newCustomer?.unanswered && t('billing.customer.unanswered');

  return (
    <Box ref={place} onKeyDown={hear} onBlur={leave} sx={{ display: 'contents' }}>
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
          unread={mobile !== '' && !isWholeMobile(mobile)}
          {...(note && { helperText: note })}
        />
        {online && (
          <Button
            startIcon={<PersonSearchIcon />}
            onClick={findByName}
            // The name of somebody new is next to the number, also for Shift+Tab.
            tabIndex={newCustomer ? -1 : 0}
            sx={{ flexShrink: 0 }}
          >
            {t('billing.customer.byName')}
          </Button>
        )}
      </Box>
      {newCustomer && (
        <TextInput
          label={t('billing.customer.newName')}
          helperText={t('billing.customer.newHelp')}
          // A draft that comes back with a new customer must not take the focus from the scan field, nor a late answer
          // from the payment.
          autoFocus={typed !== null && !wentBack && !isModalOpen()}
          inputRef={nameField}
          // Whoever has put the mobile right may type the name again. A press is for adding to it.
          onFocus={({ target, relatedTarget }) => {
            if (relatedTarget === mobileField.current && !target.matches(':active')) target.select();
          }}
          maxLength={120}
          value={newCustomer.name}
          onChange={(name) => {
            goesOn.current = false;
            store.update({ newCustomer: { ...newCustomer, name } });
          }}
          onKeyDown={scanOnEnter}
          sx={{ mt: 0.5 }}
        />
      )}
    </Box>
  );
}
