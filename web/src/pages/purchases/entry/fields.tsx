/*
 * Holds small inputs for purchase forms: the state of a location choice, a rupee amount that may
 * be negative, a supplier filter and a notice of what is missing. Amounts pass in and out in
 * paise, while the typed text stays inside the field.
 */
import { parseRupees } from '@mirvo/domain/money.ts';
import Alert from '@mui/material/Alert';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { FIGURES_ONLY } from '#hands/digits.ts';
import { useLookupMasters } from '#platform/masters.ts';
import { useT } from '#platform/messages.ts';
import { purchaseSuppliersQuery } from '#topics/suppliers/api.ts';
import { namedOptions, withEmpty } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { type FieldProps, TextInput } from '#ui/TextInput.tsx';

interface TextProps {
  label: string;
  value: string;
  onChange: (value: string) => void;
}

/** The state of a `LocationSelect`: the main location until another is chosen. */
export function useLocationChoice(startId?: string | null) {
  const { defaultLocation } = useLookupMasters();
  const [chosen, onChange] = useState(startId);
  // The default is worked out on each render and not stored, so one that arrives late still fills
  // in. `startId` counts only on the first render.
  return { value: chosen ?? defaultLocation?.id ?? '', onChange: (id: string) => onChange(id) };
}

interface AmountProps extends FieldProps {
  value: number;
  onChange: (paise: number) => void;
  /** Above or below nothing. */
  max?: number;
}

/** Rupees that may have a minus in front. An empty field is 0. */
export function RupeeAmountField({ value, onChange, max = Infinity, ...field }: AmountProps) {
  const t = useT();
  const [text, setText] = useState('');
  // Compares in paise and without the sign, so `max` bounds both directions. Text that cannot be
  // read counts as 0 and is not too high.
  const isTooHigh = (typed: string) => Math.abs(parseRupees(typed) ?? 0) > max;
  // With a `max` of 50000, typing 600 gives 60000, so the parent gets 0 while the field keeps the
  // text and turns red.
  const read = (typed: string) => (isTooHigh(typed) ? 0 : (parseRupees(typed) ?? 0));

  function type(typed: string) {
    // A minus survives only as the first character: "-1-2" becomes "-12", and "1,200" becomes
    // "1200".
    const kept = typed.replace(/[^\d.%-]|(?<!^)-/g, '');
    setText(kept);
    onChange(read(kept));
  }

  const textOfValue = value === 0 ? '' : String(value / 100);
  // The typed text stays while it still reads as `value`, so "12.50" is not cut to "12.5" under
  // the cursor. When the parent sets another value, its own figures take over.
  const shown = read(text) === value ? text : textOfValue;
  const unread = shown !== '' && (parseRupees(shown) === null || isTooHigh(shown));
  return (
    <TextInput
      inputMode="text"
      start="₹"
      {...FIGURES_ONLY}
      {...field}
      unread={unread}
      error={unread}
      helperText={isTooHigh(shown) ? t('common.atMost', { max: max / 100 }) : field.helperText}
      value={shown}
      onChange={type}
    />
  );
}

export function SupplierFilter(field: Omit<TextProps, 'label'>) {
  const t = useT();
  // Until the suppliers have loaded, the only choice is the one for all.
  const entries = useQuery(purchaseSuppliersQuery).data ?? [];
  const options = withEmpty(t('common.all'), namedOptions(entries.map((entry) => entry.supplier)));
  return <OptionSelect {...field} label={t('purchases.supplier')} options={options} />;
}

/** What a save attempt found missing. */
export function MissingEntry({ hasSupplier, pairs }: { hasSupplier: boolean; pairs: number }) {
  // One thing at a time: with neither supplier nor pairs, only the supplier is asked for.
  const t = useT();
  if (hasSupplier && pairs > 0) return null;
  return (
    <Alert severity="warning" sx={{ mb: 1 }}>
      {t(hasSupplier ? 'purchases.form.typePairs' : 'purchases.form.pickSupplier')}
    </Alert>
  );
}
