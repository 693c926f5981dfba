/*
 * Adds or edits a stock location with its kind, address and two switches. The switches are linked:
 * a default location is always in use, and the draft enforces this whatever the form holds.
 */
import type { Location } from '@mirvo/domain/api/masters.ts';
import { LOCATION_KINDS } from '@mirvo/domain/masters.ts';
import { useT } from '#platform/messages.ts';
import { FieldGrid } from '#ui/FieldGrid.tsx';
import { toOptions } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { SwitchRow } from '#ui/SwitchRow.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import { useForm } from '#ui/useForm.ts';
import { MasterEditorDialog, type EditorProps, masterNow } from './editorParts.tsx';

const NEW_LOCATION: Omit<Location, 'id'> = { name: '', kind: 'GODOWN', address: null, isDefault: false, active: true };

export function LocationEditor({ entry, onClose }: EditorProps<Location>) {
  const t = useT();
  const { values, field, record } = useForm(entry ?? NEW_LOCATION);
  // With isDefault true and active false the draft has active true. The form's own active value is
  // not overwritten, so turning the default off again brings the earlier choice back. A blank
  // address becomes null.
  const draft = { ...values, address: values.address?.trim() || null, active: values.isDefault || values.active };

  // A location already saved as default has that switch locked, judged by the entry and not by the
  // form, so one just marked as default can still be unmarked. On the active switch, value must
  // come after the field props, or it would show the form's value and not the enforced one.
  return (
    <MasterEditorDialog
      kind="locations"
      title={entry?.name ?? t('masters.location.add')}
      draft={draft}
      source={entry && record(() => masterNow('locations', entry.id))}
      onClose={onClose}
    >
      <FieldGrid>
        <TextInput autoFocus label={t('masters.location.name')} maxLength={80} {...field('name')} />
        <OptionSelect
          label={t('masters.location.kind')}
          options={toOptions(LOCATION_KINDS, (kind) => t(`masters.locationKinds.${kind}`))}
          {...field('kind')}
        />
      </FieldGrid>
      <TextInput label={t('common.address')} multiline minRows={2} maxLength={200} {...field('address')} />
      <SwitchRow
        label={t('masters.location.isDefault')}
        help={t(entry?.isDefault ? 'masters.location.defaultLocked' : 'masters.location.defaultHelp')}
        disabled={entry?.isDefault}
        {...field('isDefault')}
      />
      <SwitchRow
        label={t('masters.active')}
        help={t('masters.location.activeHelp')}
        disabled={values.isDefault}
        {...field('active')}
        value={draft.active}
      />
    </MasterEditorDialog>
  );
}
