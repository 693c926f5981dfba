/*
 * Edits the ladder of discounts that grow with the age of stock, plus one extra share kept outside
 * the ladder. `steps` comes from the draft, and the rows, the checks and the next step offered are
 * all derived from it. Ages must rise from row to row; the discounts are checked one by one and
 * need not rise.
 */
import { isValidBp } from '@mirvo/domain/gst.ts';
import Divider from '@mui/material/Divider';
import { useT } from '#platform/messages.ts';
import { useEditSettingsKeys, type SectionProps } from '#topics/settings/editSettingsKeys.ts';
import { SettingsHint } from '#topics/settings/SettingsHint.tsx';
import { SettingsSectionFrame } from '#topics/settings/SettingsSectionFrame.tsx';
import { membersOf, rowsOf } from '#ui/bindings.ts';
import { FieldGrid } from '#ui/FieldGrid.tsx';
import { AddRowButton, DaysField, EditableRow, ShareField } from '../controls.tsx';
import { isRising, nextMarkdownStep, risesAt } from '../listRules.ts';

/**
 * Marks the add button as full; it is not part of `valid`.
 */
const MAX_STEPS = 20;

export function MarkdownSection({ shop, editable }: SectionProps) {
  const t = useT();
  const { values, set, field, save } = useEditSettingsKeys(shop, ['markdownLadder', 'markdownBrokenExtraBp']);
  const steps = values.markdownLadder;
  // Each age is compared with the one just before it. For 30, 90, 60, 120 the third row alone is
  // marked, but the whole ladder is invalid. The first step may start at 0 days.
  const ages = steps.map((step) => step.days);
  // The extra share joins the list so that one test covers it as well, even when there are no
  // steps.
  const sharesOk = [...steps.map((step) => step.percentBp), values.markdownBrokenExtraBp].every(isValidBp);

  // Rows are keyed by place because a step has no id. An empty ladder is valid and shows a hint in
  // place of rows.
  return (
    <SettingsSectionFrame
      title={t('settings.sections.markdown')}
      help={t('settings.markdown.help')}
      editable={editable}
      valid={isRising(ages) && sharesOk}
      save={save}
    >
      {rowsOf(field('markdownLadder')).map((step, index) => (
        <EditableRow key={index} onRemove={step.remove}>
          <FieldGrid minWidth={100}>
            <DaysField
              label={t('settings.markdown.after')}
              error={!risesAt(ages, index)}
              {...membersOf(step)('days')}
            />
            <ShareField label={t('settings.markdown.discount')} {...membersOf(step)('percentBp')} />
          </FieldGrid>
        </EditableRow>
      ))}
      {steps.length === 0 && <SettingsHint>{t('settings.markdown.none')}</SettingsHint>}
      {!isRising(ages) && <SettingsHint error>{t('settings.markdown.invalid')}</SettingsHint>}
      <AddRowButton
        label={t('settings.markdown.add')}
        full={steps.length >= MAX_STEPS}
        onClick={() => set({ markdownLadder: [...steps, nextMarkdownStep(steps)] })}
      />
      <Divider />
      <FieldGrid>
        <ShareField
          label={t('settings.markdown.brokenExtra')}
          help={t('settings.markdown.brokenExtraHelp')}
          {...field('markdownBrokenExtraBp')}
        />
      </FieldGrid>
    </SettingsSectionFrame>
  );
}
