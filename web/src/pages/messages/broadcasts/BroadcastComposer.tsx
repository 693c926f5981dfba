/*
 * Lets staff write an offer, choose who gets it, preview it and then send it. The form holds the
 * draft, and a preview is stored together with the draft it was made from. Sending is possible
 * only while that draft is still the form's current one, so nobody confirms numbers that belong to
 * other texts or filters. Both the preview and the sending use a body built from the draft and the
 * title. After a successful send the parent receives the new broadcast's id.
 */
import type { BroadcastPreview, FestivalText } from '@mirvo/domain/api/broadcasts.ts';
import { LANGUAGES } from '@mirvo/domain/languages.ts';
import { BOUGHT_WITHIN_DAYS, BROADCAST_KINDS, type BroadcastKind } from '@mirvo/domain/messaging.ts';
import Button from '@mui/material/Button';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import { useEffect, useState } from 'react';
import { useLookupMasters } from '#platform/masters.ts';
import { currentLanguage, useT } from '#platform/messages.ts';
import { ButtonRow } from '#ui/ButtonRow.tsx';
import { ConfirmDialog } from '#ui/ConfirmDialog.tsx';
import { ErrorAlert } from '#ui/ErrorAlert.tsx';
import { FieldGrid } from '#ui/FieldGrid.tsx';
import { FilterChips } from '#ui/FilterChips.tsx';
import { Hint } from '#ui/Hint.tsx';
import { LANGUAGE_OPTIONS } from '#ui/languageOptions.ts';
import { namedOptions, toOptions, withEmpty } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { TabBar } from '#ui/TabBar.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import { useForm, type Form } from '#ui/useForm.ts';
import { usePosting } from '#ui/usePosting.ts';
import { previewBroadcast, sendBroadcast } from '../api.ts';
import { pickListedLanguage } from '../labels.ts';
import { AudiencePreview } from './AudiencePreview.tsx';
import { broadcastBody, festivalMessage, hasSomethingToSend, type BroadcastDraft } from './broadcast.ts';

/**
 * The const assertion keeps these as the literal '' and not string, which the day and language
 * fields of the draft would refuse.
 */
const BLANK = { subject: '', city: '', boughtWithinDays: '', language: '', brandId: '', categoryId: '' } as const;

/** A preview, with the very draft it was asked for. */
interface Checked {
  /**
   * Compared by identity, so this has to be the form's own object. An equal copy would never count
   * as current.
   */
  draft: BroadcastDraft;
  preview: BroadcastPreview;
}

