/*
 * Adds or edits a brand. The form starts from the given entry or from the blank one, and the
 * dialog receives a draft derived from it, which is valid as long as the name is not taken.
 */
import type { Brand } from '@mirvo/domain/api/masters.ts';
import { useT } from '#platform/messages.ts';
import { IntegerField } from '#ui/IntegerField.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import { useForm } from '#ui/useForm.ts';
import {
  InUseRow,
  MasterEditorDialog,
  OwnNameField,
  useIsNameTaken,
  type EditorProps,
  masterNow,
} from './editorParts.tsx';

/**
 * The id is left out of the type because a new brand has none yet.
 */
const NEW_BRAND: Omit<Brand, 'id'> = { name: '', warrantyDays: null, isiLicence: null, active: true };

export function BrandEditor({ entry, masters, onClose }: EditorProps<Brand>) {
  const t = useT();
  const { values, field, record } = useForm(entry ?? NEW_BRAND);
  // The entry's own id is passed along so that a brand does not clash with its own unchanged name.
  // For a new brand it is undefined.
  const taken = useIsNameTaken(masters.brands, values.name, entry?.id);
  // A licence that is empty or only spaces becomes null, and others are trimmed. The form keeps
  // the text as typed, so spaces do not vanish during typing.
  const draft = { ...values, isiLicence: values.isiLicence?.trim() || null };

  return (
    <MasterEditorDialog
      kind="brands"
      title={entry?.name ?? t('masters.brand.add')}
      draft={draft}
      valid={!taken}
      source={entry && record(() => masterNow('brands', entry.id))}
      onClose={onClose}
    >
      <OwnNameField label={t('masters.brand.name')} maxLength={80} taken={taken} {...field('name')} />
      <IntegerField
        label={t('masters.brand.warranty')}
        helperText={t('masters.brand.warrantyHelp')}
        suffix={t('masters.days')}
        max={3650}
        {...field('warrantyDays')}
      />
      <TextInput
        label={t('masters.brand.isi')}
        helperText={t('masters.brand.isiHelp')}
        maxLength={30}
        {...field('isiLicence')}
      />
      <InUseRow {...field('active')} />
    </MasterEditorDialog>
  );
}
