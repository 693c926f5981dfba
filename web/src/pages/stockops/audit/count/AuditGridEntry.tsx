/*
 * Lets a person type the counted pairs of one article as a grid of sizes and colours. Two queries
 * feed it, the article's run at the location and what this audit has already recorded, and typed
 * figures are laid over the recorded ones. Saving sends every size made, typed or not, so the code
 * watches for pairs counted elsewhere in the meantime and makes the person look again before they
 * are overwritten. After a save the dialog stays open and is ready for the next article.
 */
import type { Article, VariantRecord } from '@mirvo/domain/api/articles.ts';
import type { AuditGridRequest, StockAudit } from '@mirvo/domain/api/stockAudits.ts';
import { isInScope } from '@mirvo/domain/auditScope.ts';
import Button from '@mui/material/Button';
import { useQuery } from '@tanstack/react-query';
import { useRef, useState } from 'react';
import { isApiErrorCode } from '#platform/apiError.ts';
import { useT } from '#platform/messages.ts';
import { showToast } from '#platform/toast.ts';
import { articleRunQuery } from '#topics/footwear/api.ts';
import { ArticlePicker } from '#topics/footwear/ArticlePicker.tsx';
import type { GridValue } from '#topics/footwear/gridValue.ts';
import { colourLabel } from '#topics/footwear/labels.ts';
import { SizeColourGrid } from '#topics/footwear/SizeColourGrid.tsx';
import { AppDialog } from '#ui/AppDialog.tsx';
import { ErrorAlert } from '#ui/ErrorAlert.tsx';
import { joinParts } from '#ui/format.ts';
import { Hint } from '#ui/Hint.tsx';
import { LeaveButton } from '#ui/LeaveButton.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { shownFigures, useShownFigures } from '#ui/shownFigures.ts';
import { usePosting } from '#ui/usePosting.ts';
import { ItemHead } from '../../kit/cards.tsx';
import { gridOf, positiveSizes, runGrid } from '../../kit/runGrid.ts';
import { SizeCellsTable } from '../../kit/SizeCellsTable.tsx';
import { articleTitle } from '../../kit/texts.ts';
import { articleReviewQuery, AUDITS, saveGrid } from '../api.ts';

interface Props {
  audit: StockAudit;
  onCounted: (countedPairs: number) => void;
  onClose: () => void;
}

/**
 * One typed size. Without over, the figure is taken as typed in full view of what is recorded now.
 */
interface Figure {
  qty: number;
  /** The pairs that had been counted there by then, until the person is told of others. */
  over?: number;
}

/**
 * Joins the two answers, since the review is matched by colour and size and not by variant id.
 */
const pairKey = (colour: string, size: string) => `${colour}|${size}`;

/** A size without pairs may have been scanned or not. */
const countedIn = (rows: [colour: string, sizes: [size: string, pairs: number][]][]): GridValue =>
  Object.fromEntries(rows.map(([colour, sizes]) => [colour, positiveSizes(Object.fromEntries(sizes))]));

