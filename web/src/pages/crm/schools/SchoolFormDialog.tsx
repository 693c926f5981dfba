/*
 * Adds a school or edits an existing one in the same dialog. Whether a school is passed in decides
 * the title, the kind of request and whether the record can be read again. Values that may be
 * missing become plain text for the inputs and are turned back on saving, with the classes edited
 * as one comma-separated text.
 */
import type { School } from '@mirvo/domain/api/schools.ts';
import Button from '@mui/material/Button';
import { useT } from '#platform/messages.ts';
import { readAgain } from '#platform/readAgain.ts';
import { FieldGrid } from '#ui/FieldGrid.tsx';
import { FormDialog } from '#ui/FormDialog.tsx';
import { PhoneInput } from '#ui/PhoneInput.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import { blankToNull } from '#ui/typedText.ts';
import { useForm } from '#ui/useForm.ts';
import { saveSchool, schoolQuery, SCHOOL_QUERIES } from './api.ts';

/**
 * Fifteen names in all: the three listed, then '1' to '12', as index 0 to 11 is raised by one.
 */
const SCHOOL_CLASSES = ['Nursery', 'LKG', 'UKG', ...Array.from({ length: 12 }, (_, index) => String(index + 1))];

/**
 * Turns typed text into class names in the order typed, dropping blanks and repeats: 'LKG, 1,, 1 '
 * gives 'LKG' and '1'. Trimming comes before the Set, or '1' and ' 1' would count as two classes.
 */
const parseClasses = (text: string) => [
  ...new Set(
    text
      .split(',')
      .map((name) => name.trim())
      .filter(Boolean),
  ),
];

interface Props {
  /** None for a new school. */
  school?: School;
  /**
   * Receives the school from the server's reply, so a newly added one already has its id.
   */
  onSaved?: (school: School) => unknown;
  onClose: () => void;
}

/**
 * The inputs need strings, so missing values become ''. Without a school the same function yields
 * the blank form.
 */
const formOf = (school?: School) => ({
  name: school?.name ?? '',
  contactName: school?.contactName ?? '',
  phone: school?.phone ?? '',
  address: school?.address ?? '',
  classes: school?.classes.join(', ') ?? '',
  notes: school?.notes ?? '',
});

export function SchoolFormDialog({ school, onSaved, onClose }: Props) {
  const t = useT();
  const form = useForm(() => formOf(school));
  const { name, contactName, phone, address, classes, notes } = form.values;
  // Optional texts left blank go through blankToNull, while classes are sent as a list, empty when
  // nothing was typed.
  const save = () =>
    saveSchool(school?.id, {
      name: name.trim(),
      contactName: blankToNull(contactName),
      phone: blankToNull(phone),
      address: blankToNull(address),
      classes: parseClasses(classes),
      notes: blankToNull(notes),
    });

  // The source exists only when editing. It reads the school again and passes it through formOf,
  // so the fresh record has the same shape as the form values.
  return (
    <FormDialog
      title={t(school ? 'crm.schools.edit' : 'crm.schools.add')}
      canSubmit={name.trim() !== ''}
      onSubmit={save}
      source={school && form.record(async () => formOf((await readAgain(schoolQuery(school.id))).school))}
      success={t('common.saved')}
      refresh={SCHOOL_QUERIES}
      onSuccess={(saved) => onSaved?.(saved.school)}
      onClose={onClose}
    >
      <TextInput label={t('crm.schools.name')} required autoFocus={!school} maxLength={120} {...form.field('name')} />
      <FieldGrid>
        <TextInput label={t('crm.schools.contact')} maxLength={80} {...form.field('contactName')} />
        <PhoneInput label={t('common.mobile')} {...form.field('phone')} />
      </FieldGrid>
      <TextInput label={t('common.address')} maxLength={300} {...form.field('address')} />
      <div>
        <TextInput
          label={t('crm.schools.classes')}
          helperText={t('crm.schools.classesHelp')}
          multiline
          minRows={2}
          {...form.field('classes')}
        />
        {classes.trim() === '' && (
          <Button size="small" onClick={() => form.set({ classes: SCHOOL_CLASSES.join(', ') })}>
            {t('crm.schools.fillClasses')}
          </Button>
        )}
      </div>
      <TextInput label={`${t('common.notes')} (${t('common.optional')})`} maxLength={300} {...form.field('notes')} />
    </FormDialog>
  );
}
