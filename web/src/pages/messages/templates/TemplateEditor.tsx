/*
 * Edits the text of one message kind in one language, with chips that insert placeholders and a
 * preview filled with sample values. The form starts from the text in use, which is the shop's
 * override or else the default. Saving and resetting both end by reading the templates again and
 * settling the form, in that order. Without the right to edit, the field is read-only, the chips
 * do nothing and a note replaces the buttons.
 */
import type { MessageTemplate } from '@mirvo/domain/api/messages.ts';
import type { LanguageCode } from '@mirvo/domain/languages.ts';
import {
  renderMessageTemplate,
  TEMPLATE_MAX_LENGTH,
  TEMPLATE_PLACEHOLDERS,
  type TemplatePlaceholder,
} from '@mirvo/domain/messageTemplate.ts';
import Alert from '@mui/material/Alert';
import Button from '@mui/material/Button';
import Chip from '@mui/material/Chip';
import Stack from '@mui/material/Stack';
import { useQueryClient } from '@tanstack/react-query';
import { useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { useT } from '#platform/messages.ts';
import { readAgain } from '#platform/readAgain.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { ButtonRow } from '#ui/ButtonRow.tsx';
import { ConfirmDialog } from '#ui/ConfirmDialog.tsx';
import { ErrorAlert } from '#ui/ErrorAlert.tsx';
import { formatDateTime } from '#ui/format.ts';
import { Hint } from '#ui/Hint.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import { usePosting } from '#ui/usePosting.ts';
import { useStoredForm } from '#ui/useStoredForm.ts';
import { resetTemplate, saveTemplate, templatesQuery } from '../api.ts';
import { PreviewBubble } from '../PreviewBubble.tsx';
import { useSampleValues } from './useSampleValues.ts';

/**
 * Accepts a missing template or language, because it is also used on a fresh list in which the
 * kind may not be found.
 */
const textInUse = (template: MessageTemplate | undefined, language: LanguageCode) => {
  const stored = template?.languages[language];
  return stored?.override ?? stored?.default ?? '';
};

/** The text of one kind in one language. Mount one for each. */
export function TemplateEditor({ template, language }: { template: MessageTemplate; language: LanguageCode }) {
  const t = useT();
  const queryClient = useQueryClient();
  const { template: kind, params, languages } = template;
  const mayEdit = useCurrentStaffRights().can('settings', 'edit');
  const samples = useSampleValues();
  const stored = languages[language];
  const inUse = textInUse(template, language);
  // The loose comparison covers both null and undefined, so a language without a stored entry
  // counts as not overridden.
  const isOwn = stored?.override != null;
  // The form is tied to this kind and language from the start, which is why each pair needs an
  // editor of its own.
  const form = useStoredForm({ text: inUse });
  const { text } = form.values;
  const setText = form.field('text').onChange;
  const [resetting, setResetting] = useState(false);
  const field = useRef<HTMLTextAreaElement>(null);
  // Until the field has had the cursor, a placeholder goes to the end.
  const hadCursor = useRef(false);

  // The form settles only after the invalidated query has been read again, so that it meets the
  // new stored text and not the old one.
  const refresh = () => queryClient.invalidateQueries({ queryKey: templatesQuery.queryKey }).then(form.settle);
  // The text is trimmed before it is sent. The Save button compares the trimmed text too, so added
  // spaces at the ends alone cannot be saved.
  const save = usePosting(() => saveTemplate(kind, language, text.trim()).then(refresh), {
    inline: true,
    endsForm: true,
    source: form.record(async () => {
      // Reads the stored text anew and in the same shape as the form's values, with the same
      // fallback from override to default.
      const found = (await readAgain(templatesQuery)).find((one) => one.template === kind);
      return { text: textInUse(found, language) };
    }),
    success: t('common.saved'),
    refresh: [],
  });

  // Replaces the selection, or inserts at the cursor. With the cursor at 4 in 'Pay  now', link
  // gives a head of 'Pay {link}', 10 characters long, and the text becomes 'Pay {link} now' with
  // the cursor at 10.
  function insert(name: TemplatePlaceholder) {
    const input = field.current;
    const [start, end] =
      input && hadCursor.current ? [input.selectionStart, input.selectionEnd] : [text.length, text.length];
    const head = `${text.slice(0, start)}{${name}}`;
    // The field's own limit holds for typing, not for text set from code, so the length is checked
    // here: 10 + 8 - 4 = 14 in that example. A placeholder that does not fit is left out whole.
    if (head.length + text.length - end > TEMPLATE_MAX_LENGTH) return;
    // The new text has to be in the field before the cursor is placed. With an ordinary, later
    // update the position would be applied to the old text.
    flushSync(() => setText(head + text.slice(end)));
    // The focus also sets hadCursor, so a second placeholder follows the first one instead of
    // going to the end by default.
    input?.focus();
    input?.setSelectionRange(head.length, head.length);
  }

  return (
    <Stack spacing={1.5}>
      <TextInput
        aria-label={t('messages.tabs.templates')}
        multiline
        minRows={4}
        maxLength={TEMPLATE_MAX_LENGTH}
        inputRef={field}
        htmlInput={{ readOnly: !mayEdit, lang: language }}
        value={text}
        onChange={setText}
        onFocus={() => (hadCursor.current = true)}
      />
      <Hint>{t('messages.tpl.chipsHint')}</Hint>
      <ButtonRow>
        {TEMPLATE_PLACEHOLDERS.filter((name) => name === 'link' || params.includes(name)).map((name) => (
          <Chip
            key={name}
            variant="outlined"
            label={t(`messages.params.${name}`)}
            onClick={mayEdit ? () => insert(name) : undefined}
          />
        ))}
      </ButtonRow>
      <Hint>{t('messages.tpl.optionalHint')}</Hint>
      <PreviewBubble label={t('messages.tpl.preview')} text={renderMessageTemplate(text, samples)} />
      {isOwn && stored.updatedAt && (
        <Hint>
          {t('messages.tpl.editedBy', { name: stored.updatedByName, when: formatDateTime(stored.updatedAt) })}
        </Hint>
      )}
      <ErrorAlert error={save.error} />
      {mayEdit ? (
        <ButtonRow>
          <Button
            variant="contained"
            disabled={text.trim() === '' || text.trim() === inUse}
            loading={save.busy}
            onClick={() => void save.run()}
          >
            {t('common.save')}
          </Button>
          <Button disabled={save.busy || text === inUse} onClick={() => setText(inUse)}>
            {t('messages.tpl.undo')}
          </Button>
          {isOwn && (
            <Button color="error" onClick={() => setResetting(true)}>
              {t('messages.tpl.reset')}
            </Button>
          )}
        </ButtonRow>
      ) : (
        <Alert severity="info">{t('messages.tpl.viewOnly')}</Alert>
      )}
      <ConfirmDialog
        open={resetting}
        danger
        title={t('messages.tpl.resetTitle')}
        body={t('messages.tpl.resetBody')}
        confirmLabel={t('messages.tpl.reset')}
        onConfirm={() => resetTemplate(kind, language).then(refresh)}
        success={t('messages.tpl.resetDone')}
        onClose={() => setResetting(false)}
      />
    </Stack>
  );
}
