import type { Article } from '@mirvo/domain/api/articles.ts';
import type { ReceiveDraft } from '@mirvo/domain/api/purchaseOrders.ts';
import type {
  PurchaseDetailView,
  PurchasePreview,
  PurchasePreviewRequest,
  SavePurchaseRequest,
} from '@mirvo/domain/api/purchases.ts';
import { queryOptions } from '@tanstack/react-query';
import { apiGet, apiPost } from '#platform/http.ts';
import { type MasterLookups, masterLookups, mastersQuery } from '#platform/masters.ts';
import { path } from '#platform/path.ts';
import { currentShopQuery } from '#platform/shop.ts';
import { fetchArticleRun } from '#topics/footwear/api.ts';
import { purchaseSuppliersQuery } from '#topics/suppliers/api.ts';
import type { GoodsStart } from '../entry/typedGoods.ts';
import { purchaseBlockFromArticle, type PurchaseEntryBlock, rowOfColour, startRate } from '../grid/entryBlocks.ts';
import type { ReceiptValues } from './receiptRequest.ts';

export type ReceiptStart = GoodsStart<ReceiptValues>;

export const previewPurchase = (request: PurchasePreviewRequest) =>
  apiPost<PurchasePreview>('/purchases/preview', request);

export const savePurchase = (request: SavePurchaseRequest) => apiPost<PurchaseDetailView>('/purchases', request);

function blockOfOrder(
  article: Article,
  lines: ReceiveDraft['lines'],
  { brandName, colourHex }: MasterLookups,
  usualRate: number | null,
  seeCost: boolean,
): PurchaseEntryBlock {
  const block = purchaseBlockFromArticle(article, brandName(article.brandId), usualRate);
  const rows = lines
    .filter((line) => line.articleId === article.id)
    .map(({ colour, sizes, rate, sizeRates }) => ({
      ...rowOfColour(block, colour, colourHex, (seeCost && rate) || null),
      qty: sizes,
      sizeRates: (seeCost && sizeRates) || undefined,
    }));
  return { ...block, rows };
}

/** A receipt filled with what is still due on an order, and with its rates for those who may see cost. */
export const receiveDraftQuery = (orderId: string, seeCost: boolean) =>
  queryOptions({
    queryKey: ['purchase-orders', orderId, 'receive-draft'],
    async queryFn({ client }): Promise<ReceiptStart> {
      const { supplierId, locationId, lines } = await apiGet<ReceiveDraft>(
        path`/purchase-orders/${orderId}/receive-draft`,
      );
      const articleIds = [...new Set(lines.map((line) => line.articleId))];
      const [runs, masters, shop, suppliers] = await Promise.all([
        Promise.all(articleIds.map((id) => fetchArticleRun(id))),
        client.ensureQueryData(mastersQuery),
        client.ensureQueryData(currentShopQuery),
        client.fetchQuery(purchaseSuppliersQuery),
      ]);
      const supplier = suppliers.find((entry) => entry.supplier.id === supplierId)?.supplier;
      const rateOf = (article: Article) => startRate(article, seeCost, shop, supplier);
      return {
        orderId,
        supplierId,
        locationId,
        blocks: runs.map(({ article }) =>
          blockOfOrder(article, lines, masterLookups(masters), rateOf(article), seeCost),
        ),
      };
    },
    gcTime: 0,
    retry: false,
  });
