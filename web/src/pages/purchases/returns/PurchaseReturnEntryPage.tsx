/*
 * Takes in a new return to a supplier, either against one bill or without a bill, shows its effect
 * on the money and saves it. The form values and the supplier choice are turned on each render
 * into lines, a pair count and finally one request, which is null until it can be sent. That same
 * request feeds both the preview and the save. An address parameter can fix the bill, which then
 * also fixes the supplier, or just suggest a supplier. After a save the page gives way to the new
 * note's detail page.
 */
import type { DebitNotePreview, DebitNotePreviewRequest } from '@mirvo/domain/api/debitNotes.ts';
import { todayIst } from '@mirvo/domain/dates.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import { RETURN_BUCKETS, sumSizeQty } from '@mirvo/domain/purchasing.ts';
import Alert from '@mui/material/Alert';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import { useQuery } from '@tanstack/react-query';
import { useRef, useState } from 'react';
import { useNavigate, useSearchParams } from 'react-router';
import { isApiErrorCode } from '#platform/apiError.ts';
import { useT } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { useCurrentShop } from '#platform/shop.ts';
import type { GridValue } from '#topics/footwear/gridValue.ts';
import { pairsText } from '#topics/footwear/labels.ts';
import { LocationSelect } from '#topics/footwear/LocationSelect.tsx';
import { type ChosenSupplier, SupplierPicker } from '#topics/suppliers/SupplierPicker.tsx';
import { ActionBar } from '#ui/ActionBar.tsx';
import { ChoiceChips } from '#ui/ChoiceChips.tsx';
import { DateField } from '#ui/DateField.tsx';
import { DefinitionList } from '#ui/DefinitionList.tsx';
import { ErrorAlert } from '#ui/ErrorAlert.tsx';
import { FieldGrid } from '#ui/FieldGrid.tsx';
import { joinParts } from '#ui/format.ts';
import { useKeepTyped } from '#ui/keptPage.ts';
import { LinkAlert } from '#ui/LinkAlert.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { toOptions } from '#ui/options.ts';
import { Outdated } from '#ui/Outdated.tsx';
import { PageHeader } from '#ui/PageHeader.tsx';
import { useIsNarrowScreen } from '#ui/screen.ts';
import { SectionCard } from '#ui/SectionCard.tsx';
import { useShownFigures } from '#ui/shownFigures.ts';
import { TextInput } from '#ui/TextInput.tsx';
import { blankToNull } from '#ui/typedText.ts';
import { useForm } from '#ui/useForm.ts';
import { usePosting } from '#ui/usePosting.ts';
import { purchaseQuery } from '../bills/api.ts';
import { rowUnlessZero, totalRow } from '../documents/amountRows.tsx';
import { useLocationChoice } from '../entry/fields.tsx';
import { usePreview } from '../entry/usePreview.ts';
import { useSupplierChoice } from '../entry/useSupplierChoice.ts';
import { buildOrderLines, type PurchaseEntryBlock } from '../grid/entryBlocks.ts';
import { PurchaseLinesGrid } from '../grid/PurchaseLinesGrid.tsx';
import { refreshPurchasing, useCanSeeCost } from '../purchasing.ts';
import { BillPairsPicker, BillSelect, FixedBill, pickedLines } from './againstBill.tsx';
import { debitNotesQuery, previewDebitNote, saveDebitNote } from './api.ts';

/**
 * Both ways of entering pairs are held side by side, and the bill id decides which one is read.
 * Switching between them therefore needs no conversion.
 */
interface Values {
  /** Empty is a return without a bill. */
  purchaseId: string;
  date: string;
  /**
   * One bucket applies to the whole return, not to single lines.
   */
  bucket: (typeof RETURN_BUCKETS)[number];
  reason: string;
  /** The pairs going back against the bill. */
  picked: GridValue;
  /** The pairs going back without one. */
  blocks: PurchaseEntryBlock[];
}

