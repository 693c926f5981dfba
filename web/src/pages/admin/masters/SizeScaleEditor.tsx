/*
 * Edits a size chart: its name, system, fit, sizes and whether it is in use. A built-in chart
 * shows a note in place of the first three and its sizes read-only, which leaves the in-use switch
 * as its one control. The same flag decides what is sent on saving.
 */
import type { SizeScale } from '@mirvo/domain/api/masters.ts';
import { SCALE_FITS, SIZE_SYSTEMS } from '@mirvo/domain/masters.ts';
import Alert from '@mui/material/Alert';
import { masterLookups } from '#platform/masters.ts';
import { useT } from '#platform/messages.ts';
import { FieldGrid } from '#ui/FieldGrid.tsx';
import { toOptions } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import { useForm } from '#ui/useForm.ts';
import { InUseRow, MasterEditorDialog, type EditorProps, masterNow } from './editorParts.tsx';
import { SizeListEditor } from './SizeListEditor.tsx';

/**
 * The empty name and the empty list of sizes each keep Save shut until they are filled.
 */
const NEW_SCALE: Omit<SizeScale, 'id'> = {
  code: null,
  name: '',
  system: 'UK',
  fit: 'NONE',
  sizes: [],
  builtIn: false,
  active: true,
};

export function SizeScaleEditor({ entry, masters, onClose }: EditorProps<SizeScale>) {
  const t = useT();
  const { values, field, record } = useForm(entry ?? NEW_SCALE);
  // `code` and `builtIn` are taken out so that neither is ever sent. `system` and `fit` are held
  // apart because the draft has them only for a chart that is not built in; `always` still carries
  // the id of an existing entry, its name, sizes and `active`.
  const { code: _code, builtIn, system, fit, ...always } = values;

  return (
    <MasterEditorDialog
      kind="scales"
      title={entry ? masterLookups(masters).scaleLabel(entry) : t('masters.scale.add')}
      draft={builtIn ? always : { ...always, system, fit }}
      valid={values.sizes.length > 0}
      source={entry && record(() => masterNow('scales', entry.id))}
      onClose={onClose}
    >
      {builtIn ? (
        <Alert severity="info">{t('masters.scale.builtInNote')}</Alert>
      ) : (
        <>
          <TextInput autoFocus label={t('masters.scale.name')} maxLength={60} {...field('name')} />
          <FieldGrid>
            <OptionSelect
              label={t('masters.scale.system')}
              options={toOptions(SIZE_SYSTEMS, (option) => t(`masters.systems.${option}`))}
              {...field('system')}
            />
            <OptionSelect
              label={t('masters.scale.fit')}
              options={toOptions(SCALE_FITS, (option) => t(`masters.fits.${option}`))}
              {...field('fit')}
            />
          </FieldGrid>
        </>
      )}
      <SizeListEditor readOnly={builtIn} {...field('sizes')} />
      <InUseRow {...field('active')} />
    </MasterEditorDialog>
  );
}