export function BroadcastComposer({
  festivals,
  onBegun,
  onSent,
}: {
  /**
   * Read for the starting message and again whenever a kind is chosen. A list that arrives later
   * does not change the message already in the form.
   */
  festivals: readonly FestivalText[];
  onBegun: (isBegun: boolean) => void;
  onSent: (id: string) => void;
}) {
  const t = useT();
  const kindLabel = (kind: BroadcastKind) => t(`messages.bc.occasions.${kind}`);
  const form = useForm<BroadcastDraft>({
    ...BLANK,
    kind: 'NEW_ARRIVAL',
    message: festivalMessage(festivals, 'NEW_ARRIVAL'),
  });
  const draft = form.values;
  // Reported from an effect, because the parent may set state in response, which it must not do
  // while this component renders. A callback with a new identity makes the effect report again.
  useEffect(() => onBegun(form.isBegun), [onBegun, form.isBegun]);
  // Kept outside the draft, so correcting the title does not throw away the preview.
  const [title, setTitle] = useState(kindLabel('NEW_ARRIVAL'));
  // Chooses only which text is being edited and previewed. The language in the draft is something
  // else: it filters the audience.
  const [language, setLanguage] = useState(() => pickListedLanguage(currentLanguage(), LANGUAGES));
  const [checked, setChecked] = useState<Checked | null>(null);
  const [confirming, setConfirming] = useState(false);

  // Built anew on each render, so a title edited after the preview is the one that is sent. A
  // title of spaces alone falls back to the label of the kind.
  const body = broadcastBody(draft, title.trim() || kindLabel(draft.kind));
  // Any change makes a new draft, which drops its preview, even one that is still on its way.
  const current = checked?.draft === draft ? checked : null;
  // The draft and the body come from the same render, so the answer is paired with what was really
  // asked, even if the form changes while the request runs.
  const check = usePosting(async (): Promise<Checked> => ({ draft, preview: await previewBroadcast(body) }), {
    inline: true,
    onSuccess: setChecked,
  });
  const isArrival = draft.kind === 'NEW_ARRIVAL';

  function chooseKind(kind: BroadcastKind) {
    // Without this, clicking the chip that is already chosen would replace a typed message with
    // the ready text.
    if (kind === draft.kind) return;
    // Kind and message change in one step, so the old kind's text never stands under the new one.
    // Texts typed so far are replaced in every language, while the subject and the filters stay as
    // they are.
    form.set({ kind, message: festivalMessage(festivals, kind) });
    // For OTHER the field starts empty for the writer to fill. If it stays empty, the body still
    // gets the label.
    setTitle(kind === 'OTHER' ? '' : kindLabel(kind));
  }

  // Send stays disabled without a current preview, with a count of 0 or with too many customers.
  // The confirmation also needs a current preview, so it cannot stay open over a changed draft.
  // The id that the dialog hands to onConfirm goes out with the body.
  return (
    <SectionCard title={t('messages.bc.compose')}>
      <Stack spacing={2}>
        <Hint>{t('messages.bc.intro')}</Hint>
        <FilterChips dense value={draft.kind} onChange={chooseKind} options={toOptions(BROADCAST_KINDS, kindLabel)} />
        <FieldGrid minWidth={260}>
          <TextInput
            label={t('messages.bc.titleLabel')}
            helperText={t('messages.bc.titleHelp')}
            maxLength={120}
            value={title}
            onChange={setTitle}
          />
          {isArrival && (
            <TextInput
              label={t('messages.bc.subject')}
              helperText={t('messages.bc.subjectHelp')}
              maxLength={80}
              {...form.field('subject')}
            />
          )}
        </FieldGrid>
        <div>
          <TabBar value={language} onChange={setLanguage} options={LANGUAGE_OPTIONS} />
          <TextInput
            aria-label={t('messages.params.message')}
            placeholder={t(isArrival ? 'messages.bc.messageOptional' : 'messages.bc.messagePlaceholder')}
            helperText={t('messages.bc.messageHelp')}
            multiline
            minRows={3}
            maxLength={700}
            value={draft.message[language]}
            onChange={(text) => form.set({ message: { ...draft.message, [language]: text } })}
          />
        </div>
        <AudienceFields form={form} />
        <ErrorAlert error={check.error} />
        <ButtonRow>
          <Button
            variant="outlined"
            disabled={check.busy || !hasSomethingToSend(draft)}
            onClick={() => void check.run()}
          >
            {t(check.busy ? 'common.loading' : 'messages.bc.previewButton')}
          </Button>
          <Button
            variant="contained"
            disabled={!current?.preview.count || current.preview.tooMany}
            onClick={() => setConfirming(true)}
          >
            {t('messages.bc.send')}
          </Button>
        </ButtonRow>
        {current && <AudiencePreview preview={current.preview} language={language} />}
      </Stack>
      {current && confirming && (
        <ConfirmDialog
          title={t('messages.bc.confirmTitle')}
          body={t(current.preview.mode === 'API' ? 'messages.bc.confirmApi' : 'messages.bc.confirmShare', {
            count: current.preview.count,
          })}
          confirmLabel={t('messages.bc.send')}
          onConfirm={(_, id) => sendBroadcast({ ...body, id })}
          refresh={[['messaging']]}
          onSuccess={({ broadcast }) => {
            // Removes the preview and so disables Send. Sending the same offer once more takes a
            // new preview first.
            setChecked(null);
            // The form is reset to the draft just sent, not to BLANK.
            form.reset(draft);
            onSent(broadcast.id);
          }}
          onClose={() => setConfirming(false)}
        />
      )}
    </SectionCard>
  );
}

/**
 * Edits the filters of the draft in the parent's form. Each change there makes a new draft and so
 * outdates the preview.
 */
function AudienceFields({ form }: { form: Form<BroadcastDraft> }) {
  const t = useT();
  const { brands, categories, brandName, categoryName } = useLookupMasters();
  const { kind, subject, brandId, categoryId } = form.values;
  // Fills an empty subject with the chosen brand or category name, for new arrivals only. Choosing
  // brand 'Acme' with no subject sets both brandId and the subject 'Acme'; choosing a category
  // afterwards leaves 'Acme' in place. In the other cases this gives false, and spreading false
  // adds nothing.
  const asSubject = (name: string) => kind === 'NEW_ARRIVAL' && subject.trim() === '' && { subject: name };
  return (
    <>
      <Typography component="h3" sx={{ fontWeight: 600 }}>
        {t('messages.bc.audience')}
      </Typography>
      <FieldGrid columns={5} minWidth={170}>
        <TextInput label={t('messages.bc.city')} maxLength={80} {...form.field('city')} />
        <OptionSelect<number | ''>
          label={t('messages.bc.bought')}
          options={withEmpty(
            t('messages.bc.anyTime'),
            toOptions(BOUGHT_WITHIN_DAYS, (days) => t(`messages.bc.within.${days}`)),
          )}
          {...form.field('boughtWithinDays')}
        />
        <OptionSelect
          label={t('common.language')}
          options={withEmpty(t('common.all'), LANGUAGE_OPTIONS)}
          {...form.field('language')}
        />
        {brands.length > 0 && (
          <OptionSelect
            label={t('messages.bc.brand')}
            options={withEmpty(t('common.all'), namedOptions(brands))}
            value={brandId}
            onChange={(id) => form.set({ brandId: id, ...asSubject(brandName(id)) })}
          />
        )}
        {categories.length > 0 && (
          <OptionSelect
            label={t('messages.bc.category')}
            options={withEmpty(
              t('common.all'),
              toOptions(
                categories.map(({ id }) => id),
                categoryName,
              ),
            )}
            value={categoryId}
            onChange={(id) => form.set({ categoryId: id, ...asSubject(categoryName(id)) })}
          />
        )}
      </FieldGrid>
    </>
  );
}
