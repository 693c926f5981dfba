/*
 * Shows the stock list with its filters, pager and links to the other stock pages. The filters
 * drive everything: they feed the list query, and the filter bar and the pager both write back
 * through the same setter, which leads to a new query. Socket events about stock or articles mark
 * the queries for reloading, so changes made elsewhere reach the open page. Screen width chooses
 * between table and cards, and between a header button and a floating one for a new article.
 */
import AddIcon from '@mui/icons-material/Add';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Card from '@mui/material/Card';
import Fab from '@mui/material/Fab';
import { useQuery } from '@tanstack/react-query';
import { Link } from 'react-router';
import { useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { useInvalidateOnSocketEvents } from '#platform/socket.ts';
import { StockLegend } from '#topics/footwear/StockLegend.tsx';
import { AddButton } from '#ui/AddButton.tsx';
import { EmptyState } from '#ui/EmptyState.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { Outdated } from '#ui/Outdated.tsx';
import { PageHeader } from '#ui/PageHeader.tsx';
import { Pager } from '#ui/Pager.tsx';
import { useIsWideScreen } from '#ui/screen.ts';
import { articleListQuery, ARTICLES_PAGE_SIZE } from '../api.ts';
import { useMaySetStock } from '../rights.ts';
import { ArticleCards, ArticleTable } from './ArticleRows.tsx';
import { isFiltered, StockFilters, useStockListFilters } from './StockFilters.tsx';

/**
 * Query keys handed over for both events, since a change of stock or of an article can alter the
 * list as well as a single article's page.
 */
const ARTICLE_QUERIES = [['articles'], ['article']];
/**
 * Keeps the button 16px above the tab bar. Where `--mirvo-tabbar` is not set, its height counts as
 * 0px and the button sits 16px from the window's edge.
 */
const FLOATING = { position: 'fixed', right: 16, bottom: 'calc(var(--mirvo-tabbar, 0px) + 16px)', gap: 1 };

export function StockListPage() {
  const t = useT();
  const wide = useIsWideScreen();
  const mayCreate = useCurrentStaffRights().can('stock', 'create');
  // Stricter than `mayCreate`: it also needs the special right `adjustStock`, so a person may see
  // the new-article button without the opening-stock link.
  const maySetStock = useMaySetStock();
  const [filters, setStockListParams] = useStockListFilters();
  const list = useQuery(articleListQuery(filters));
  useInvalidateOnSocketEvents({ 'stock.changed': ARTICLE_QUERIES, 'article.changed': ARTICLE_QUERIES });

  // Is `false` without the right, which React renders as nothing, so the header and the empty
  // state can both use it unchecked.
  const newArticle = mayCreate && <AddButton label={t('stock.newArticle')} variant="contained" to="/stock/new" />;
  // With filters set, the stock may well hold articles, so only the unfiltered case says that
  // there are none and offers to add the first.
  const empty = isFiltered(filters) ? (
    <EmptyState title={t('stock.list.noMatch')} />
  ) : (
    <EmptyState title={t('stock.list.empty')} sub={t('stock.list.emptyHelp')} action={newArticle} />
  );

  // While the rows of the previous filters stand in for the new ones, `isPlaceholderData` is true
  // and the count is marked as outdated. The pager stays outside the empty branch, so it is drawn
  // for a total of 0 too. On narrow screens the 72px box holds room at the end of the page: the
  // fixed button takes up none itself and would otherwise cover the last card.
  return (
    <>
      <PageHeader
        title={t('stock.title')}
        subtitle={
          list.data && (
            <Outdated when={list.isPlaceholderData}>
              <span>{t('stock.list.count', { count: list.data.total })}</span>
            </Outdated>
          )
        }
        actions={
          <>
            {wide && newArticle}
            <Button variant="outlined" component={Link} to="/stock/find">
              {t('stock.find.title')}
            </Button>
            <Button variant="outlined" component={Link} to="/stock/alerts">
              {t('stock.alerts.title')}
            </Button>
            {maySetStock && (
              <Button variant="outlined" component={Link} to="/stock/opening">
                {t('stock.opening.title')}
              </Button>
            )}
          </>
        }
      />
      <StockFilters filters={filters} onChange={setStockListParams} />
      <Loaded query={list}>
        {({ rows, total }) => (
          <>
            {total === 0 ? (
              <Card>{empty}</Card>
            ) : (
              <>
                {wide ? <ArticleTable rows={rows} /> : <ArticleCards rows={rows} />}
                <StockLegend />
              </>
            )}
            <Pager
              page={filters.page}
              total={total}
              pageSize={ARTICLES_PAGE_SIZE}
              onChange={(page) => setStockListParams({ page })}
            />
          </>
        )}
      </Loaded>
      {!wide && mayCreate && (
        <Box sx={{ height: 72 }}>
          <Fab variant="extended" color="primary" component={Link} to="/stock/new" sx={FLOATING}>
            <AddIcon /> {t('stock.newArticle')}
          </Fab>
        </Box>
      )}
    </>
  );
}
