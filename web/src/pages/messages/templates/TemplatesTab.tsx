/*
 * Lets staff pick a message kind and a language and edit the matching template. The picker is a
 * list on wide screens and a select on narrow ones. An editor is created for every pair of kind
 * and language, and only the chosen pair is shown, so changing the choice switches between editors
 * and does not load another text into the same one.
 */
import type { MessageTemplate } from '@mirvo/domain/api/messages.ts';
import { LANGUAGE_CODES, LANGUAGES } from '@mirvo/domain/languages.ts';
import { MESSAGE_TEMPLATE_KINDS, type MessageTemplateKind } from '@mirvo/domain/messageTemplate.ts';
import Box from '@mui/material/Box';
import Card from '@mui/material/Card';
import ListItemButton from '@mui/material/ListItemButton';
import ListItemText from '@mui/material/ListItemText';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { currentLanguage, useT } from '#platform/messages.ts';
import { EmptyState } from '#ui/EmptyState.tsx';
import { joinParts } from '#ui/format.ts';
import { Hint } from '#ui/Hint.tsx';
import { KeptTab } from '#ui/KeptTab.tsx';
import { LANGUAGE_OPTIONS } from '#ui/languageOptions.ts';
import { Loaded } from '#ui/Loaded.tsx';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { useIsWideScreen } from '#ui/screen.ts';
import { SectionCard } from '#ui/SectionCard.tsx';
import { TabBar } from '#ui/TabBar.tsx';
import { ToneChip } from '#ui/ToneChip.tsx';
import { templatesQuery } from '../api.ts';
import { pickListedLanguage, templateKindLabel } from '../labels.ts';
import { TemplateEditor } from './TemplateEditor.tsx';

export function TemplatesTab() {
  const t = useT();
  const list = useQuery(templatesQuery);
  const wide = useIsWideScreen();
  const [kind, setKind] = useState<MessageTemplateKind>('BILL');
  // The application's language is only the starting point. Later changes of the tab are
  // independent of it.
  const [language, setLanguage] = useState(() => pickListedLanguage(currentLanguage(), LANGUAGES));

  // Follows the order of MESSAGE_TEMPLATE_KINDS, not that of the answer. A kind the server did not
  // send yields an empty array, which flatMap drops.
  const templates = MESSAGE_TEMPLATE_KINDS.flatMap(
    (each) => list.data?.find(({ template }) => template === each) ?? [],
  );
  // Falls back to the first template if the selected kind is not in the list. The pickers get
  // chosen.template, not the state, so they always mark the one on display.
  const chosen = templates.find(({ template }) => template === kind) ?? templates[0];
  // Covers loading and failure as well as an answer without a known kind. After this line there is
  // at least one template.
  if (!chosen) return <Loaded query={list}>{() => <EmptyState title={t('messages.tpl.none')} />}</Loaded>;

  const stored = chosen.languages[language];
  // Concerns the shown language only, so the chip can say default while the picker marks the same
  // kind as edited.
  const isOwn = stored?.override != null;
  // Both pickers take the same props. They are defined outside the component, so a render does not
  // create a new type and remount them.
  const Choice = wide ? KindList : KindSelect;
  return (
    <Box
      sx={{
        display: 'grid',
        gridTemplateColumns: wide ? 'minmax(0, 1fr) minmax(0, 2fr)' : 'minmax(0, 1fr)',
        gap: 2,
        alignItems: 'start',
      }}
    >
      <Choice templates={templates} value={chosen.template} onChange={setKind} />
      <SectionCard
        title={templateKindLabel(chosen.template)}
        actions={
          <ToneChip
            label={t(isOwn ? 'messages.tpl.edited' : 'messages.tpl.default')}
            tone={isOwn ? 'accent' : 'default'}
          />
        }
      >
        <Hint>{t(`messages.tplDesc.${chosen.template}`)}</Hint>
        <TabBar value={language} onChange={setLanguage} options={LANGUAGE_OPTIONS} />
        {templates.flatMap((each) =>
          LANGUAGE_CODES.map((code) => (
            <KeptTab key={`${each.template}/${code}`} shown={each === chosen && code === language}>
              <TemplateEditor template={each} language={code} />
            </KeptTab>
          )),
        )}
      </SectionCard>
    </Box>
  );
}

interface ChoiceProps {
  templates: MessageTemplate[];
  value: MessageTemplateKind;
  onChange: (kind: MessageTemplateKind) => void;
}

/**
 * One override in any language is enough: a kind changed in one language and left alone in the
 * others counts as changed.
 */
const isChanged = ({ languages }: MessageTemplate) => Object.values(languages).some((text) => text?.override != null);

/**
 * The selected entry is also marked with aria-pressed, so the choice does not rest on its look
 * alone.
 */
function KindList({ templates, value, onChange }: ChoiceProps) {
  const t = useT();
  return (
    <Card role="group" aria-label={t('messages.tpl.choose')}>
      {templates.map((each) => (
        <ListItemButton
          key={each.template}
          dense
          selected={each.template === value}
          aria-pressed={each.template === value}
          onClick={() => onChange(each.template)}
        >
          <ListItemText primary={templateKindLabel(each.template)} />
          {isChanged(each) && <ToneChip label={t('messages.tpl.edited')} tone="accent" />}
        </ListItemButton>
      ))}
    </Card>
  );
}

function KindSelect({ templates, ...choice }: ChoiceProps) {
  const t = useT();
  // An option has only a label to show, so the edited mark becomes part of its text instead of a
  // chip.
  const options = templates.map((each) => ({
    value: each.template,
    label: joinParts(templateKindLabel(each.template), isChanged(each) && t('messages.tpl.edited')),
  }));
  return <OptionSelect label={t('messages.tpl.choose')} options={options} {...choice} />;
}