export function PurchaseReturnEntryPage() {
  const t = useT();
  const [params] = useSearchParams();
  // Both parameters are read once as initial state, so a later change of the address does not swap
  // the bill or supplier under a form in progress. A missing bill becomes an empty string, the
  // form's own sign for a return without one.
  const [fixedBill] = useState(params.get('purchase') ?? '');
  const [supplierId] = useState(params.get('supplier'));
  const navigate = useNavigate();
  const narrow = useIsNarrowScreen();
  const form = useForm<Values>({
    purchaseId: fixedBill,
    date: todayIst(),
    bucket: 'GOOD',
    reason: '',
    picked: {},
    blocks: [],
  });
  const { purchaseId, date, bucket, reason, picked, blocks } = form.values;
  const bill = useQuery(purchaseQuery(purchaseId));
  const choice = useSupplierChoice(supplierId);
  // With a fixed bill the supplier is taken from the loaded bill and stays null until it arrives,
  // so no request can exist before then. Otherwise the picker's choice counts.
  const supplier = fixedBill ? (bill.data?.supplier ?? null) : choice.value;
  const location = useLocationChoice();
  // Shared by the supplier picker, which gets it as the field to go on to, and the lines grid,
  // which receives it for its article field.
  const articleField = useRef<HTMLInputElement>(null);

  // While the bill is still loading its groups count as empty, so there are no lines and no pairs,
  // even if something was picked.
  const lines = purchaseId ? pickedLines(bill.data?.groups ?? [], picked) : buildOrderLines(blocks);
  const pairs = sumOf(lines, (line) => sumSizeQty(line.sizes));
  // A return against a bill names only the bill. A free return must name the supplier and the
  // location itself, and an empty location is sent as null.
  const origin = purchaseId ? { purchaseId } : { supplierId: supplier?.id, locationId: location.value || null };
  // Stays null until there is a supplier and at least one pair. The save button is disabled by
  // that null, so typing a date or a reason alone never makes the form ready to send.
  const request = supplier && pairs > 0 ? { ...origin, date, bucket, reason: blankToNull(reason), lines } : null;

  const notesQuery = debitNotesQuery(supplier?.id ?? '');
  // The empty id above only fills the key while no supplier is known; this flag keeps the list
  // from being fetched for it.
  const notes = useQuery({ ...notesQuery, enabled: supplier !== null });
  // The first listed note is the one offered as a link when saving fails with CHANGED_MEANWHILE,
  // so the user can compare it with the carton at hand.
  const [latest] = notes.data?.rows ?? [];
  // Two people may enter the same carton.
  const source = useShownFigures(notesQuery, ({ rows }) => rows.map((note) => note.id), request !== null);

  // Works on the very object that would be saved, so the figures describe that return. When they
  // lag behind the form, the card below is dimmed rather than removed.
  const preview = usePreview('return-preview', request, previewDebitNote, { quietMs: 400 });
  // The hook supplies the id, which is joined to the previewed request here. The source ties the
  // save to the list of this supplier's notes that the user had in view.
  const posting = usePosting((note: DebitNotePreviewRequest, id) => saveDebitNote({ id, ...note }), {
    inline: true,
    endsForm: true,
    source,
    refresh: refreshPurchasing,
    // Replaces the entry page in the history, so going back from the saved note does not open the
    // form again.
    onSuccess: (saved) => navigate(path`/purchases/returns/${saved.return.id}`, { replace: true }),
  });
  useKeepTyped(form.isBegun, posting.savedAway);

  // The picks are emptied with every change of bill because their keys hold only article and
  // colour. Kept picks could match rows of the next bill that has the same article.
  const chooseBill = (id: string) => form.set({ purchaseId: id, picked: {} });
  function chooseSupplier(chosen: ChosenSupplier | null) {
    // The choice is stored first, whatever follows. While a bill is still loading its supplier is
    // undefined and equals no id, so picking a supplier then drops that bill too.
    choice.onChange(chosen);
    // The bill waits while the field is empty, and for a supplier who is picked again.
    if (chosen && chosen.id !== bill.data?.supplier.id) chooseBill('');
  }

  return (
    <>
      <PageHeader title={t('purchases.returns.new')} subtitle={t('purchases.returns.sub')} back="/purchases" />
      <SectionCard>
        <FieldGrid columns={3} minWidth={240}>
          <SupplierPicker
            value={supplier}
            onChange={chooseSupplier}
            goOnTo={articleField}
            whenLeft
            allowAdd={false}
            disabled={Boolean(fixedBill)}
            autoFocus={!narrow && !fixedBill && !supplierId}
          />
          {fixedBill ? (
            <FixedBill purchase={bill.data?.purchase} />
          ) : (
            <BillSelect supplierId={supplier?.id} value={purchaseId} onChange={chooseBill} />
          )}
          <DateField look="back" orToday label={t('common.date')} {...form.field('date')} />
          {!purchaseId && <LocationSelect {...location} />}
          <ChoiceChips
            aria-label={t('purchases.returns.from')}
            options={toOptions(RETURN_BUCKETS, (one) => t(`purchases.returns.bucket.${one}`))}
            value={bucket}
            onChange={(from) => {
              // Only the bucket changes; the pairs already entered stay as they are.
              form.set({ bucket: from });
              // A different bucket makes a different request, so the state of the earlier attempt
              // to save is cleared with it.
              posting.reset();
            }}
          />
          <TextInput
            floatLabel
            label={t('common.reason')}
            placeholder={t('purchases.returns.reasonHint')}
            maxLength={200}
            {...form.field('reason')}
          />
        </FieldGrid>
      </SectionCard>
      {purchaseId ? (
        <Loaded query={bill}>
          {({ groups }) => <BillPairsPicker autoFocus={!narrow} groups={groups} {...form.field('picked')} />}
        </Loaded>
      ) : (
        <>
          <Alert severity="info" sx={{ mb: 2 }}>
            {t(supplier ? 'purchases.returns.freeHelp' : 'purchases.form.pickSupplier')}
          </Alert>
          {supplier && (
            <PurchaseLinesGrid
              autoFocus={!narrow && Boolean(supplierId)}
              blocks={blocks}
              onChange={form.field('blocks').onChange}
              supplier={supplier}
              articleField={articleField}
            />
          )}
        </>
      )}
      <ErrorAlert error={posting.error ?? preview.error} />
      {isApiErrorCode(posting.error, 'CHANGED_MEANWHILE') && latest && (
        <LinkAlert severity="info" to={path`/purchases/returns/${latest.id}`}>
          {joinParts(latest.number, pairsText(latest.pairs), latest.staffName)}
        </LinkAlert>
      )}
      {preview.trusted && (
        <EffectCard effect={preview.trusted} hasGstin={Boolean(supplier?.gstin)} dimmed={preview.outdated} />
      )}
      <ActionBar summary={pairs > 0 && <b>{pairsText(pairs)}</b>}>
        <Button
          size="large"
          variant="contained"
          disabled={!request}
          loading={posting.busy}
          onClick={() => request && posting.run(request)}
        >
          {t('purchases.returns.save')}
        </Button>
      </ActionBar>
    </>
  );
}

