/*
 * Adds or edits a category, including its size scale and how it is taxed. The form values are not
 * handed over as they are: the draft leaves out the code and sets the rate to fit the tax kind.
 * The tax kind also decides whether a rate can be entered and which help text is shown.
 */
import type { Category } from '@mirvo/domain/api/masters.ts';
import { MAX_GST_BP, TAX_KINDS } from '@mirvo/domain/gst.ts';
import { ARTICLE_KINDS, GENDERS } from '@mirvo/domain/masters.ts';
import { masterLookups } from '#platform/masters.ts';
import { useT } from '#platform/messages.ts';
import { SettingsHint } from '#topics/settings/SettingsHint.tsx';
import { cleaned, digits, orNull, orZero } from '#ui/bindings.ts';
import { FieldGrid, FullRow } from '#ui/FieldGrid.tsx';
import { toOptions, withEmpty } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { PercentField } from '#ui/PercentField.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import { useForm } from '#ui/useForm.ts';
import { InUseRow, MasterEditorDialog, ScaleSelect, type EditorProps, masterNow } from './editorParts.tsx';

/**
 * A null code marks a category whose name can be edited, so the name field appears for a new one.
 */
const NEW_CATEGORY: Omit<Category, 'id'> = {
  code: null,
  name: '',
  kind: 'FOOTWEAR',
  gender: null,
  sizeScaleId: null,
  hsn: '6403',
  taxKind: 'FOOTWEAR',
  gstRateBp: 0,
  active: true,
};

export function CategoryEditor({ entry, masters, onClose }: EditorProps<Category>) {
  const t = useT();
  const { values, set, field, record } = useForm(entry ?? NEW_CATEGORY);
  // The code is taken out of the draft, since it is not edited here. It only decides whether the
  // name field is offered: a category with a code shows none.
  const { code, ...edited } = values;
  // Only FIXED uses a rate of its own.
  const fixedRate = values.taxKind === 'FIXED';

  // With any tax kind but FIXED the draft carries rate 0, while the form keeps what was entered.
  // With 500 in the form, switching to FOOTWEAR makes the draft 0, and switching back brings 500
  // again. The "any gender" option has an empty value, which is turned into null before it is
  // stored. The HSN input goes through digits(8), and the tax help follows the chosen kind.
  return (
    <MasterEditorDialog
      kind="categories"
      title={entry ? masterLookups(masters).categoryLabel(entry) : t('masters.category.add')}
      draft={{ ...edited, gstRateBp: fixedRate ? values.gstRateBp : 0 }}
      source={entry && record(() => masterNow('categories', entry.id))}
      onClose={onClose}
    >
      {!code && <TextInput autoFocus label={t('masters.category.name')} maxLength={80} {...field('name')} />}
      <FieldGrid>
        <OptionSelect
          label={t('masters.category.kind')}
          options={toOptions(ARTICLE_KINDS, (kind) => t(`masters.kinds.${kind}`))}
          {...field('kind')}
        />
        <OptionSelect
          label={t('masters.category.gender')}
          options={withEmpty(
            t('masters.anyGender'),
            toOptions(GENDERS, (gender) => t(`masters.genders.${gender}`)),
          )}
          value={values.gender}
          onChange={(gender) => set({ gender: gender || null })}
        />
        <FullRow>
          <ScaleSelect
            label={t('masters.category.scale')}
            help={t('masters.category.scaleHelp')}
            noneLabel={t('masters.noScale')}
            masters={masters}
            {...field('sizeScaleId')}
          />
        </FullRow>
        <OptionSelect
          label={t('masters.category.tax')}
          options={toOptions(TAX_KINDS, (kind) => t(`masters.taxKinds.${kind}`))}
          {...field('taxKind')}
        />
        {fixedRate && (
          <PercentField label={t('masters.category.gstRate')} max={MAX_GST_BP} {...orZero(field('gstRateBp'))} />
        )}
        <TextInput
          label={t('masters.category.hsn')}
          inputMode="numeric"
          {...cleaned(orNull(field('hsn')), digits(8))}
        />
      </FieldGrid>
      <SettingsHint>{t(`masters.taxHelp.${values.taxKind}`)}</SettingsHint>
      <InUseRow {...field('active')} />
    </MasterEditorDialog>
  );
}
