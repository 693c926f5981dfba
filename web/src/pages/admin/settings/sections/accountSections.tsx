/*
 * Holds two settings sections for bookkeeping: the shop's own list of expense heads, and the
 * ledger names used for Tally. Both edit a draft, trim its texts in `tidy` and block saving while
 * a name is blank. They differ in shape: heads are a free list that grows and shrinks and must not
 * repeat, while ledgers have a fixed set of keys, each needing a name.
 */
import type { ShopSettings } from '@mirvo/domain/api/shop.ts';
import { defaultShopSettings } from '@mirvo/domain/newShopSettings.ts';
import { TALLY_LEDGER_KEYS } from '@mirvo/domain/shopSettings.ts';
import { useT } from '#platform/messages.ts';
import { useEditSettingsKeys, type SectionProps } from '#topics/settings/editSettingsKeys.ts';
import { isSpeltAlike } from '#topics/settings/names.ts';
import { SettingsHint } from '#topics/settings/SettingsHint.tsx';
import { SettingsSectionFrame } from '#topics/settings/SettingsSectionFrame.tsx';
import { membersOf, rowsOf } from '#ui/bindings.ts';
import { FieldGrid } from '#ui/FieldGrid.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import { AddRowButton, EditableRow } from '../controls.tsx';

/**
 * Marks the add button as full; it is not part of `valid`.
 */
const MAX_HEADS = 60;

export function ExpenseHeadsSection({ shop, editable }: SectionProps) {
  const t = useT();
  const { values, set, field, save } = useEditSettingsKeys(shop, ['expenseHeads'], {
    tidy: (typed) => ({ expenseHeads: typed.expenseHeads.map((head) => head.trim()) }),
  });
  const heads = values.expenseHeads;
  // Of two heads spelt alike, the later is at fault: in Rent, Tea, Rent the search for the third
  // stops at place 0, below 2, while the first finds itself. This relies on a head matching
  // itself, since a search without a result gives -1, which is also below the index.
  const isAtFault = (head: string, index: number) =>
    head.trim() === '' || heads.findIndex((other) => isSpeltAlike(other, head)) < index;
  // An empty list is invalid too, and shows the same hint as a blank or repeated name.
  const valid = heads.length > 0 && !heads.some(isAtFault);

  // Heads are plain texts without an id, so rows are keyed by place. A new head starts empty,
  // which marks it at once and holds back saving until it is named.
  return (
    <SettingsSectionFrame
      title={t('settings.sections.expenses')}
      help={t('settings.expenses.help')}
      editable={editable}
      valid={valid}
      save={save}
    >
      <FieldGrid minWidth={240}>
        {rowsOf(field('expenseHeads')).map(({ remove, ...head }, index) => (
          <EditableRow key={index} onRemove={remove}>
            <TextInput
              aria-label={t('settings.expenses.name')}
              maxLength={40}
              error={isAtFault(head.value, index)}
              {...head}
            />
          </EditableRow>
        ))}
      </FieldGrid>
      {!valid && <SettingsHint error>{t('settings.namesUnique')}</SettingsHint>}
      <AddRowButton
        label={t('settings.expenses.add')}
        full={heads.length >= MAX_HEADS}
        onClick={() => set({ expenseHeads: [...heads, ''] })}
      />
    </SettingsSectionFrame>
  );
}

/**
 * Trims every ledger name. It starts from a copy of the defaults so that the result has the full
 * type from the outset, and the loop then replaces the value of each key in `TALLY_LEDGER_KEYS`.
 */
function tidyLedgers({ tallyLedgers }: Pick<ShopSettings, 'tallyLedgers'>) {
  const trimmed = { ...defaultShopSettings().tallyLedgers };
  for (const key of TALLY_LEDGER_KEYS) trimmed[key] = tallyLedgers[key].trim();
  return { tallyLedgers: trimmed };
}

export function TallySection({ shop, editable }: SectionProps) {
  const t = useT();
  const { values, field, save } = useEditSettingsKeys(shop, ['tallyLedgers'], { tidy: tidyLedgers });
  const ledger = membersOf(field('tallyLedgers'));
  // Serves both the section's validity and the mark on each field. A ledger missing from the
  // stored settings counts as blank, just like one made of spaces, so it has to be filled in
  // before saving.
  const blank = TALLY_LEDGER_KEYS.filter((key) => !values.tallyLedgers[key]?.trim());

  return (
    <SettingsSectionFrame
      title={t('settings.sections.tally')}
      help={t('settings.tally.help')}
      editable={editable}
      valid={blank.length === 0}
      save={save}
    >
      <FieldGrid>
        {TALLY_LEDGER_KEYS.map((key) => (
          <TextInput
            key={key}
            label={t(`settings.tally.keys.${key}`)}
            maxLength={100}
            error={blank.includes(key)}
            helperText={blank.includes(key) && t('common.required')}
            {...ledger(key)}
          />
        ))}
      </FieldGrid>
    </SettingsSectionFrame>
  );
}
