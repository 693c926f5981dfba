/*
 * Shows one switch per business line and saves them together under the single `lines` key.
 * useEditSettingsKeys holds the working copy, membersOf splits its `lines` binding into one per
 * line, and the frame supplies the form with its Save button.
 */
import { BUSINESS_LINES } from '@mirvo/domain/shopSettings.ts';
import { useT } from '#platform/messages.ts';
import { membersOf } from '#ui/bindings.ts';
import { SwitchRow } from '#ui/SwitchRow.tsx';
import { useEditSettingsKeys, type SectionProps } from './editSettingsKeys.ts';
import { SettingsHint } from './SettingsHint.tsx';
import { SettingsSectionFrame } from './SettingsSectionFrame.tsx';

interface Props extends SectionProps {
  onSaved?: () => void;
  saveLabel?: string;
}

export function BusinessLinesSection({ shop, editable, onSaved, saveLabel }: Props) {
  const t = useT();
  const { values, field, save } = useEditSettingsKeys(shop, ['lines'], { onSaved });
  const lineField = membersOf(field('lines'));
  // Counted in the working copy, so the lock follows every click before anything is saved. With
  // one line on, its own switch is disabled while the others can still be turned on; a second one
  // unlocks both.
  const onlyOne = BUSINESS_LINES.filter((line) => values.lines[line]).length === 1;

  return (
    <SettingsSectionFrame
      title={t('settings.sections.lines')}
      help={t('settings.lines.help')}
      editable={editable}
      save={save}
      saveLabel={saveLabel}
    >
      {BUSINESS_LINES.map((line) => (
        <SwitchRow
          key={line}
          label={t(`settings.lines.${line}`)}
          help={t(`settings.lines.${line}Help`)}
          disabled={!editable || (onlyOne && values.lines[line])}
          {...lineField(line)}
        />
      ))}
      {onlyOne && <SettingsHint>{t('settings.lines.keepOne')}</SettingsHint>}
    </SettingsSectionFrame>
  );
}
