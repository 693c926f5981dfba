/*
 * Edits the transport details of a wholesale document, and turns the same details into label and
 * value rows for display. The form holds no state: each input reports a whole new
 * `TransportDetails` through `set`, and the caller passes it back as `value`. Both halves take
 * their labels from `labelOf`, so a field reads the same in the form and in the list.
 */
import type { TransportDetails } from '@mirvo/domain/api/wholesale/bills.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import { FREIGHT_TERMS } from '@mirvo/domain/wholesale.ts';
import ToggleButton from '@mui/material/ToggleButton';
import ToggleButtonGroup from '@mui/material/ToggleButtonGroup';
import type { ReactNode } from 'react';
import { digitsOnly } from '#hands/digits.ts';
import { t, useT } from '#platform/messages.ts';
import { CapitalsInput } from '#ui/CapitalsInput.tsx';
import { DateField } from '#ui/DateField.tsx';
import type { DefinitionRow } from '#ui/DefinitionList.tsx';
import { FieldGrid } from '#ui/FieldGrid.tsx';
import { formatDateOrBlank, joinParts } from '#ui/format.ts';
import { IntegerField } from '#ui/IntegerField.tsx';
import { RupeeField } from '#ui/RupeeField.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import { hasValidPincode } from './transport.ts';

/**
 * `bundles` has no input and no label here, yet it survives an edit because `set` spreads the old
 * value first.
 */
type Field = Exclude<keyof TransportDetails, 'bundles'>;

/**
 * Uses the plain `t` rather than the hook, since `transportRows` is no component and calls it too.
 */
const labelOf = (field: Field) => t(`wholesale.tr.${field}`);

interface Props {
  value: TransportDetails;
  onChange: (transport: TransportDetails) => void;
  /** Adds what an e-way bill asks for. */
  eway?: boolean;
  autoFocus?: boolean;
}

export function TransportForm({ value, onChange, eway, autoFocus }: Props) {
  const t = useT();
  // Builds on the `value` of this render, so two calls in one event would lose the first patch.
  const set = (patch: TransportDetails) => onChange({ ...value, ...patch });
  // The props that tie an input to one field. Where an input needs its own `onChange`, it must
  // stand after this spread to win: the LR date turns an empty entry into null, and the PIN code
  // goes through `digitsOnly`.
  const field = <Key extends Field>(key: Key) => ({
    label: labelOf(key),
    value: value[key],
    onChange: (typed: TransportDetails[Key]) => set({ [key]: typed }),
  });

  // Pressing the chosen freight term again clears it, as an exclusive toggle group then reports
  // null.
  return (
    <FieldGrid columns={3} minWidth={170}>
      <TextInput autoFocus={autoFocus} {...field('transporter')} maxLength={120} />
      <TextInput code="keep" {...field('lrNo')} maxLength={40} />
      <DateField look="around" {...field('lrDate')} clearable onChange={(date) => set({ lrDate: date || null })} />
      <IntegerField {...field('cartons')} max={100_000} />
      <ToggleButtonGroup
        exclusive
        fullWidth
        size="small"
        color="primary"
        aria-label={labelOf('freight')}
        value={value.freight ?? null}
        onChange={(_, freight: TransportDetails['freight']) => set({ freight })}
      >
        {FREIGHT_TERMS.map((term) => (
          <ToggleButton key={term} value={term} sx={{ color: 'text.secondary' }}>
            {t(`wholesale.tr.${term}`)}
          </ToggleButton>
        ))}
      </ToggleButtonGroup>
      <RupeeField {...field('freightAmount')} />
      <CapitalsInput {...field('vehicleNo')} maxLength={20} />
      <TextInput {...field('destination')} maxLength={120} />
      {/* A half-typed PIN code stops the save, so it must not vanish with the other e-way fields. */}
      {(eway || !hasValidPincode(value)) && (
        <>
          <TextInput
            {...field('pincode')}
            inputMode="numeric"
            error={!hasValidPincode(value)}
            onChange={(text) => set({ pincode: digitsOnly(text, 6) })}
          />
          <IntegerField {...field('distanceKm')} max={4000} />
          <CapitalsInput {...field('transporterId')} maxLength={15} />
          <TextInput code="keep" {...field('ewayBillNo')} maxLength={20} />
        </>
      )}
    </FieldGrid>
  );
}

/** What is known of a transport, as label and value. */
export function transportRows(transport: TransportDetails | null | undefined): DefinitionRow[] {
  // With no transport each field is undefined, which the filter below then drops.
  const { transporter, lrNo, lrDate, cartons, freight, freightAmount, vehicleNo, destination, ewayBillNo } =
    transport ?? {};
  // The order here is the order on screen. The freight term and its amount share one row, and an
  // amount of 0 is left out of it.
  const values: [Field, ReactNode][] = [
    ['transporter', transporter],
    ['lrNo', lrNo],
    ['lrDate', formatDateOrBlank(lrDate)],
    ['cartons', cartons],
    [
      'freight',
      joinParts(freight && t(`wholesale.tr.${freight}`), Boolean(freightAmount) && formatRupees(freightAmount)),
    ],
    ['vehicleNo', vehicleNo],
    ['destination', destination],
    ['ewayBillNo', ewayBillNo],
  ];
  // Drops what is falsy, so 0 cartons gives no row, just as an empty text does.
  return values.filter(([, value]) => value).map(([field, value]) => [labelOf(field), value]);
}