export function AuditGridEntry({ audit, onCounted, onClose }: Props) {
  const t = useT();
  const [article, setArticle] = useState<Article | null>(null);
  // The pair that came with the last pick, where the grid puts its cursor; without one the grid
  // gets a plain autofocus.
  const [scanned, setScanned] = useState<VariantRecord>();
  // Keyed by variant id. A missing or undefined entry means that the size follows the recorded
  // figure; a typed 0 is a real entry.
  const [typed, setTyped] = useState<Record<string, Figure | undefined>>({});
  // Serves only as the picker's key: raising it after a save mounts a fresh picker, which takes
  // the focus again.
  const [saved, setSaved] = useState(0);
  const saveButton = useRef<HTMLButtonElement>(null);
  const run = useQuery(articleRunQuery(article?.id, audit.locationId));
  // Switched off until an article is chosen, so the empty id in the key is never sent.
  const recorded = useQuery({ ...articleReviewQuery(audit.id, article?.id ?? ''), enabled: article !== null });

  // Recorded pairs by colour and size, empty until the review is there.
  const good = new Map(
    recorded.data?.rows.flatMap(({ colour, cells }) => cells.map((cell) => [pairKey(colour, cell.size), cell.ok])),
  );
  // Every size is saved, so a grid that did not know the pairs already recorded would wipe them out.
  const shown = recorded.data && run.data;
  // The sizes that can be saved: those made and with a variant id. A size missing from the review
  // counts as 0 recorded. While either query lacks data the list is empty, which also disables the
  // save button.
  const made = (shown?.rows ?? []).flatMap(({ colour, cells: sizes }) =>
    sizes.flatMap(({ made: isMade, variantId, size }) =>
      isMade && variantId ? { variantId, colour, size, ok: good.get(pairKey(colour, size)) ?? 0 } : [],
    ),
  );
  // With 3 recorded, an untyped size sends 3, a typed 5 sends 5 and a typed 0 sends 0, because ??
  // lets zero through.
  const cells = made.map(({ variantId, ok }) => ({ variantId, qty: typed[variantId]?.qty ?? ok }));
  const value = gridOf(
    shown?.rows ?? [],
    ({ variantId, size }, colour) => typed[variantId ?? '']?.qty ?? good.get(pairKey(colour, size)) ?? 0,
  );

  /** Only what was typed is held, so that the other sizes go on following other devices' scans. */
  function type(_: GridValue, entered: GridValue, isPutBack: boolean) {
    // Takes up the sizes found in entered and remembers in over what was recorded at that moment.
    // A size put back to the recorded number gets undefined, which in the merge below replaces its
    // earlier figure: with 3 recorded and 5 typed, putting back 3 makes it follow the recorded
    // count again. Sizes not in entered keep the entry they had.
    const figures = made.flatMap(({ variantId, colour, size, ok }) => {
      const qty = entered[colour]?.[size];
      return qty === undefined ? [] : [[variantId, isPutBack && qty === ok ? undefined : { qty, over: ok }] as const];
    });
    setTyped({ ...typed, ...Object.fromEntries(figures) });
  }

  // Both sides pass through countedIn, so a fresh answer and the grid on screen have the same
  // shape.
  const counted = shownFigures(
    articleReviewQuery(audit.id, article?.id ?? ''),
    ({ rows }) => countedIn(rows.map(({ colour, cells: sizes }) => [colour, sizes.map(({ size, ok }) => [size, ok])])),
    countedIn(Object.entries(value).map(([colour, sizes]) => [colour, Object.entries(sizes)])),
  );
  // What was typed covers what others have counted there since.
  const isOvertaken = made.some(({ variantId, ok }) => {
    // Typed 5 over 3 and now 4 recorded: overtaken, as saving would wipe out a pair the person
    // never saw. If 5 are recorded by now, saving changes nothing and it does not count. Untyped
    // sizes, and figures without over, never count.
    const { qty, over = ok } = typed[variantId] ?? {};
    return over !== ok && qty !== ok;
  });

  // Entries that were put back are undefined, so a grid where all were put back is not begun.
  const isBegun = Object.values(typed).some(Boolean);
  // A pair that was sold or came back since may have been counted or not.
  const books = useShownFigures(
    articleRunQuery(article?.id, audit.locationId),
    ({ rows }) => gridOf(rows, (cell) => cell.qty),
    isBegun,
  );

  // Checks whether the figures on screen still hold, and replaces the plain look of counted in the
  // posting's source. The books are compared only once something was typed. On a retry the
  // overtaken test is skipped, but both looks still have their say. If something changed, typed
  // numbers stay but lose their over, so the same pairs do not stop the next attempt.
  async function look(retrying: boolean): Promise<boolean> {
    const looks = await Promise.all([counted.look(retrying), !isBegun || books.look(retrying)]);
    const isUnchanged = (retrying || !isOvertaken) && looks.every(Boolean);
    if (!isUnchanged)
      setTyped(Object.fromEntries(cells.map(({ variantId, qty }) => [variantId, typed[variantId] && { qty }])));
    return isUnchanged;
  }

  const outOfScope = article && !isInScope(audit.scope, article) && t('stockops.audit.outOfScope');
  // The result of an article outside the audit's scope is saved all the same; the note about it is
  // joined to the success message and shown in the heading.
  const save = usePosting((request: AuditGridRequest) => saveGrid(audit.id, request), {
    inline: true,
    source: { ...counted, look },
    endsForm: true,
    success: joinParts(t('stockops.audit.gridSaved', { article: article?.articleNo }), outOfScope),
    refresh: [AUDITS],
    // Passes the new total to the queue, so the big number is right before the detail is read
    // again. The typed figures may stay, since choose empties them with the next article.
    onSuccess: ({ countedPairs }) => {
      onCounted(countedPairs);
      setArticle(null);
      setSaved(saved + 1);
    },
  });

  // Takes a pick from the picker. Changing the article is refused while a typed number differs
  // from the recorded one: 2 recorded and 4 typed stops it, 2 and 2 does not. The person then gets
  // a warning and the cursor lands on the save button.
  function choose(chosen: Article, pair?: VariantRecord) {
    const isSame = chosen.id === article?.id;
    // The next article would take the place of what was typed.
    if (article && !isSame && made.some(({ variantId, ok }) => (typed[variantId]?.qty ?? ok) !== ok)) {
      showToast(t('stockops.audit.saveFirst', { article: article.articleNo }), 'warning');
      return saveButton.current?.focus();
    }
    setScanned(pair);
    // The same article again keeps all that was typed and just moves the grid's cursor if a pair
    // came with it.
    if (isSame) return pair !== undefined;
    // Figures and posting belong to the article before, so both are cleared; otherwise its error
    // would stand under the new grid.
    setArticle(chosen);
    setTyped({});
    save.reset();
  }

  return (
    <AppDialog
      title={t('stockops.audit.typeGrid')}
      maxWidth="md"
      onClose={() => save.leave() && onClose()}
      actions={
        <>
          <LeaveButton posting={save} onLeave={onClose}>
            {t('common.close')}
          </LeaveButton>
          <Button
            ref={saveButton}
            variant="contained"
            disabled={cells.length === 0}
            loading={save.busy}
            onClick={() => save.run({ cells })}
          >
            {t('stockops.audit.saveGrid')}
          </Button>
        </>
      }
    >
      <ArticlePicker key={saved} autoFocus chosen={false} onPick={choose} />
      {article && (
        <Loaded
          query={{
            data: shown,
            error: run.error ?? recorded.error,
            // The grid needs both answers, so a retry fetches both, whichever of them failed.
            refetch: () => Promise.all([run.refetch(), recorded.refetch()]),
          }}
        >
          {({ sizes, rows }) => (
            <>
              <ItemHead title={articleTitle(article)} sub={outOfScope} />
              <SizeColourGrid
                key={article.id}
                {...runGrid(sizes, rows)}
                autoFocus={scanned ?? true}
                hintLabel={t('stockops.audit.inBooks')}
                value={value}
                onChange={type}
                onEnd={() => saveButton.current?.focus()}
              />
              <Hint>{t('stockops.audit.gridHelp')}</Hint>
            </>
          )}
        </Loaded>
      )}
      <ErrorAlert error={save.error} />
      {/* What was typed covers it. */}
      {shown && isApiErrorCode(save.error, 'CHANGED_MEANWHILE') && [...good.values()].some(Boolean) && (
        <SizeCellsTable
          sizes={shown.sizes}
          rows={shown.rows.map(({ colour }) => ({
            label: joinParts(t('stockops.audit.counted'), colourLabel(colour)),
            // Shows the recorded pairs as they are now, so the person can compare them with the
            // numbers typed over them before saving again.
            cell: (size) => ({ text: good.get(pairKey(colour, size)), bold: true }),
          }))}
        />
      )}
    </AppDialog>
  );
}
