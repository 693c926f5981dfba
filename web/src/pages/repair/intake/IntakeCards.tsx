/*
 * The cards of the repair intake form: the pair, the day it is promised with who does the work,
 * and further details. They share one form draft passed in by the caller and write straight into
 * it, so what is entered outlives a card's own state. What the cards keep themselves concerns
 * display only: whether a size is being typed and whether the extra fields are open. Several
 * controls may stand for the same field, as with size and promised date, and so follow each other.
 */
import { istDatePlusDays, todayIst } from '@mirvo/domain/dates.ts';
import { REPAIR_PAIR_TYPES } from '@mirvo/domain/repair.ts';
import Button from '@mui/material/Button';
import Stack from '@mui/material/Stack';
import { useState } from 'react';
import { useLookupMasters } from '#platform/masters.ts';
import { useT } from '#platform/messages.ts';
import { ColourDot } from '#topics/footwear/ColourDot.tsx';
import { colourLabel } from '#topics/footwear/labels.ts';
import { repairPairTypeLabel } from '#topics/repair/repairLabels.ts';
import { CapitalsInput } from '#ui/CapitalsInput.tsx';
import { ChoiceChips } from '#ui/ChoiceChips.tsx';
import { DateField } from '#ui/DateField.tsx';
import { FieldGrid } from '#ui/FieldGrid.tsx';
import { toOptions } from '#ui/options.ts';
import { PhotoPicker } from '#ui/PhotoPicker.tsx';
import { RupeeField } from '#ui/RupeeField.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { SwitchField } from '#ui/SwitchField.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import { mayHideFields } from '#ui/unreadFields.ts';
import type { Form } from '#ui/useForm.ts';
import { AssigneeSelect } from '../AssigneeSelect.tsx';
import type { JobDraft } from './jobDraft.ts';

interface Props {
  form: Form<JobDraft>;
}

/**
 * Kept as text because the form holds the size as text, and includes would not match a number with
 * it.
 */
const REPAIR_SIZE_CHOICES = ['4', '5', '6', '7', '8', '9', '10', '11'];
/**
 * Only this many colours are offered, taken from the start of the master list.
 */
const COLOUR_CHOICES = 10;

/**
 * Picking a type empties otherType in the same step, because its text box is hidden while a type
 * is chosen. Clearing the chip brings the box back blank.
 */
export function PairCard({ form }: Props) {
  const t = useT();
  // The chips and the text box share the size. With "8" the chip is lit and the box is blank; with
  // "10.5" no chip matches and the box shows the text.
  const { pairType, size } = form.values;
  // While "10.5" is being typed it passes through "10", which must not jump to its chip.
  const [typingSize, setTypingSize] = useState(false);
  // The form stores the plain colour name, while the chip shows the text from colourLabel.
  const colours = useLookupMasters()
    .colours.slice(0, COLOUR_CHOICES)
    .map(({ name, hex }) => ({ value: name, label: colourLabel(name), icon: <ColourDot hex={hex} /> }));
  return (
    <SectionCard title={t('repair.pair')}>
      <Stack spacing={2}>
        <ChoiceChips
          clearable
          label={t('repair.f.type')}
          options={toOptions(REPAIR_PAIR_TYPES, repairPairTypeLabel)}
          value={pairType}
          onChange={(chosen) => form.set({ pairType: chosen, otherType: '' })}
        />
        <ChoiceChips clearable label={t('common.colour')} options={colours} {...form.field('colour')} />
        <ChoiceChips
          clearable
          label={t('common.size')}
          options={toOptions(REPAIR_SIZE_CHOICES, String)}
          {...form.field('size')}
        />
        <FieldGrid columns={3} minWidth={140}>
          <TextInput label={t('common.brand')} maxLength={60} {...form.field('brand')} />
          <CapitalsInput
            label={t('repair.f.otherSize')}
            maxLength={10}
            value={REPAIR_SIZE_CHOICES.includes(size) && !typingSize ? '' : size}
            onChange={(typed) => {
              // Lasts until the box loses focus. A typed "10" then leaves the box and shows only
              // as its chip, while "10.5" stays where it is.
              setTypingSize(true);
              form.set({ size: typed });
            }}
            onBlur={() => setTypingSize(false)}
          />
          {!pairType && <TextInput label={t('repair.f.otherType')} maxLength={40} {...form.field('otherType')} />}
        </FieldGrid>
        <TextInput
          multiline
          minRows={2}
          maxLength={300}
          label={t('repair.f.condition')}
          placeholder={t('repair.f.conditionPh')}
          {...form.field('conditionNotes')}
        />
        <PhotoPicker kind="repair" label={t('repair.f.photos')} {...form.field('photos')} />
      </Stack>
    </SectionCard>
  );
}

/**
 * The chips and the date field write the same promised date. Picking tomorrow in the field lights
 * the tomorrow chip, and a date four days ahead lights none. The field takes no day before today.
 */
export function ReadyByCard({ form }: Props) {
  const t = useT();
  // Worked out on each render, so the chips move on with the date.
  const days = [
    { value: todayIst(), label: t('common.today') },
    { value: istDatePlusDays(1), label: t('repair.tomorrow') },
    ...[2, 3, 7].map((count) => ({ value: istDatePlusDays(count), label: t('repair.inDays', { count }) })),
  ];
  return (
    <SectionCard title={t('repair.f.promised')}>
      <Stack spacing={2}>
        <ChoiceChips aria-label={t('repair.f.promised')} options={days} {...form.field('promisedDate')} />
        <FieldGrid>
          <DateField
            look="around"
            clearable
            label={t('repair.f.promisedDate')}
            min={todayIst()}
            {...form.field('promisedDate')}
          />
          <AssigneeSelect {...form.field('assignee')} />
        </FieldGrid>
      </Stack>
    </SectionCard>
  );
}

/**
 * The estimate shows only for a job that is not under warranty, and the GST switch needs
 * chargesGst as well. Hiding them here does not clear their values in the form.
 */
export function MoreCard({ form, chargesGst }: Props & { chargesGst: boolean }) {
  const t = useT();
  // Opening needs no check, but closing first asks mayHideFields, because the fields are taken off
  // the page when the card is folded.
  const [shown, setShown] = useState(false);
  const isCharged = !form.values.underWarranty;
  return (
    <>
      <Button aria-expanded={shown} onClick={() => (!shown || mayHideFields()) && setShown(!shown)} sx={{ mb: 2 }}>
        {t(shown ? 'common.showLess' : 'repair.f.more')}
      </Button>
      {shown && (
        <SectionCard>
          <Stack spacing={2}>
            {isCharged && (
              <RupeeField
                label={t('repair.f.estimate')}
                helperText={t('repair.f.estimateHelp')}
                {...form.field('estimateTotal')}
              />
            )}
            {isCharged && chargesGst && <SwitchField label={t('repair.f.chargeGst')} {...form.field('chargeGst')} />}
            <TextInput multiline maxLength={300} label={t('common.notes')} {...form.field('notes')} />
          </Stack>
        </SectionCard>
      )}
    </>
  );
}
