/*
 * Creates or edits an offer: its kind, value, scope, schedule and limits. One form object holds
 * the whole draft and is handed down to ValueFields and ScheduleFields, which read and write it
 * directly and keep no copy of its values. The chosen kind drives the layout, deciding which value
 * fields appear, whether a second scope is asked for and whether a minimum quantity applies. The
 * conversion between stored offer, draft and request lies in offerDraft, while OfferFormDialog
 * supplies the frame with saving and deleting.
 */
import type { Offer } from '@mirvo/domain/api/offers.ts';
import { BP_SCALE } from '@mirvo/domain/gst.ts';
import { OFFER_KINDS, type OfferKind } from '@mirvo/domain/offerTerms.ts';
import Chip from '@mui/material/Chip';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import { useState } from 'react';
import type { MessageKey } from '#platform/messageKeys.ts';
import { useT } from '#platform/messages.ts';
import { readAgain, stillThere } from '#platform/readAgain.ts';
import { ButtonRow } from '#ui/ButtonRow.tsx';
import { DateField } from '#ui/DateField.tsx';
import { FieldGrid, FullRow } from '#ui/FieldGrid.tsx';
import { Hint } from '#ui/Hint.tsx';
import { IntegerField } from '#ui/IntegerField.tsx';
import { toOptions } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { PercentField } from '#ui/PercentField.tsx';
import { RupeeField } from '#ui/RupeeField.tsx';
import { SwitchField } from '#ui/SwitchField.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import { TimeField } from '#ui/TimeField.tsx';
import { ToggleChoice } from '#ui/ToggleChoice.tsx';
import { useForm, type Form } from '#ui/useForm.ts';
import { deleteOffer, offerListQuery, saveOffer } from '../api.ts';
import { OFFER_VALUE_TYPES, offerBody, offerDraft, valueTypeOf, WHOLE_SHOP, type OfferDraft } from './offerDraft.ts';
import { OfferFormDialog } from './OfferFormDialog.tsx';
import { OfferScopeEditor } from './OfferScopeEditor.tsx';

/**
 * The offer prop separates editing from creating: it sets the title, the id passed to saveOffer,
 * the source to read again and whether deleting is possible. Callers leave it out for a new offer.
 */
export function OfferDialog({ offer, onClose }: { offer?: Offer; onClose: () => void }) {
  const t = useT();
  // The draft is built by a function from the offer given. A later reading of the stored offer
  // goes through the same offerDraft, so both have the same shape.
  const form = useForm(() => offerDraft(offer));
  const { name, kind, comboScope, priority } = form.values;

  // A name made only of spaces does not allow saving. In the combo scope editor, value must stay
  // after the spread of form.field, since it replaces a missing comboScope with WHOLE_SHOP, and
  // the editor reads value.type at once. Priority is wired by hand for a similar reason: an
  // emptied field gives no number, and the draft then gets 0. The delete question uses the stored
  // offer's name, not the one being typed.
  return (
    <OfferFormDialog
      title={t(offer ? 'offers.form.edit' : 'offers.form.new')}
      canSave={name.trim() !== ''}
      onSave={() => saveOffer(offer?.id, offerBody(form.values))}
      source={
        offer &&
        form.record(async () => offerDraft(stillThere(await readAgain(offerListQuery), ({ id }) => id === offer.id)))
      }
      removal={
        offer && { question: t('offers.form.deleteTitle', { name: offer.name }), run: () => deleteOffer(offer.id) }
      }
      onClose={onClose}
    >
      <TextInput
        label={t('offers.form.name')}
        helperText={t('offers.form.nameHelp')}
        required
        autoFocus={!offer}
        maxLength={80}
        {...form.field('name')}
      />
      <OptionSelect
        amountNext
        label={t('offers.form.kind')}
        helperText={t(`offers.kindHelp.${kind}`)}
        options={toOptions(OFFER_KINDS, (each) => t(`offers.kind.${each}`))}
        {...form.field('kind')}
      />
      <ValueFields form={form} />
      <OfferScopeEditor label={t('offers.form.scope')} {...form.field('scope')} />
      {kind === 'COMBO' && (
        <OfferScopeEditor
          label={t('offers.form.comboScope')}
          {...form.field('comboScope')}
          value={comboScope ?? WHOLE_SHOP}
        />
      )}
      <ScheduleFields form={form} />
      <FieldGrid columns={3} minWidth={130}>
        {kind !== 'BILL_VALUE' && (
          <IntegerField label={t('offers.form.minQty')} min={1} max={999} {...form.field('minQty')} />
        )}
        <IntegerField
          label={t('offers.form.priority')}
          max={999}
          value={priority}
          onChange={(typed) => form.set({ priority: typed ?? 0 })}
        />
        <RupeeField label={t('offers.form.maxDiscount')} {...form.field('maxDiscount')} />
      </FieldGrid>
      <Hint>{t('offers.form.priorityHelp')}</Hint>
      <ButtonRow>
        <SwitchField label={t('offers.form.active')} {...form.field('active')} />
        <SwitchField label={t('offers.form.stackable')} {...form.field('stackable')} />
        <SwitchField label={t('offers.form.couponOnly')} {...form.field('couponOnly')} />
      </ButtonRow>
      <TextInput label={t('common.notes')} maxLength={300} {...form.field('notes')} />
    </OfferFormDialog>
  );
}

