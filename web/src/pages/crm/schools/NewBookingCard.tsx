/*
 * Takes a booking for one pupil's school shoes and opens a separate dialog for a whole class. The
 * card first deals with a school that has no shoe, then with staff who may not create customers,
 * and renders the form only past both checks. The form stores raw input and derives the rest on
 * each render: which shoes fit the gender, which one is meant, and whether the booking is
 * complete. Submitting hands that derived shoe to the posting, which refreshes the booking queries
 * and readies the form for the next pupil.
 */
import type { SchoolShoe, SchoolView } from '@mirvo/domain/api/schools.ts';
import { mobileDigits } from '@mirvo/domain/identifiers.ts';
import { PAYMENT_MODES, type PaymentMode } from '@mirvo/domain/paymentModes.ts';
import Alert from '@mui/material/Alert';
import Button from '@mui/material/Button';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import { useRef, useState } from 'react';
import { useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { sizeLabel } from '#topics/footwear/labels.ts';
import { joinTexts } from '#topics/print/format.ts';
import { ChoiceChips } from '#ui/ChoiceChips.tsx';
import { ErrorAlert } from '#ui/ErrorAlert.tsx';
import { FieldGrid } from '#ui/FieldGrid.tsx';
import { IntegerField } from '#ui/IntegerField.tsx';
import { toOptions } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { PhoneInput } from '#ui/PhoneInput.tsx';
import { RupeeField } from '#ui/RupeeField.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import { unlessBlank } from '#ui/typedText.ts';
import { useForm } from '#ui/useForm.ts';
import { usePosting } from '#ui/usePosting.ts';
import { BOOKING_QUERIES, bookPupil } from './api.ts';
import { ClassBookingDialog } from './ClassBookingDialog.tsx';
import { ClassField, genderOf, schoolShoeText } from './schoolFields.tsx';

/**
 * The school and its shoes come from SchoolView. The season is the text as typed, possibly blank,
 * and goes into the booking request through unlessBlank.
 */
interface Props extends SchoolView {
  season: string;
  onAddShoe: () => void;
}

/**
 * The order of the two early returns matters: staff without the create right still see that a shoe
 * is needed, and the button to add one hangs on the separate edit right. The hooks stay above both
 * returns, because React needs the same hooks called on each render.
 */
export function NewBookingCard({ onAddShoe, ...booking }: Props) {
  const t = useT();
  const { can } = useCurrentStaffRights();
  const [wholeClass, setWholeClass] = useState(false);
  if (booking.shoes.length === 0)
    return (
      <Alert
        severity="info"
        sx={{ mb: 2 }}
        action={
          can('customers', 'edit') && (
            <Button color="inherit" size="small" onClick={onAddShoe}>
              {t('crm.schools.addShoe')}
            </Button>
          )
        }
      >
        {t('crm.schools.needShoe')}
      </Alert>
    );
  if (!can('customers', 'create')) return null;
  return (
    <SectionCard
      title={t('crm.schools.newBooking')}
      actions={
        <Button size="small" variant="outlined" onClick={() => setWholeClass(true)}>
          {t('crm.schools.wholeClass')}
        </Button>
      }
    >
      <PupilForm {...booking} />
      {wholeClass && <ClassBookingDialog {...booking} onClose={() => setWholeClass(false)} />}
    </SectionCard>
  );
}

/**
 * An empty string means nothing chosen yet for gender, shoeId and size. A null qty or advance is
 * an emptied number field.
 */
interface PupilValues extends Record<'className' | 'studentName' | 'shoeId' | 'size' | 'parentPhone', string> {
  gender: 'BOYS' | 'GIRLS' | '';
  qty: number | null;
  advance: number | null;
  mode: PaymentMode;
}

/** The class, the gender and the shoe stay for the next pupil. */
const NEXT_PUPIL = { studentName: '', size: '', qty: 1, parentPhone: '', advance: null };

/**
 * Keeps shoe and size consistent with what was chosen before them: a new gender clears both, and a
 * new shoe clears the size, since another shoe may come in other sizes.
 */
function PupilForm({ school, shoes, season }: Omit<Props, 'onAddShoe'>) {
  const t = useT();
  // The payment mode is not part of NEXT_PUPIL, so like the class it carries over from one pupil
  // to the next.
  const form = useForm<PupilValues>({ ...NEXT_PUPIL, className: '', gender: '', shoeId: '', mode: 'CASH' });
  const { className, studentName, gender, shoeId, size, qty, parentPhone, advance, mode } = form.values;
  const studentField = useRef<HTMLInputElement>(null);

  // With no gender chosen every shoe fits. With GIRLS chosen, shoes marked ALL or GIRLS remain and
  // those marked BOYS drop out.
  const fitting = shoes.filter((each) => !gender || each.gender === 'ALL' || each.gender === gender);
  // A single fitting shoe counts as chosen whatever shoeId holds, because the shoe chips are shown
  // only for two or more. Otherwise the id must match a shoe that still fits, or the result is
  // undefined and booking is blocked.
  const shoe = fitting.length === 1 ? fitting[0] : fitting.find(({ id }) => id === shoeId);
  // An advance of null or 0 needs no phone. An advance of 500 with only nine mobile digits makes
  // this true, which shows the message and blocks booking.
  const lacksPhone = Boolean(advance) && mobileDigits(parentPhone).length < 10;
  // The pupil's name may stay blank, and quantity is not tested because an emptied field is sent
  // as 1.
  const canBook = className.trim() !== '' && shoe !== undefined && size !== '' && !lacksPhone;

  // The gender picked in the form wins, then the shoe's own: with none picked, a BOYS shoe sends
  // BOYS and an ALL shoe sends undefined. An advance becomes a single payment row in the chosen
  // mode, and is left out when null or 0.
  const book = usePosting(
    (chosen: SchoolShoe, id) =>
      bookPupil(school.id, {
        id,
        season: unlessBlank(season),
        className: className.trim(),
        studentName: unlessBlank(studentName),
        gender: gender || genderOf(chosen),
        schoolShoeId: chosen.id,
        size,
        qty: qty ?? 1,
        parentPhone: unlessBlank(parentPhone),
        advance: advance ? [{ mode, amount: advance }] : undefined,
      }),
    {
      inline: true,
      endsForm: true,
      success: t('crm.schools.bookedMsg', { count: qty ?? 1 }),
      refresh: BOOKING_QUERIES,
      onSuccess() {
        // Clearing the size makes canBook false again, so a second press cannot repeat the booking
        // before a size is picked for the next pupil.
        form.set(NEXT_PUPIL);
        studentField.current?.focus();
      },
    },
  );

  return (
    <Stack
      component="form"
      noValidate
      spacing={2}
      onSubmit={(event) => {
        // Without this the browser would submit the form itself and reload the page. The canBook
        // test below also tells TypeScript that shoe is defined, which works because both are
        // constants.
        event.preventDefault();
        if (canBook) void book.run(shoe);
      }}
    >
      <FieldGrid minWidth={140}>
        <ClassField classes={school.classes} {...form.field('className')} />
        <TextInput
          label={t('crm.schools.student')}
          inputRef={studentField}
          maxLength={80}
          {...form.field('studentName')}
        />
      </FieldGrid>
      {shoes.some(genderOf) && (
        <ChoiceChips
          clearable
          aria-label={t('crm.schools.forWhom')}
          options={toOptions(['BOYS', 'GIRLS'] as const, (each) => t(`crm.schoolGender.${each}`))}
          value={gender}
          onChange={(chosen) => form.set({ gender: chosen, shoeId: '', size: '' })}
        />
      )}
      {fitting.length > 1 && (
        <ChoiceChips
          aria-label={t('crm.schools.shoe')}
          options={fitting.map((each) => ({ value: each.id, label: schoolShoeText(each) }))}
          value={shoeId}
          onChange={(id) => form.set({ shoeId: id, size: '' })}
        />
      )}
      {shoe && (
        <ChoiceChips
          label={joinTexts(' — ', fitting.length === 1 && schoolShoeText(shoe), t('common.size'))}
          options={toOptions(shoe.sizes, sizeLabel)}
          {...form.field('size')}
        />
      )}
      <FieldGrid columns={4} minWidth={140}>
        <IntegerField label={t('common.pairs')} min={1} max={99} {...form.field('qty')} />
        <PhoneInput label={t('crm.schools.parentMobile')} {...form.field('parentPhone')} />
        <RupeeField label={t('crm.schools.advance')} {...form.field('advance')} />
        {Boolean(advance) && (
          <OptionSelect
            label={t('common.paymentMode')}
            options={toOptions(PAYMENT_MODES, (each) => t(`common.payModes.${each}`))}
            {...form.field('mode')}
          />
        )}
      </FieldGrid>
      {lacksPhone && (
        <Typography variant="body2" color="error">
          {t('crm.schools.advanceNeedsPhone')}
        </Typography>
      )}
      <ErrorAlert error={book.error} />
      <Button
        type="submit"
        variant="contained"
        size="large"
        disabled={!canBook}
        loading={book.busy}
        sx={{ alignSelf: { sm: 'start' }, minWidth: 160 }}
      >
        {t('crm.schools.book')}
      </Button>
    </Stack>
  );
}
