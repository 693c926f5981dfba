/*
 * Draws the stock list's article rows in two forms, a table and a grid of cards. Both take the
 * same rows and get the price from shownPrice, the category label from useCategoryOf and the size
 * strip from ArticleSizeRunCell, so a change to one of these shows in both forms. The rows come in
 * from the caller; the hooks here only add labels and the shop's low-stock mark.
 */
import type { ArticleListRow } from '@mirvo/domain/api/articles.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import Box from '@mui/material/Box';
import { useLookupMasters } from '#platform/masters.ts';
import { useT } from '#platform/messages.ts';
import { useCurrentShop } from '#platform/shop.ts';
import { articleLink, articlePhotos, clearancePriceOf } from '#topics/footwear/articles.ts';
import { ArticleStatusChip } from '#topics/footwear/ArticleStatusChip.tsx';
import { PhotoThumb } from '#topics/footwear/PhotoThumb.tsx';
import { SizeRunStrip } from '#topics/footwear/SizeRunStrip.tsx';
import { CardGrid } from '#ui/CardGrid.tsx';
import { DataTable } from '#ui/DataTable.tsx';
import { joinParts } from '#ui/format.ts';
import { ArticleCard, CardLine } from '../ArticleCard.tsx';

/**
 * A clearance price wins over the MRP. `??` falls back only on null or undefined, so a clearance
 * price of 0 would be shown as 0.
 */
const shownPrice = (row: ArticleListRow) => clearancePriceOf(row) ?? row.mrp;

/**
 * Gives back a plain function, so that the hook runs once per list and the row callbacks, where
 * hooks are not allowed, can still look up a label.
 */
function useCategoryOf() {
  const { categoryLabel } = useLookupMasters();
  return (row: ArticleListRow) => categoryLabel({ code: row.categoryCode, name: row.category ?? '' });
}

/**
 * A component of its own because it calls a hook, which neither a `cell` callback nor the card
 * loop may do.
 */
function ArticleSizeRunCell({ row }: { row: ArticleListRow }) {
  // Undefined until the shop has loaded. The article's own mark comes first, even when it is 0:
  // with a shop mark of 2, an article with 0 keeps 0 and one with null gets 2.
  const shopMark = useCurrentShop().data?.settings.lowStockQty;
  return <SizeRunStrip sizes={row.sizes} stock={row.sizeStock ?? {}} lowAt={row.lowStockQty ?? shopMark} />;
}

function ArticleName({ row }: { row: ArticleListRow }) {
  return (
    <Box sx={{ display: 'flex', alignItems: 'center', gap: 1.5, overflowWrap: 'anywhere' }}>
      <PhotoThumb size={44} file={articlePhotos(row)[0]} />
      <Box sx={{ minWidth: 120 }}>
        <b>{row.articleNo}</b>
        <Box sx={{ color: 'text.primary', fontWeight: 400 }}>{row.name}</Box>
      </Box>
    </Box>
  );
}

export function ArticleTable({ rows }: { rows: ArticleListRow[] }) {
  const t = useT();
  const categoryOf = useCategoryOf();
  return (
    <DataTable
      label={t('stock.title')}
      rows={rows}
      rowKey={(row) => row.id}
      rowLink={(row) => articleLink(row.id)}
      columns={[
        { header: t('stock.article'), cell: (row) => <ArticleName row={row} /> },
        { header: t('footwear.brand'), cell: (row) => row.brand ?? '—' },
        { header: t('footwear.category'), cell: (row) => categoryOf(row) || '—' },
        { header: t('footwear.mrp'), money: shownPrice, decimals: 0 },
        { header: t('stock.pairsHead'), count: (row) => row.stockQty, bold: true },
        {
          header: t('stock.sizeRun'),
          // The width cap ties a long size run to about a quarter of the window, so that it cannot
          // squeeze the other columns.
          cell: (row) => (
            <Box sx={{ maxWidth: '24vw' }}>
              <ArticleSizeRunCell row={row} />
            </Box>
          ),
        },
        { header: t('stock.statusLabel'), cell: (row) => <ArticleStatusChip status={row.status} /> },
      ]}
    />
  );
}

/**
 * Unlike the table, a card bears a status chip only when the article is not ACTIVE, and its pair
 * count turns pale at zero or below.
 */
export function ArticleCards({ rows }: { rows: ArticleListRow[] }) {
  const t = useT();
  const categoryOf = useCategoryOf();
  return (
    <CardGrid columns={{}}>
      {rows.map((row) => (
        <ArticleCard
          key={row.id}
          article={{ ...row, articleId: row.id }}
          photo={<PhotoThumb size={64} file={articlePhotos(row)[0]} />}
          sub={joinParts(row.brand, categoryOf(row))}
          figure={formatRupees(shownPrice(row), 0)}
        >
          <CardLine>
            <Box sx={row.stockQty > 0 ? { fontWeight: 600 } : { color: 'text.secondary' }}>
              {t('footwear.pairs', { count: row.stockQty })}
            </Box>
            {row.status !== 'ACTIVE' && <ArticleStatusChip status={row.status} />}
          </CardLine>
          <ArticleSizeRunCell row={row} />
        </ArticleCard>
      ))}
    </CardGrid>
  );
}
