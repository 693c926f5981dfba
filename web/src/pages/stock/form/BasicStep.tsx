/*
 * Renders the first step of the article form: name, article number, category, brand and gender,
 * plus upper, sole and fit while the kind is FOOTWEAR. It keeps no copy of the entered values;
 * they live in the shared form, and each field reads from it and writes back to it. Plain fields
 * bind through form.field, while category and upper go through helpers from picks.ts, because one
 * choice there also changes other fields such as the HSN. The one local state is whether the
 * dialog for a new brand is open.
 */
import { ARTICLE_FITS, FOOTWEAR_MATERIALS } from '@mirvo/domain/footwear.ts';
import { GENDERS } from '@mirvo/domain/masters.ts';
import AddIcon from '@mui/icons-material/Add';
import Box from '@mui/material/Box';
import { useState } from 'react';
import { useLookupMasters } from '#platform/masters.ts';
import { useT } from '#platform/messages.ts';
import { capitalsAndDigits } from '#ui/bindings.ts';
import { CapitalsInput } from '#ui/CapitalsInput.tsx';
import { FieldGrid } from '#ui/FieldGrid.tsx';
import { IconAction } from '#ui/IconAction.tsx';
import { namedOptions, toOptions, withEmpty } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { useIsNarrowScreen } from '#ui/screen.ts';
import { SectionCard } from '#ui/SectionCard.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import { applyArticleCategory, applyUpperMaterial } from './picks.ts';
import { QuickBrandDialog } from './QuickBrandDialog.tsx';
import type { ArticleEditor } from './useArticleEditor.ts';

/**
 * The same step serves new and stored articles: saved is absent for a new one, which turns on the
 * initial focus and the help texts. showErrors holds back the red mark on an empty name until the
 * caller asks for it, and a name of blanks counts as empty.
 */
export function BasicStep({ form, saved, showErrors }: ArticleEditor) {
  const t = useT();
  const narrow = useIsNarrowScreen();
  const masters = useLookupMasters();
  // The dialog is mounted only while this is true, so its typed name starts empty at each opening.
  // The id it reports goes into brandId alone and leaves the other fields as they are.
  const [addingBrand, setAddingBrand] = useState(false);
  const { values } = form;

  // Replaces the form with the one that applyArticleCategory works out from the current values,
  // since a category brings more than its own id.
  function pickCategory(id: string) {
    const category = masters.category(id);
    // A new article also gets the size scale of the category, and with it that scale's sizes:
    // ticked sizes of 1 become 7 and 8 when the scale lists those. A stored article passes
    // undefined instead, so that a change of category does not hand its sizes over to another
    // scale.
    form.set(applyArticleCategory(values, category, saved ? undefined : masters.scale(category?.sizeScaleId)));
  }

  return (
    <SectionCard title={t('stock.wizard.steps.basic')}>
      <FieldGrid minWidth={240}>
        <TextInput
          required
          autoFocus={!narrow && !saved}
          label={t('stock.wizard.name')}
          placeholder={t('stock.wizard.namePh')}
          maxLength={120}
          error={showErrors && !values.name.trim()}
          {...form.field('name')}
        />
        <CapitalsInput
          label={t('stock.wizard.articleNo')}
          helperText={!saved && t('stock.wizard.articleNoHelp')}
          clean={capitalsAndDigits(30, ' ./_-')}
          {...form.field('articleNo')}
        />
        <OptionSelect
          label={t('footwear.category')}
          helperText={!saved && t('stock.wizard.categoryHelp')}
          value={values.categoryId}
          onChange={pickCategory}
          options={masters.categoriesWith(values.categoryId).map((category) => ({
            value: category.id,
            label: masters.categoryLabel(category),
          }))}
        />
        <Box sx={{ display: 'flex', alignItems: 'center', gap: 0.5 }}>
          <OptionSelect
            label={t('footwear.brand')}
            options={withEmpty(t('stock.wizard.noBrand'), namedOptions(masters.brandsWith(values.brandId)))}
            {...form.field('brandId')}
          />
          <IconAction
            label={t('stock.wizard.newBrand')}
            icon={AddIcon}
            color="primary"
            onClick={() => setAddingBrand(true)}
          />
        </Box>
        <OptionSelect
          label={t('stock.wizard.gender')}
          options={withEmpty(
            '—',
            toOptions(GENDERS, (gender) => t(`footwear.gender.${gender}`)),
          )}
          {...form.field('gender')}
        />
        {values.kind === 'FOOTWEAR' && (
          <>
            <OptionSelect
              label={t('stock.wizard.upper')}
              options={withEmpty(
                '—',
                toOptions(FOOTWEAR_MATERIALS, (upper) => t(`stock.upper.${upper}`)),
              )}
              value={values.upper}
              onChange={(upper) => form.set(applyUpperMaterial(values, upper))}
            />
            <TextInput
              label={t('stock.wizard.sole')}
              placeholder={t('stock.wizard.solePh')}
              maxLength={30}
              {...form.field('sole')}
            />
            <OptionSelect
              label={t('stock.wizard.fit')}
              options={withEmpty(
                '—',
                toOptions(ARTICLE_FITS, (fit) => t(`stock.fit.${fit}`)),
              )}
              {...form.field('fit')}
            />
          </>
        )}
      </FieldGrid>
      {addingBrand && (
        <QuickBrandDialog onAdded={(brandId) => form.set({ brandId })} onClose={() => setAddingBrand(false)} />
      )}
    </SectionCard>
  );
}
