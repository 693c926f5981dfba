import {
  articleListQuery,
  articleStockQuery,
  createArticleRequest,
  mrpChangeRequest,
  oldestStockQuery,
  scanQuery,
  sizeGuideQuery,
  updateArticleRequest,
  type CatalogueScan,
} from '@mirvo/domain/api/articles.ts';
import { variantBarcodeRequest, variantRequest } from '@mirvo/domain/api/stock.ts';
import { pick } from '#core/answers.ts';
import { afterOneForm } from '#core/oneForm.ts';
import { viewOfAny } from '#core/rights.ts';
import { get, post, put } from '#core/route.ts';
import { matchOf, searchSource } from '#core/searchSources.ts';
import { brands, seasonSources } from '#masters/records.ts';
import { articleStock, listArticles } from './articleViews.ts';
import { articleByNumber, pairByBarcode, scanCode } from './pairs.ts';
import { articles } from './records.ts';
import { partSameColours } from './sameColours.ts';
import { changeMrp, createArticle, declareRelabelled, updateArticle } from './saveArticle.ts';
import { sizeGuide } from './sizeGuide.ts';
import { oldestStock } from './stockAge.ts';
import { addBarcode, removeBarcode, setVariantActive, supplierBarcodes } from './variantEdits.ts';

/** Every screen with an article picker reads the catalogue. */
const picksArticles = viewOfAny(
  'stock',
  'billing',
  'estimates',
  'returns',
  'labels',
  'purchases',
  'wholesale',
  'offers',
  'claims',
  'production',
  'transfers',
  'customers',
  'staff',
);

get('/articles', { right: picksArticles, query: articleListQuery }, ({ shop, query }) => listArticles(shop, query));

get('/articles/:id', { right: picksArticles, query: articleStockQuery }, ({ shop, params, query }) =>
  articleStock(shop, params.id, query.locationId),
);

post('/articles', { right: ['stock', 'create'], body: createArticleRequest, once: 'contents' }, ({ shop, body }) =>
  createArticle(shop, body),
);

put('/articles/:id', { right: ['stock', 'edit'], body: updateArticleRequest }, ({ shop, params, body }) =>
  updateArticle(shop, params.id, body),
);

post('/articles/:id/mrp', { right: ['stock', 'edit'], body: mrpChangeRequest }, ({ shop, params, body }) =>
  changeMrp(shop, params.id, body),
);

post('/articles/:id/relabelled', { right: ['labels', 'create'] }, ({ shop, params }) =>
  declareRelabelled(shop, params.id),
);

put('/articles/variants/:id', { right: ['stock', 'edit'], body: variantRequest }, ({ shop, params, body }) =>
  setVariantActive(shop, params.id, body.active),
);

get('/articles/variants/:id/barcodes', { right: ['stock', 'view'] }, ({ shop, params }) =>
  supplierBarcodes(shop, params.id),
);

post(
  '/articles/variants/:id/barcodes',
  { right: ['stock', 'edit'], body: variantBarcodeRequest },
  ({ shop, params, body }) => addBarcode(shop, params.id, body.barcode),
);

post('/articles/variants/barcodes/:id/remove', { right: ['stock', 'edit'] }, ({ shop, params }) =>
  removeBarcode(shop, params.id),
);

get('/catalog/scan', { right: picksArticles, query: scanQuery }, ({ shop, query }): CatalogueScan => {
  const scan = scanCode(shop, query.code);
  return scan.kind === 'VARIANT' ? scan : pick(scan, ['kind', 'articleId']);
});

get('/catalog/size-guide', { right: 'anyStaff', query: sizeGuideQuery }, ({ query }) => sizeGuide(query.fit));

get('/stockops/oldest', { right: picksArticles, query: oldestStockQuery }, ({ shop, query }) =>
  oldestStock(shop, query.variantId, query.locationId),
);

afterOneForm.push(partSameColours);
seasonSources.push((shop) => articles.distinct(shop, 'season'));

searchSource({
  type: 'ARTICLE',
  right: ['stock', 'view'],
  find(shop, text, limit) {
    const exact = pairByBarcode(shop, text)?.article ?? articleByNumber(shop, text);
    const others = articles.list(shop, {
      where: { id: { not: exact?.id } },
      search: { text, in: ['name', 'articleNo'] },
      orderBy: 'articleNo',
      limit,
    });
    return (exact ? [exact, ...others] : others).slice(0, limit).map((article) => ({
      id: article.id,
      title: `${article.articleNo} · ${article.name}`,
      subtitle: brands.find(shop, article.brandId)?.name,
      status: article.status,
      match: article === exact ? 'EXACT' : matchOf(text, article.name),
    }));
  },
});
