/*
 * Edits what is printed on a price label and, for staff allowed to see costs, the secret word that
 * turns a cost into letters. The label options are members of one `label` object, while the word
 * is a settings key of its own that joins the draft just for those staff. That right therefore
 * decides four things together: the keys edited, what `tidy` returns, whether the word can make
 * the section invalid, and whether its field is shown. A change to one of them has to be carried
 * through to the others.
 */
import { formatRupees } from '@mirvo/domain/money.ts';
import { encodePriceCode, isValidPriceCodeWord } from '@mirvo/domain/priceCode.ts';
import { LABEL_SIZE_CODES } from '@mirvo/domain/shopSettings.ts';
import Box from '@mui/material/Box';
import Typography from '@mui/material/Typography';
import { useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { useEditSettingsKeys, type SectionProps } from '#topics/settings/editSettingsKeys.ts';
import { SettingsHint } from '#topics/settings/SettingsHint.tsx';
import { SettingsSectionFrame } from '#topics/settings/SettingsSectionFrame.tsx';
import { membersOf, orNull } from '#ui/bindings.ts';
import { CapitalsInput } from '#ui/CapitalsInput.tsx';
import { FieldGrid } from '#ui/FieldGrid.tsx';
import { toOptions } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { SwitchRow } from '#ui/SwitchRow.tsx';
import { THEME_COLOURS } from '#ui/theme.ts';

/**
 * 485 rupees, in paise. The same amount is shown in figures and in code letters, so the two can be
 * compared.
 */
const EXAMPLE_COST = 485_00;
/**
 * Shared by the word's input and the coded example, so that both are spaced alike.
 */
const SPACED = { fontWeight: 700, letterSpacing: '0.25em' };

/**
 * Capitals come first, as the pattern would drop small letters. The cut to ten comes last, so that
 * dropped characters do not use up places: "black-horse" has eleven characters and still gives all
 * of "BLACKHORSE". Whether the word will do is left to `isValidPriceCodeWord`.
 */
const keepCodeLetters = (typed: string) =>
  typed
    .toUpperCase()
    .replace(/[^A-Z]/g, '')
    .slice(0, 10);

export function LabelsSection({ shop, editable }: SectionProps) {
  const t = useT();
  // The word reads costs off the tags, so whoever may not see them neither gets nor saves it.
  const seesWord = useCurrentStaffRights().special('seeCost');
  // With the price code switched off, the section can be saved whatever the word looks like, so
  // `tidy` turns an unusable one into null instead of keeping half a word. Without the right it
  // returns nothing, which keeps the word out of the change.
  const { values, field, save } = useEditSettingsKeys(shop, seesWord ? ['label', 'priceCodeWord'] : ['label'], {
    tidy: ({ priceCodeWord }) =>
      seesWord ? { priceCodeWord: isValidPriceCodeWord(priceCodeWord) ? priceCodeWord : null } : {},
  });
  const sticker = membersOf(field('label'));
  const { size, priceCode } = values.label;
  // Says nothing useful for staff without the right, since the word is not among their keys.
  // `valid` lets them through by `!seesWord`; otherwise they would be stopped by a field they are
  // not shown.
  const wordOk = isValidPriceCodeWord(values.priceCodeWord);

  // For sizes whose code starts with "A4" the `up` choice is hidden, but its value stays in the
  // draft as it was. The word's field takes the focus when it appears with no word yet, as after
  // switching the price code on.
  return (
    <SettingsSectionFrame
      title={t('settings.sections.labels')}
      help={t('settings.labels.help')}
      editable={editable}
      valid={!priceCode || wordOk || !seesWord}
      save={save}
    >
      <FieldGrid>
        <OptionSelect
          label={t('settings.labels.size')}
          options={toOptions(LABEL_SIZE_CODES, (code) => t(`settings.labels.sizes.${code}`))}
          {...sticker('size')}
        />
        {!size.startsWith('A4') && (
          <OptionSelect
            label={t('settings.labels.up')}
            options={[
              { value: 1, label: t('settings.labels.up1') },
              { value: 2, label: t('settings.labels.up2') },
            ]}
            {...sticker('up')}
          />
        )}
      </FieldGrid>
      <div>
        <SwitchRow label={t('settings.labels.showMrp')} {...sticker('showMrp')} />
        <SwitchRow label={t('settings.labels.showShop')} {...sticker('showShop')} />
        <SwitchRow label={t('settings.labels.showColour')} {...sticker('showColour')} />
        <SwitchRow
          label={t('settings.labels.priceCode')}
          help={t('settings.labels.priceCodeHelp')}
          {...sticker('priceCode')}
        />
      </div>
      {priceCode && seesWord && (
        <FieldGrid>
          <CapitalsInput
            autoFocus={!values.priceCodeWord}
            label={t('settings.labels.codeWord')}
            error={!wordOk}
            helperText={t(wordOk ? 'settings.labels.codeWordHelp' : 'settings.labels.codeWordInvalid')}
            htmlInput={{ style: SPACED }}
            clean={keepCodeLetters}
            {...orNull(field('priceCodeWord'))}
          />
          {wordOk && (
            <Box sx={{ px: 2, py: 1, borderRadius: 1, bgcolor: THEME_COLOURS.tableHead }}>
              <SettingsHint>{t('settings.labels.codeExample', { cost: formatRupees(EXAMPLE_COST, 0) })}</SettingsHint>
              <Typography sx={{ ...SPACED, fontSize: 24 }}>
                {encodePriceCode(EXAMPLE_COST, values.priceCodeWord)}
              </Typography>
            </Box>
          )}
        </FieldGrid>
      )}
    </SettingsSectionFrame>
  );
}
