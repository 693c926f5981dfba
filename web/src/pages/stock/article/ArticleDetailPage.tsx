/*
 * Shows one article with its figures, its size run, its facts and its stock history. The page
 * holds the chosen location, and all sections but the old sticker notice are drawn from the run
 * fetched for it. The notice makes its own query without a location. Socket events about stock or
 * this article make the cached data stale, so changes made elsewhere show up here.
 */
import type { ArticleStock } from '@mirvo/domain/api/articles.ts';
import Alert from '@mui/material/Alert';
import Button from '@mui/material/Button';
import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { useRouteId } from '#platform/routes.ts';
import { useInvalidateOnSocketEvents } from '#platform/socket.ts';
import { articleRunQuery } from '#topics/footwear/api.ts';
import { articlePhotos } from '#topics/footwear/articles.ts';
import { useRefreshStock } from '#topics/footwear/refreshStock.ts';
import { DetailColumns } from '#ui/DetailColumns.tsx';
import { ErrorAlert } from '#ui/ErrorAlert.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { PageHeader } from '#ui/PageHeader.tsx';
import { usePosting } from '#ui/usePosting.ts';
import { declareRelabelled } from '../api.ts';
import { ArticleFacts, ArticlePhotos } from './ArticleFacts.tsx';
import { ArticleFigures, pairsIn } from './ArticleFigures.tsx';
import { ArticleHeader } from './ArticleHeader.tsx';
import { SizeRunCard } from './SizeRunCard.tsx';
import { StockHistory } from './StockHistory.tsx';

export function ArticleDetailPage() {
  const t = useT();
  const id = useRouteId();
  // Null until a location is chosen. The header gets it too, so that the stock dialog knows which
  // place is on screen.
  const [locationId, setLocationId] = useState<string | null>(null);
  // Keeps the last run on screen while that of another location loads, so the page does not fall
  // back to its loading state at each switch.
  const query = useQuery({ ...articleRunQuery(id, locationId), placeholderData: keepPreviousData });
  // The prefix also covers the article's moves, whose key starts the same way.
  useInvalidateOnSocketEvents({ 'stock.changed': [['article', id]], 'article.changed': [['article', id]] });

  return (
    <Loaded query={query} errorHeader={<PageHeader title={t('stock.article')} back="/stock" />}>
      {(run) => (
        <>
          <ArticleHeader article={run.article} locationId={locationId} />
          <ArticleFigures run={run} />
          <OldStickerNotice id={id} />
          <SizeRunCard run={run} locationId={locationId} onLocation={setLocationId} />
          <PhotosAndFacts run={run} />
          <StockHistory run={run} />
        </>
      )}
    </Loaded>
  );
}

function PhotosAndFacts({ run }: { run: ArticleStock }) {
  const photos = articlePhotos(run.article);
  const facts = <ArticleFacts run={run} />;
  // Without photos the facts are not put into columns, so no empty one is left at the side.
  return photos.length === 0 ? facts : <DetailColumns aside={<ArticlePhotos photos={photos} />}>{facts}</DetailColumns>;
}

/** Of all places, whichever is shown: the books do not know which of them holds the old stickers. */
function OldStickerNotice({ id }: { id: string }) {
  const t = useT();
  const { can } = useCurrentStaffRights();
  const refreshStock = useRefreshStock();
  const everywhere = useQuery(articleRunQuery(id)).data;
  // The refresh is chained to the request, so it is skipped when the request fails and the notice
  // stays with its error.
  const relabel = usePosting(() => declareRelabelled(id).then(() => refreshStock(id)), {
    inline: true,
    success: t('stock.detail.relabelDone'),
  });
  // Counts as 0 until the query has data, so nothing flashes up while it loads.
  const count = everywhere ? pairsIn(everywhere, 'oldMrpQty') : 0;
  if (count === 0) return null;
  const old = everywhere?.rows.flatMap(({ cells }) => cells.filter((cell) => cell.oldMrpQty > 0));
  // True only if no old sticker shows more than the present MRP. Old stickers of 99900 against an
  // MRP of 109900 pass, but a single cell with 119900 switches the text. An unknown old price
  // counts as 0 and passes.
  const sellsAtIt = old?.every(({ oldMrp, mrp }) => (oldMrp ?? 0) <= mrp);

  // Without the right to create labels the warning still shows, just without its button.
  const action = can('labels', 'create') ? (
    <Button color="inherit" size="small" loading={relabel.busy} onClick={() => relabel.run()}>
      {t('stock.detail.relabelled')}
    </Button>
  ) : undefined;
  return (
    <>
      <ErrorAlert error={relabel.error} />
      <Alert
        severity="warning"
        action={action}
        sx={{ mb: 2, alignItems: 'center' }}
        slotProps={{ action: { sx: { pt: 0 } } }}
      >
        {t(sellsAtIt ? 'stock.detail.oldMrpPairs' : 'stock.detail.oldMrpStickers', { count })}
      </Alert>
    </>
  );
}
