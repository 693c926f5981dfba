/*
 * Draws the inputs for one bulk change: a select for its kind, then only the fields that this kind
 * needs. All of them write into the one form handed in, where inputs of kinds not on show stay
 * behind, apart from the shared text. Turning the form into a request is left to bulkChangeOf,
 * which reads just the chosen kind.
 */
import { ARTICLE_STATUSES } from '@mirvo/domain/footwear.ts';
import { PRICE_ENDINGS } from '@mirvo/domain/stockops.ts';
import { type ComponentProps, useId } from 'react';
import { useLookupMasters } from '#platform/masters.ts';
import { useT } from '#platform/messages.ts';
import { ButtonRow } from '#ui/ButtonRow.tsx';
import { CheckField } from '#ui/CheckField.tsx';
import { FieldGrid, FullRow } from '#ui/FieldGrid.tsx';
import { IntegerField } from '#ui/IntegerField.tsx';
import { namedOptions, toOptions, withEmpty } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { PercentField } from '#ui/PercentField.tsx';
import { RupeeField } from '#ui/RupeeField.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import { ToggleChoice } from '#ui/ToggleChoice.tsx';
import { useCursorAfterChoice } from '#ui/useCursorAfterList.ts';
import type { Form } from '#ui/useForm.ts';
import { useSupplierContacts } from '../kit/supplierContacts.ts';
import { BULK_CHANGE_KINDS, type ChangeInputs } from './bulkChange.ts';

/**
 * A component of its own so that the cursor hook runs when the field is mounted, that is, when its
 * kind is chosen. Called straight from ChangeFields it would run for every kind. The props are
 * spread last, so an inputRef passed in would win.
 */
const ChosenText = (field: ComponentProps<typeof TextInput>) => (
  <TextInput inputRef={useCursorAfterChoice()} {...field} />
);
/**
 * The same for a whole number, used for the low stock level.
 */
const ChosenCount = (field: ComponentProps<typeof IntegerField>) => (
  <IntegerField inputRef={useCursorAfterChoice()} {...field} />
);

/**
 * A new kind of change needs its entry in BULK_CHANGE_KINDS, its block here, its request in
 * bulkChangeOf and its wording in the preview rows.
 */
export function ChangeFields({ form }: { form: Form<ChangeInputs> }) {
  const t = useT();
  const { seasons } = useLookupMasters();
  const suppliers = useSupplierContacts().list;
  // Ties the season input to its datalist; a generated id can't clash with another on the page.
  // The seasons are suggestions only, and a new one may be typed.
  const seasonListId = useId();
  const { kind, field, direction, mode } = form.values;
  // Season and rack share this one text, so they share its limit of 40 characters and the hint
  // that an empty field clears the value.
  const text = { maxLength: 40, helperText: t('stockops.bulk.emptyClears'), ...form.field('text') };

  // Choosing a kind also empties the text in the same update; otherwise a season just typed, say
  // 'Winter', would turn up as the new rack. Percent and amount are separate inputs, so switching
  // the mode and back loses neither. The sticker question appears only when an MRP is raised, and
  // bulkChangeOf answers it by itself when one is lowered. The empty supplier option stands for
  // taking the supplier off.
  return (
    <FieldGrid columns={3}>
      <OptionSelect
        label={t('stockops.bulk.what')}
        value={kind}
        onChange={(chosen) => form.set({ kind: chosen, text: '' })}
        options={toOptions(BULK_CHANGE_KINDS, (one) => t(`stockops.bulk.kind.${one}`))}
      />
      {kind === 'price' && (
        <>
          <FullRow>
            <ButtonRow sx={{ mt: 1 }}>
              <ToggleChoice
                options={[
                  { value: 'mrp', label: t('common.mrp') },
                  { value: 'wsp', label: t('stockops.bulk.wsp') },
                ]}
                {...form.field('field')}
              />
              <ToggleChoice
                options={toOptions(['raise', 'lower'] as const, (direction) => t(`stockops.bulk.${direction}`))}
                {...form.field('direction')}
              />
              <ToggleChoice
                options={[
                  { value: 'PERCENT', label: '%' },
                  { value: 'AMOUNT', label: '₹' },
                ]}
                {...form.field('mode')}
              />
            </ButtonRow>
          </FullRow>
          {mode === 'PERCENT' ? (
            <PercentField label={t('stockops.bulk.byPercent')} {...form.field('percentBp')} />
          ) : (
            <RupeeField autoFocus label={t('stockops.bulk.byAmount')} {...form.field('amount')} />
          )}
          <OptionSelect
            label={t('stockops.bulk.ending')}
            options={toOptions(PRICE_ENDINGS, (ending) => t(`stockops.bulk.endings.${ending}`))}
            {...form.field('ending')}
          />
          {/* Nobody is asked for more than today's MRP, whatever the sticker says. */}
          {field === 'mrp' && direction === 'raise' && (
            <FullRow>
              <CheckField label={t('stockops.bulk.keepOld')} {...form.field('keepOldSticker')} />
            </FullRow>
          )}
        </>
      )}
      {kind === 'season' && (
        <>
          <ChosenText label={t('stockops.bulk.newSeason')} htmlInput={{ list: seasonListId }} {...text} />
          <datalist id={seasonListId}>
            {seasons.map((season) => (
              <option key={season}>{season}</option>
            ))}
          </datalist>
        </>
      )}
      {kind === 'rack' && <ChosenText label={t('stockops.bulk.newRack')} {...text} />}
      {kind === 'status' && (
        <OptionSelect
          label={t('stockops.bulk.newStatus')}
          options={toOptions(ARTICLE_STATUSES, (status) => t(`stock.status.${status}`))}
          {...form.field('status')}
        />
      )}
      {kind === 'supplier' && (
        <OptionSelect
          label={t('stockops.bulk.kind.supplier')}
          options={withEmpty(t('stockops.bulk.noSupplier'), namedOptions(suppliers))}
          {...form.field('supplierId')}
        />
      )}
      {kind === 'lowStock' && (
        <ChosenCount
          label={t('stockops.bulk.lowLevel')}
          helperText={t('stockops.bulk.lowHelp')}
          max={999}
          {...form.field('lowStockQty')}
        />
      )}
    </FieldGrid>
  );
}
