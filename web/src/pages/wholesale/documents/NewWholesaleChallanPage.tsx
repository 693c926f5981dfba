/*
 * Entry screen for a new challan: the user picks its kind, enters lines for a party, adds
 * transport and notes, and saves. `usePartyEntry` supplies the form and the lines, the draft keeps
 * what is typed, and the preview hook turns the current request into totals and shortages. Saving
 * sends the request, the cleaned form fields and the previewed total together, then opens the
 * saved challan. The hooks depend on one another, so their order matters: the draft's `save` wraps
 * the create call, and the preview needs to know whether a save is running.
 */
import type { TransportDetails } from '@mirvo/domain/api/wholesale/bills.ts';
import { formatCount, formatRupees } from '@mirvo/domain/money.ts';
import type { ChallanKind } from '@mirvo/domain/wholesale.ts';
import Box from '@mui/material/Box';
import { useNavigate } from 'react-router';
import { useT } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { DefinitionList } from '#ui/DefinitionList.tsx';
import { Hint } from '#ui/Hint.tsx';
import { toOptions } from '#ui/options.ts';
import { PageHeader } from '#ui/PageHeader.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import { ToggleChoice } from '#ui/ToggleChoice.tsx';
import { unlessBlank } from '#ui/typedText.ts';
import { usePosting } from '#ui/usePosting.ts';
import { WHOLESALE_AND_STOCK, wholesaleApi } from '../api.ts';
import { entryDraft } from '../entry/entryDraft.ts';
import { EntryLayout } from '../entry/EntryLayout.tsx';
import { perParty, type ChosenParty } from '../entry/perParty.tsx';
import { SaveButton, ShortageAlert } from '../entry/summaryParts.tsx';
import { usePartyEntry, useWholesalePreview } from '../entry/usePartyEntry.ts';
import { WholesaleErrorBox } from '../frame/WholesaleErrorBox.tsx';
import { WholesaleFrame } from '../frame/WholesaleFrame.tsx';
import { compactFields } from '../kit/transport.ts';
import { TransportForm } from '../kit/TransportForm.tsx';

/**
 * What the user types besides the party and the lines, which come from `entry`.
 */
interface ChallanForm {
  kind: ChallanKind;
  transport: TransportDetails;
  notes: string;
}

/**
 * A function rather than a constant, so each form gets its own `transport` object. A new challan
 * starts as an approval.
 */
const emptyForm = (): ChallanForm => ({ kind: 'APPROVAL', transport: {}, notes: '' });
/**
 * The screen and the `perParty` wrapper at the end must share this one draft, or the wrapper would
 * work on a different draft from the one the screen keeps.
 */
const draft = entryDraft<ChallanForm>('challan');

function NewChallanScreen(chosen: ChosenParty) {
  const t = useT();
  const navigate = useNavigate();
  const { typed, empty, form, entry } = usePartyEntry(draft, chosen, emptyForm);
  const { customerId: partyId } = entry.request;
  // Keeps the raw form values, while `terms` below holds the cleaned ones that are sent. The
  // returned function runs the create call with the id that it supplies.
  const save = draft.useKeep({ ...typed, partyId, blocks: entry.blocks, form: form.values }, empty);
  const { kind, transport, notes } = form.values;
  const terms = { kind, transport: compactFields(transport), notes: unlessBlank(notes) };

  const saving = usePosting((_: void, formId) => saveChallan(formId), {
    inline: true,
    endsForm: true,
    refresh: WHOLESALE_AND_STOCK,
    success: ({ challan }) => t('wholesale.challan.saved', { number: challan.number }),
    // Replaces the entry form in the history, so going back from the new challan doesn't land on
    // the form again.
    onSuccess: ({ challan }) => navigate(path`/wholesale/challans/${challan.id}`, { replace: true }),
  });
  // Has to follow `usePosting`, because it takes `saving.busy`. `saveChallan` can still use
  // `total`, since it reads it when the user saves and not while the hooks are being set up.
  const { preview, error, askAgain, total } = useWholesalePreview(entry.request, saving.busy);

  // Sends the total from the preview as `expectTotal`, along with the lines it belongs to.
  function saveChallan(formId: string) {
    return save(formId, (id) => wholesaleApi.challanCreate({ id, ...entry.request, ...terms, expectTotal: total }));
  }

  const kinds = (
    <Box sx={{ mb: 2 }}>
      <ToggleChoice
        fullWidth
        aria-label={t('wholesale.challan.kind')}
        options={toOptions(['APPROVAL', 'DELIVERY'] as const, (one) => t(`wholesale.challan.${one}`))}
        {...form.field('kind')}
      />
    </Box>
  );
  // The help text follows the chosen kind. Figures appear once there is a preview, and the value
  // shown is the taxable amount, not the total with tax.
  const summary = (
    <>
      <Hint>{t(kind === 'APPROVAL' ? 'wholesale.challan.approvalHelp' : 'wholesale.challan.deliveryHelp')}</Hint>
      {preview && (
        <DefinitionList
          figures
          rows={[
            [t('common.pairs'), formatCount(preview.totals.pairs)],
            [t('wholesale.col.value'), formatRupees(preview.totals.taxable)],
          ]}
        />
      )}
      <ShortageAlert shortages={preview?.shortages} />
      <WholesaleErrorBox error={error} onRetry={askAgain} />
      <TextInput label={t('common.notes')} maxLength={300} {...form.field('notes')} />
    </>
  );
  // A challan without lines can't be saved: the button stays disabled until the request has at
  // least one.
  const hasLines = entry.request.lines.length > 0;
  const saveButton = <SaveButton label={t('wholesale.challan.save')} enabled={hasLines} saving={saving} />;

  return (
    <WholesaleFrame>
      <PageHeader title={t('wholesale.challan.newTitle')} back="/wholesale/challans" />
      <EntryLayout entry={entry} head={kinds} summary={summary} saveButton={saveButton}>
        <SectionCard dense title={t('wholesale.tr.title')}>
          <TransportForm {...form.field('transport')} />
        </SectionCard>
      </EntryLayout>
    </WholesaleFrame>
  );
}

export const NewWholesaleChallanPage = perParty(draft, NewChallanScreen);
