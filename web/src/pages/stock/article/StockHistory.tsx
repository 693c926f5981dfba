/*
 * Lists the stock moves of an article over the past year, first a short part and then, on request,
 * the rest. The moves carry only a variant id, so colour and size are looked up in the run that
 * the page has already loaded. The same small pieces for variant and quantity serve both the
 * narrow rows and the table's columns.
 */
import type { ArticleStock } from '@mirvo/domain/api/articles.ts';
import type { ArticleMove } from '@mirvo/domain/api/stock.ts';
import { daysAgoIst } from '@mirvo/domain/dates.ts';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useLookupMasters } from '#platform/masters.ts';
import { useT } from '#platform/messages.ts';
import { ColourDot } from '#topics/footwear/ColourDot.tsx';
import { colourLabel, sizeLabel } from '#topics/footwear/labels.ts';
import { DataTable } from '#ui/DataTable.tsx';
import { formatDate } from '#ui/format.ts';
import { ListRow } from '#ui/ListRow.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { articleMovesQuery } from '../api.ts';
import { moveLabel, moveNote } from './moveTexts.ts';
import { findCell } from './sizeCell.ts';

const HISTORY_DAYS = 365;
/**
 * Limits only what is drawn. All moves of the period are loaded at once, so the button fetches
 * nothing more; it appears from 26 moves on.
 */
const FIRST_MOVES = 25;
/** A bill's number would break at its hyphen. */
const UNBROKEN = { display: 'inline-block', whiteSpace: 'pre' };

export function StockHistory({ run }: { run: ArticleStock }) {
  const t = useT();
  // Worked out once, when the component mounts. Computed on each render, the start day would
  // change at midnight and with it the query.
  const [from] = useState(() => daysAgoIst(HISTORY_DAYS));
  const [showAll, setShowAll] = useState(false);
  const query = useQuery(articleMovesQuery(run.article.id, from));
  return (
    <SectionCard flush title={t('stock.detail.history')}>
      <Loaded query={query}>
        {(moves) => (
          <>
            <MoveTable run={run} moves={showAll ? moves : moves.slice(0, FIRST_MOVES)} />
            {!showAll && moves.length > FIRST_MOVES && (
              <Button fullWidth onClick={() => setShowAll(true)}>
                {t('common.showMore')}
              </Button>
            )}
          </>
        )}
      </Loaded>
    </SectionCard>
  );
}

/**
 * A narrow row strings date, reference, location and name together. Empty parts are filtered out
 * before the dots are added, so no dot stands alone.
 */
function MoveTable({ run, moves }: { run: ArticleStock; moves: ArticleMove[] }) {
  const t = useT();
  const { locationName } = useLookupMasters();
  // With a single location its name would be the same on every row, so it is left out of both
  // layouts.
  const withLocation = run.byLocation.length > 1;
  const variantOf = (move: ArticleMove) => <MovedVariant run={run} variantId={move.variantId} />;
  return (
    <DataTable
      bare
      label={t('stock.detail.history')}
      rows={moves}
      empty={t('stock.detail.noHistory')}
      narrowRow={(move) => (
        <ListRow
          title={moveLabel(move)}
          right={<SignedPairs qty={move.qty} />}
          sub={
            <>
              {variantOf(move)}
              {[formatDate(move.date), move.refNo, withLocation && locationName(move.locationId), move.staffName]
                .filter(Boolean)
                .map((part, index) => (
                  <Box key={index} component="span" sx={UNBROKEN}>
                    {` · ${part}`}
                  </Box>
                ))}
              <div>{moveNote(move)}</div>
            </>
          }
        />
      )}
      columns={[
        { header: t('common.date'), cell: (move) => formatDate(move.date), noWrap: true },
        { header: t('stock.detail.what'), cell: moveLabel },
        { header: t('stock.detail.colourSize'), cell: variantOf },
        { header: t('stock.pairsHead'), cell: (move) => <SignedPairs qty={move.qty} />, align: 'right' },
        withLocation && { header: t('footwear.location'), cell: (move) => locationName(move.locationId) },
        { header: t('stock.detail.ref'), cell: (move) => move.refNo, noWrap: true },
        { header: t('stock.detail.by'), cell: (move) => move.staffName },
        {
          header: t('common.notes'),
          // A long note without spaces may break anywhere, so it can't widen the column past its
          // limit.
          cell: (move) => <Box sx={{ maxWidth: 260, overflowWrap: 'anywhere' }}>{moveNote(move)}</Box>,
        },
      ]}
    />
  );
}

/**
 * The run may not hold the variant of an older move. A dash then stands in for colour and size,
 * and the rest of the row still shows.
 */
function MovedVariant({ run, variantId }: { run: ArticleStock; variantId: string }) {
  const found = findCell(run, variantId);
  if (!found) return '—';
  return (
    <>
      <ColourDot hex={found.row.hex} size={12} /> {colourLabel(found.row.colour)} · <b>{sizeLabel(found.cell.size)}</b>
    </>
  );
}

/**
 * The number is negated before printing, so that a real minus sign can replace the hyphen: 3 reads
 * +3 in green and -2 reads −2 in red.
 */
function SignedPairs({ qty }: { qty: number }) {
  return (
    <Box component="b" sx={{ whiteSpace: 'nowrap', color: qty > 0 ? 'success.main' : 'error.main' }}>
      {qty > 0 ? `+${qty}` : `−${-qty}`}
    </Box>
  );
}
