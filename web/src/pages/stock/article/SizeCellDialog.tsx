/*
 * Opens one size of an article, first as a menu and then as the form of the chosen action. Retire
 * and restore skip the form and post straight from the menu. What is typed, the pairs shown and
 * the marking choices are merged just before posting, and send turns them into the request that
 * fits the action. The figures come from the location chosen in the form, which may differ from
 * the one on the page.
 */
import type { Article, ArticleStock } from '@mirvo/domain/api/articles.ts';
import Button from '@mui/material/Button';
import Typography from '@mui/material/Typography';
import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { useRef, useState } from 'react';
import { useTypeAhead } from '#hands/typeAhead.ts';
import { useLookupMasters } from '#platform/masters.ts';
import { t, useT } from '#platform/messages.ts';
import { articleRunQuery } from '#topics/footwear/api.ts';
import { PairChip } from '#topics/footwear/PairChip.tsx';
import { stockKeys } from '#topics/footwear/refreshStock.ts';
import { AppDialog } from '#ui/AppDialog.tsx';
import { ErrorAlert } from '#ui/ErrorAlert.tsx';
import { LeaveButton } from '#ui/LeaveButton.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { useShownFigures } from '#ui/shownFigures.ts';
import { unlessBlank } from '#ui/typedText.ts';
import { type Form, useForm } from '#ui/useForm.ts';
import { usePosting } from '#ui/usePosting.ts';
import {
  addVariantBarcode,
  rebucket,
  setDisplayPairs,
  setVariantActive,
  variantBarcodesQuery,
  writeOff,
} from '../api.ts';
import { type CellEntry, CellFields, isComplete, type Marking } from './CellFields.tsx';
import { CellMenu } from './CellMenu.tsx';
import { type CellAction, type CellForm, findCell, type SizeCell } from './sizeCell.ts';

interface Props {
  article: Article;
  size: SizeCell;
  /** The location to start with; the main one when none is given. */
  locationId: string | null;
  /**
   * Owned by the caller, so the choices outlive this dialog, which is unmounted on closing.
   */
  marking: Form<Marking>;
  onClose: () => void;
}

/** Sends the action's request, and answers the text that reports it done. */
async function send(action: CellAction, id: string, variantId: string, entry: CellEntry & Marking): Promise<string> {
  const { locationId, source, to, reason } = entry;
  const count = Number(entry.pairs);
  // Shared by the three actions that take pairs out of a bucket. The others build their own
  // arguments, because they need neither a note nor a quantity to move.
  const moved = { id, variantId, locationId, qty: count, note: unlessBlank(entry.note) };
  switch (action) {
    case 'markDamaged':
      await rebucket({ ...moved, from: 'GOOD', to, reason });
      return t('stock.cell.moved', { count });
    case 'backToGood':
      await rebucket({ ...moved, from: source, to: 'GOOD', reason: 'REPAIRED' });
      return t('stock.cell.moved', { count });
    case 'writeOff':
      await writeOff({ ...moved, bucket: source });
      return t('stock.cell.writtenOff', { count });
    case 'display':
      // The number is the new total on display, not a change to it: with 3 pairs there, typing 5
      // sends 5.
      await setDisplayPairs({ variantId, locationId, displayQty: count });
      return t('common.saved');
    case 'addBarcode':
      await addVariantBarcode(variantId, entry.barcode);
      return t('stock.cell.barcodeAdded');
    case 'retire':
    case 'restore':
      await setVariantActive(variantId, action === 'restore');
      return t(action === 'restore' ? 'stock.cell.restoredDone' : 'stock.cell.retiredDone');
  }
}

