/*
 * Renders the optional last step: season, rack, supplier, warranty, low-stock level, ISI licence,
 * add-ons, notes and the model stock per size. Values are read from the shared form and written
 * straight back to it. What appears depends on the rest of the form: set ratio, add-ons and model
 * stock need the kind FOOTWEAR, the ratio also needs a size scale that has ratios, and the model
 * stock needs at least one ticked size. AddOnsField loads its own choices, so a slow or failed
 * request there leaves the other fields usable.
 */
import Autocomplete from '@mui/material/Autocomplete';
import Stack from '@mui/material/Stack';
import TextField from '@mui/material/TextField';
import { useQuery } from '@tanstack/react-query';
import { digitsOnly } from '#hands/digits.ts';
import { useLookupMasters } from '#platform/masters.ts';
import { errorMessage, tList, useT } from '#platform/messages.ts';
import { SizeColourGrid } from '#topics/footwear/SizeColourGrid.tsx';
import { useSupplierChoices } from '#topics/suppliers/supplierChoices.ts';
import { FieldGrid, FullRow } from '#ui/FieldGrid.tsx';
import { joinParts } from '#ui/format.ts';
import { Hint } from '#ui/Hint.tsx';
import { ManySelect } from '#ui/ManySelect.tsx';
import { namedOptions, withEmpty } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { SwitchField } from '#ui/SwitchField.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import { accessoriesQuery } from '../api.ts';
import type { ArticleEditor } from './useArticleEditor.ts';

/**
 * These keys are the row names inside the form's model value as well as the last part of the
 * message keys for the labels. Renaming one here would cut the grid off from what articleToForm
 * fills in and modelStockOf reads.
 */
const MODEL_ROWS = ['min', 'max'] as const;

export function ExtrasStep({ form, saved, tickedSizes }: ArticleEditor) {
  const t = useT();
  const masters = useLookupMasters();
  const suppliers = useSupplierChoices('SUPPLIER');
  const { values } = form;
  const isFootwear = values.kind === 'FOOTWEAR';
  // Depends on the size scale chosen in the sizes step. An empty list hides the ratio field
  // altogether instead of offering a choice with nothing in it.
  const ratios = masters.ratiosFor(values.sizeScaleId);

  // The season takes free text: value and input text are the same string, cut to 40 characters,
  // and the Set drops a preset that the masters list too. Warranty and low-stock level stay
  // strings of digits, so that an empty field can be told from a typed 0; buildArticleSaveRequest
  // turns them into numbers. Switching isi off hides the licence, and the request then sends null
  // for it, whatever text the form still holds.
  return (
    <>
      <SectionCard title={t('stock.wizard.steps.extras')}>
        <FieldGrid minWidth={240}>
          <Autocomplete
            freeSolo
            options={[...new Set([...masters.seasons, ...tList('stock.wizard.seasonPresets')])]}
            value={values.season}
            inputValue={values.season}
            onInputChange={(_, season) => form.set({ season: season.slice(0, 40) })}
            renderInput={(params) => <TextField {...params} size="small" label={t('stock.season')} />}
          />
          <TextInput
            label={t('stock.rack')}
            placeholder={t('stock.wizard.rackPh')}
            maxLength={30}
            {...form.field('rack')}
          />
          {suppliers.length > 0 && (
            <OptionSelect
              label={t('stock.supplier')}
              options={withEmpty('—', namedOptions(suppliers))}
              {...form.field('supplierId')}
            />
          )}
          <TextInput
            label={t('stock.wizard.warranty')}
            helperText={t('stock.wizard.warrantyHelp')}
            inputMode="numeric"
            value={values.warrantyDays}
            onChange={(typed) => form.set({ warrantyDays: digitsOnly(typed, 4) })}
          />
          <TextInput
            label={t('stock.wizard.lowAt')}
            helperText={t('stock.wizard.lowAtHelp')}
            inputMode="numeric"
            value={values.lowStockQty}
            onChange={(typed) => form.set({ lowStockQty: digitsOnly(typed, 3) })}
          />
          {isFootwear && ratios.length > 0 && (
            <OptionSelect
              label={t('stock.wizard.setRatio')}
              options={withEmpty('—', namedOptions(ratios))}
              {...form.field('setRatioId')}
            />
          )}
          <SwitchField label={t('stock.wizard.isi')} {...form.field('isi')} />
          {values.isi && (
            <TextInput label={t('stock.wizard.isiLicence')} maxLength={30} {...form.field('isiLicence')} />
          )}
          {isFootwear && (
            <FullRow>
              <AddOnsField form={form} saved={saved} />
            </FullRow>
          )}
          <FullRow>
            <TextInput multiline minRows={2} label={t('common.notes')} maxLength={300} {...form.field('notes')} />
          </FullRow>
        </FieldGrid>
      </SectionCard>
      {isFootwear && tickedSizes.length > 0 && (
        <SectionCard title={t('stock.wizard.modelStock')}>
          <Stack spacing={1}>
            <Hint>{t('stock.wizard.modelStockHelp')}</Hint>
            <SizeColourGrid
              noTotals
              dots={false}
              sizes={tickedSizes}
              rows={MODEL_ROWS.map((key) => ({ key, label: t(`stock.wizard.${key}`) }))}
              {...form.field('model')}
            />
          </Stack>
        </SectionCard>
      )}
    </>
  );
}

/**
 * Applied when the selection changes, by keeping the first 20 ids. With 20 chosen, a further id at
 * the end of the list is cut off again without a message.
 */
const MAX_ADD_ONS = 20;

/**
 * Offers the accessories that can be sold along with a shoe and stores the chosen ids in addOnIds.
 */
function AddOnsField({ form, saved }: Pick<ArticleEditor, 'form' | 'saved'>) {
  const t = useT();
  const accessories = useQuery(accessoriesQuery);
  // A stored article is taken out of the list so that it cannot become its own add-on. A new
  // article has no id yet and filters nothing. Until data arrives, or if the request fails before
  // any did, the list is simply empty.
  const others = accessories.data?.rows.filter(({ id }) => id !== saved?.id) ?? [];
  // Serves as both the options and their labels. A Map keeps insertion order, so the options
  // follow the order of the rows.
  const names = new Map(others.map(({ id, articleNo, name }) => [id, joinParts(articleNo, name)]));
  const listed = [...names.keys()];
  // The select works with bare ids and asks nameOf for the text, which is empty for a chosen id
  // that is not among the loaded rows. When there is nothing to show, a failed request is named
  // first; after that the text tells a search without a match from a shop without accessories.
  return (
    <ManySelect
      label={t('stock.wizard.addOns')}
      helperText={t('stock.wizard.addOnsHelp')}
      options={listed}
      nameOf={(id) => names.get(id) ?? ''}
      value={form.values.addOnIds}
      onChange={(ids) => form.set({ addOnIds: ids.slice(0, MAX_ADD_ONS) })}
      loading={accessories.isPending}
      noOptionsText={
        accessories.error
          ? errorMessage(accessories.error)
          : t(listed.length > 0 ? 'footwear.picker.noMatch' : 'stock.wizard.noAccessories')
      }
    />
  );
}
