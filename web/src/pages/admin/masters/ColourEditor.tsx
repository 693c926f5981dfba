/*
 * Adds or edits a colour: its name and an optional shade. A null hex means that no shade is set,
 * and that state is kept apart from white throughout the form.
 */
import type { Colour } from '@mirvo/domain/api/masters.ts';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import { useT } from '#platform/messages.ts';
import { colourLabel } from '#topics/footwear/labels.ts';
import { ButtonRow } from '#ui/ButtonRow.tsx';
import { useForm } from '#ui/useForm.ts';
import { MasterEditorDialog, OwnNameField, useIsNameTaken, type EditorProps, masterNow } from './editorParts.tsx';

const NEW_COLOUR: Omit<Colour, 'id'> = { name: '', hex: '#6B3E26' };

export function ColourEditor({ entry, masters, onClose }: EditorProps<Colour>) {
  const t = useT();
  const { values, set, field, record } = useForm(entry ?? NEW_COLOUR);
  // The label on screen can differ from the stored name, so the list is checked in both forms. A
  // new name that equals either one counts as taken.
  const asListed = masters.colours.map((colour) => ({ ...colour, name: colourLabel(colour.name) }));
  const taken = useIsNameTaken([...masters.colours, ...asListed], values.name, entry?.id);

  // The browser's colour input cannot be empty and works with lower-case #rrggbb, so a null shade
  // is displayed as white and the value is lowered on the way in and raised on the way out. Merely
  // seeing white stores nothing: hex stays null until a colour is picked, and the clear button
  // sets it back to null.
  return (
    <MasterEditorDialog
      kind="colours"
      title={entry ? colourLabel(entry.name) : t('masters.colour.add')}
      draft={values}
      valid={!taken}
      source={entry && record(() => masterNow('colours', entry.id))}
      onClose={onClose}
    >
      <OwnNameField label={t('masters.colour.name')} maxLength={40} taken={taken} {...field('name')} />
      <ButtonRow>
        <Box component="label" sx={{ display: 'flex', flexGrow: 1, alignItems: 'center', gap: 1.5, cursor: 'pointer' }}>
          <input
            type="color"
            value={(values.hex ?? '#FFFFFF').toLowerCase()}
            onChange={({ target }) => set({ hex: target.value.toUpperCase() })}
            style={{ width: 56, height: 44, padding: 0, border: 0, background: 'none', cursor: 'inherit' }}
          />
          {t(values.hex ? 'masters.colour.shade' : 'masters.colour.noShade')}
        </Box>
        {values.hex && <Button onClick={() => set({ hex: null })}>{t('masters.colour.clearShade')}</Button>}
      </ButtonRow>
    </MasterEditorDialog>
  );
}
