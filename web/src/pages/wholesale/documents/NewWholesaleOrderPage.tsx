/*
 * Entry screen for a new sales order: lines for a party, an expected date, notes and, if the user
 * switches it on, an advance payment. What is typed is kept as a draft, while the current request
 * is previewed for totals and shortages. On save, the request, the cleaned terms and the previewed
 * total go out in one call, and the screen moves to the saved order. As the preview takes the
 * saving state, `usePosting` must run before it.
 */
import { todayIst } from '@mirvo/domain/dates.ts';
import { formatCount, formatRupees } from '@mirvo/domain/money.ts';
import { useNavigate } from 'react-router';
import { useT } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { DateField } from '#ui/DateField.tsx';
import { DefinitionList } from '#ui/DefinitionList.tsx';
import { Hint } from '#ui/Hint.tsx';
import { PageHeader } from '#ui/PageHeader.tsx';
import { SwitchField } from '#ui/SwitchField.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import { unlessBlank } from '#ui/typedText.ts';
import { usePosting } from '#ui/usePosting.ts';
import { WHOLESALE, wholesaleApi } from '../api.ts';
import { entryDraft } from '../entry/entryDraft.ts';
import { EntryLayout } from '../entry/EntryLayout.tsx';
import { perParty, type ChosenParty } from '../entry/perParty.tsx';
import { SaveButton, ShortageAlert } from '../entry/summaryParts.tsx';
import { usePartyEntry, useWholesalePreview } from '../entry/usePartyEntry.ts';
import { WholesaleErrorBox } from '../frame/WholesaleErrorBox.tsx';
import { WholesaleFrame } from '../frame/WholesaleFrame.tsx';
import { cleanWholesalePaymentRows, newWholesalePaymentRow } from '../kit/paymentRows.ts';
import { WholesalePaymentEditor } from '../kit/WholesalePaymentEditor.tsx';

/**
 * Builds a fresh payment row for each form, so that the editor has one to show as soon as the
 * advance is switched on.
 */
const emptyForm = () => ({ expectedDate: '', notes: '', takeAdvance: false, rows: [newWholesalePaymentRow()] });
/**
 * The draft takes its type from `emptyForm`, so a field added there becomes part of the draft's
 * type without a second declaration.
 */
const draft = entryDraft<ReturnType<typeof emptyForm>>('order');

function NewOrderScreen(chosen: ChosenParty) {
  const t = useT();
  const navigate = useNavigate();
  const { typed, empty, form, entry } = usePartyEntry(draft, chosen, emptyForm);
  const { customerId: partyId } = entry.request;
  const save = draft.useKeep({ ...typed, partyId, blocks: entry.blocks, form: form.values }, empty);
  const { expectedDate, notes, takeAdvance, rows } = form.values;
  // The switch decides, not the rows. Payments typed before it was turned off stay in the form but
  // are not sent.
  const advance = takeAdvance ? cleanWholesalePaymentRows(rows) : [];
  // Unused terms become undefined rather than blank. An advance whose rows are all dropped by the
  // cleaning is left out too, instead of going as an empty list.
  const terms = {
    expectedDate: expectedDate || undefined,
    notes: unlessBlank(notes),
    advance: advance.length > 0 ? advance : undefined,
  };
  const hasLines = entry.request.lines.length > 0;

  // Refreshes `WHOLESALE` alone, whereas saving a challan also refreshes the stock data.
  const saving = usePosting((_: void, formId) => saveOrder(formId), {
    inline: true,
    endsForm: true,
    refresh: WHOLESALE,
    success: ({ order }) => t('wholesale.order.saved', { number: order.number }),
    onSuccess: ({ order }) => navigate(path`/wholesale/orders/${order.id}`, { replace: true }),
  });
  const { preview, error, askAgain, total } = useWholesalePreview(entry.request, saving.busy);

  // Called only on submit, when `total` below has been set by the preview hook. The id comes from
  // the draft's `save`.
  function saveOrder(formId: string) {
    return save(formId, (id) => wholesaleApi.orderCreate({ id, ...entry.request, ...terms, expectTotal: total }));
  }

  // The sets row is left out when the preview counts none. The expected date can't be set before
  // today in India. The payment editor takes the focus only while its first row has no amount, so
  // a draft that comes back with an amount doesn't pull the cursor away.
  const summary = (
    <>
      {!hasLines && <Hint>{t('wholesale.bill.addLines')}</Hint>}
      {preview && (
        <DefinitionList
          figures
          rows={[
            [t('common.pairs'), formatCount(preview.totals.pairs)],
            preview.pack.sets > 0 && [t('wholesale.bill.sets'), preview.pack.sets],
            [t('wholesale.order.value'), formatRupees(preview.totals.taxable)],
            [t('wholesale.order.withGst'), formatRupees(preview.totals.total)],
          ]}
        />
      )}
      <ShortageAlert forOrder shortages={preview?.shortages} />
      <WholesaleErrorBox error={error} onRetry={askAgain} />
      <DateField
        look="around"
        clearable
        label={t('wholesale.order.expected')}
        min={todayIst()}
        {...form.field('expectedDate')}
      />
      <TextInput label={t('common.notes')} maxLength={300} {...form.field('notes')} />
      <SwitchField label={t('wholesale.order.takeAdvance')} {...form.field('takeAdvance')} />
      {takeAdvance && <WholesalePaymentEditor autoFocus={!rows[0]?.amount} {...form.field('rows')} />}
    </>
  );
  // The same test also drives the hint in the summary, so the user is told to add lines for as
  // long as the button is disabled.
  const saveButton = <SaveButton label={t('wholesale.order.save')} enabled={hasLines} saving={saving} />;

  return (
    <WholesaleFrame>
      <PageHeader title={t('wholesale.order.newTitle')} back="/wholesale/orders" />
      <EntryLayout entry={entry} summary={summary} saveButton={saveButton} />
    </WholesaleFrame>
  );
}

export const NewWholesaleOrderPage = perParty(draft, NewOrderScreen);