/**
 * The card gets finished figures and calculates none itself.
 */
interface EffectProps {
  effect: DebitNotePreview;
  /**
   * Decides, together with the shop's GST mode, how the tax row is labelled; the amount shown is
   * the same either way.
   */
  hasGstin: boolean;
  /**
   * True when the figures no longer match what the form holds.
   */
  dimmed: boolean;
}

/**
 * Shows what the return is worth and, where a ledger comes with the preview, the supplier's
 * balance before and after it.
 */
function EffectCard({ effect, hasGstin, dimmed }: EffectProps) {
  const t = useT();
  const seeCost = useCanSeeCost();
  // Otherwise no GST was claimed that could be reversed.
  const reverses = useCurrentShop().data?.settings.gstMode === 'REGULAR' && hasGstin;
  // Stands below the hooks on purpose, since they must run in the same order on every render. A
  // total of zero still shows the card; only a missing one hides it.
  if (!seeCost || effect.total == null) return null;
  // Without a ledger both balance rows turn falsy, and the list ends with the total.
  const { ledger } = effect;
  return (
    <SectionCard title={t('purchases.returns.effect')}>
      <Box sx={{ maxWidth: 420 }}>
        <Outdated when={dimmed}>
          <DefinitionList
            figures
            rows={[
              [t('purchases.returns.value'), formatRupees(effect.taxable)],
              [t(reverses ? 'purchases.returns.gst' : 'purchases.gst'), formatRupees(effect.gst)],
              rowUnlessZero(t('purchases.form.roundOff'), effect.roundOff),
              totalRow(t('purchases.returns.total'), effect.total),
              ledger && [t('purchases.returns.balanceBefore'), formatRupees(ledger.balanceBefore)],
              ledger && totalRow(t('purchases.returns.balanceAfter'), ledger.balanceAfter),
            ]}
          />
        </Outdated>
      </Box>
    </SectionCard>
  );
}