/**
 * Kinds whose amount is a price to pay and not a sum taken off. Any kind missing here gets the
 * general 'offers.form.amount' label.
 */
const AMOUNT_LABELS: Partial<Record<OfferKind, MessageKey>> = {
  FIXED_PRICE: 'offers.form.price',
  COMBO: 'offers.form.comboPriceLabel',
};

/**
 * Shows the figures that belong to the chosen kind. BUY_X_GET_Y adds the two quantities, a kind
 * listed as 'either' adds the percent or amount toggle, and BILL_VALUE adds the minimum bill.
 * Whether the main figure is a percent or an amount is asked of valueTypeOf with the whole draft,
 * because for some kinds the answer rests on the toggle.
 */
function ValueFields({ form }: { form: Form<OfferDraft> }) {
  const t = useT();
  const { kind } = form.values;
  const givesPairs = kind === 'BUY_X_GET_Y';
  // Only these kinds leave the value type open, so only they show the toggle.
  const isEither = OFFER_VALUE_TYPES[kind] === 'either';
  /** Its figure is typed next. Whoever chooses the kind by its letters keeps the cursor there. */
  const [pressedFor, setPressedFor] = useState<OfferKind>();
  // A value field asks for the focus only if the toggle was last pressed under the kind now shown.
  // After a press under COMBO, pressedFor is COMBO and the newly mounted field takes the cursor.
  // When the kind then changes to BILL_VALUE the two differ, and the cursor stays in the kind
  // select.
  return (
    <FieldGrid>
      {givesPairs && (
        <FullRow>
          <FieldGrid minWidth={120}>
            <IntegerField label={t('offers.form.buy')} min={1} max={99} {...form.field('buyQty')} />
            <IntegerField label={t('offers.form.get')} min={1} max={99} {...form.field('getQty')} />
          </FieldGrid>
        </FullRow>
      )}
      {isEither && (
        <FullRow>
          <ToggleChoice
            {...form.field('choice')}
            onChange={(choice) => {
              // Stores the kind and not a plain true, so that the request for focus lapses by
              // itself when another kind is chosen.
              setPressedFor(kind);
              // This onChange follows the spread and so replaces the handler from form.field.
              // Without this call the press would move the focus but leave the choice unchanged.
              form.set({ choice });
            }}
            options={[
              { value: 'percent', label: t(kind === 'COMBO' ? 'offers.form.comboPct' : 'offers.form.billPct') },
              { value: 'amount', label: t(kind === 'COMBO' ? 'offers.form.comboPrice' : 'offers.form.billAmt') },
            ]}
          />
        </FullRow>
      )}
      {valueTypeOf(form.values) === 'percent' ? (
        <PercentField
          autoFocus={pressedFor === kind}
          label={t(givesPairs ? 'offers.form.getOff' : 'offers.form.percent')}
          helperText={givesPairs && t('offers.form.getOffHelp')}
          max={BP_SCALE}
          {...form.field('valueBp')}
        />
      ) : (
        <RupeeField
          autoFocus={pressedFor === kind}
          label={t(AMOUNT_LABELS[kind] ?? 'offers.form.amount')}
          {...form.field('amount')}
        />
      )}
      {kind === 'BILL_VALUE' && <RupeeField label={t('offers.form.minBill')} {...form.field('minBillValue')} />}
    </FieldGrid>
  );
}

/**
 * The order in which the day chips appear, with 0 last. The numbers themselves are what the draft
 * stores and what completes the label's message key.
 */
const WEEK = [1, 2, 3, 4, 5, 6, 0] as const;

/**
 * Edits when the offer runs: a range of dates, chosen days and a span of hours. The end date field
 * is given the start date, so it follows whatever was picked there.
 */
function ScheduleFields({ form }: { form: Form<OfferDraft> }) {
  const t = useT();
  // A draft without days is treated as an empty list, so no chip is shown as pressed.
  const days = form.values.days ?? [];
  // Builds a new array each time and leaves the old one alone. With [1, 2] chosen, pressing 2
  // gives [1] and pressing 5 gives [1, 2, 5]. Added days go to the end, so the stored order is
  // that of pressing, not of the week.
  const toggle = (day: number) =>
    form.set({ days: days.includes(day) ? days.filter((other) => other !== day) : [...days, day] });
  return (
    <FieldGrid minWidth={150}>
      <DateField look="around" label={t('offers.form.start')} clearable {...form.field('startDate')} />
      <DateField
        look="ahead"
        start={form.values.startDate}
        label={t('offers.form.end')}
        clearable
        {...form.field('endDate')}
      />
      <FullRow>
        <Stack role="group" aria-label={t('offers.form.days')} spacing={0.75}>
          <Hint>{t('offers.form.days')}</Hint>
          <ButtonRow>
            {WEEK.map((day) => (
              <Chip
                key={day}
                label={t(`offers.day.${day}`)}
                aria-pressed={days.includes(day)}
                color={days.includes(day) ? 'primary' : 'default'}
                variant={days.includes(day) ? 'filled' : 'outlined'}
                onClick={() => toggle(day)}
              />
            ))}
          </ButtonRow>
          <Typography variant="caption" color="textSecondary">
            {t('offers.form.daysHelp')}
          </Typography>
        </Stack>
      </FullRow>
      <TimeField clearable label={t('offers.form.fromTime')} {...form.field('fromTime')} />
      <TimeField clearable label={t('offers.form.toTime')} {...form.field('toTime')} />
    </FieldGrid>
  );
}