export function SizeCellDialog({ article, size, locationId, marking, onClose }: Props) {
  const t = useT();
  const { defaultLocation } = useLookupMasters();
  const { variantId, row, cell } = size;
  // Null means the menu is showing.
  const [form, setForm] = useState<CellForm | null>(null);
  // Null pairs mean that the field has not been touched. The source can fall back to SECONDS
  // because the forms that use it are offered only when damaged or second-quality pairs exist.
  const entry = useForm<CellEntry>({
    locationId: locationId ?? defaultLocation?.id ?? null,
    source: cell.damaged > 0 ? 'DAMAGED' : 'SECONDS',
    pairs: null,
    note: '',
    barcode: '',
  });
  // The page may show all locations together, or another one.
  const placeQuery = articleRunQuery(article.id, entry.values.locationId);
  // After a change of location the old figures stay on screen until the new ones arrive. They
  // count as placeholder data, and complete below refuses to post while they are shown.
  const place = useQuery({ ...placeQuery, placeholderData: keepPreviousData });
  // The list of locations may still be in front.
  const heading = useRef<HTMLHeadingElement>(null);
  useTypeAhead(place.isPlaceholderData && 'answer', heading);
  // Falls back to the cell the dialog was opened with when the run for this location doesn't hold
  // the size.
  const cellIn = (run: ArticleStock) => findCell(run, variantId)?.cell ?? cell;
  const onDisplay = place.data ? String(cellIn(place.data).display) : '';
  // An untouched field shows a default. With 4 pairs on display, the display form starts at 4 and
  // the other forms at 1. Only null is replaced, so a field emptied to '' is not filled again.
  const pairs = entry.values.pairs ?? (form === 'display' ? onDisplay : '1');
  // Sales move the good pairs all day. Those kept apart or on display are moved by people with this dialog.
  const source = useShownFigures(
    form ? placeQuery : articleRunQuery(article.id, locationId),
    (run) => {
      // The display form watches one figure and the others watch a pair, such as [2, 1] for 2
      // damaged and 1 second.
      const now = findCell(run, variantId)?.cell;
      return form === 'display' ? now?.display : [now?.damaged, now?.seconds];
    },
    true,
    form === 'display' ? Number(pairs) : undefined,
  );
  // The action is an argument, since retire and restore are posted while form is null. The
  // worked-out pairs must come after entry.values: an untouched field holds null there, which
  // Number would turn into 0.
  const posting = usePosting(
    (action: CellAction, id) => send(action, id, variantId, { ...entry.values, pairs, ...marking.values }),
    {
      inline: true,
      endsForm: true,
      source,
      // send already answers the finished text for its action, so it is passed on as it is.
      success: (report) => report,
      refresh: [variantBarcodesQuery(variantId).queryKey, ...stockKeys(article.id)],
      onSuccess: onClose,
    },
  );

  // Clears the typed pairs so that each form starts from its own default; a 4 typed for display
  // must not turn up as the number to write off. Location, source, note and barcode are kept.
  function show(next: CellForm | null) {
    posting.reset();
    entry.set({ pairs: null });
    setForm(next);
  }

  const complete =
    form !== null && place.isSuccess && !place.isPlaceholderData && isComplete(form, pairs, entry.values.barcode);
  // Going back while a request is running closes the dialog instead of returning to the menu. In
  // the menu form is null, so there are no buttons here.
  const formActions = form && (
    <>
      <LeaveButton posting={posting} onLeave={() => (posting.busy ? onClose() : show(null))}>
        {t('common.back')}
      </LeaveButton>
      <Button
        type="submit"
        variant="contained"
        color={form === 'writeOff' ? 'error' : 'primary'}
        disabled={!complete}
        loading={posting.busy}
      >
        {t(form === 'writeOff' ? 'stock.cell.writeOff' : 'common.save')}
      </Button>
    </>
  );

  // Submitting checks complete again and doesn't rely on the disabled button alone. The check also
  // guarantees that form is not null when it is passed on as the action.
  return (
    <AppDialog
      maxWidth="xs"
      title={<PairChip articleNo={article.articleNo} colour={row.colour} hex={row.hex} size={cell.size} />}
      actions={formActions}
      onSubmit={() => complete && void posting.run(form)}
      onClose={() => posting.leave() && onClose()}
    >
      {form ? (
        <>
          <Typography ref={heading} component="h3" sx={{ fontWeight: 700 }}>
            {t(`stock.cell.${form}`)}
          </Typography>
          <Loaded query={place}>
            {(run) => <CellFields form={form} cell={cellIn(run)} pairs={pairs} entry={entry} marking={marking} />}
          </Loaded>
        </>
      ) : (
        <CellMenu
          size={size}
          disabled={posting.busy}
          onAction={(action) => (action === 'retire' || action === 'restore' ? posting.run(action) : show(action))}
        />
      )}
      <ErrorAlert error={posting.error} />
    </AppDialog>
  );
}
