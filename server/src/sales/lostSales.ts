/*
 * Notes that a customer asked for something and did not buy it. The request must name some
 * article, text, size, brand or category; the rest is filled in from the books where they know the
 * variant or article, and the entry is then stored as open and audited.
 */
import { randomUUID } from 'node:crypto';
import type { lostSaleRequest } from '@mirvo/domain/api/sales.ts';
import type { z } from 'zod';
import { articles, variants } from '#articles/records.ts';
import { audit } from '#core/audit.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { customerByPhone } from '#customers/saveCustomer.ts';
import { lostSales } from './records.ts';

export function noteLostSale(shop: ShopContext, request: z.output<typeof lostSaleRequest>): void {
  const asked = [
    request.variantId,
    request.articleId,
    request.articleText,
    request.size,
    request.brandId,
    request.categoryId,
  ];
  if (!asked.some(Boolean)) throw refusal('LOST_SALE_EMPTY');
  if (request.wantsAlert && !request.customerPhone) throw refusal('PHONE_REQUIRED');
  const variant = request.variantId ? variants.get(shop, request.variantId) : undefined;
  // A variant settles the article, even if the request names another one.
  const articleId = variant?.articleId ?? request.articleId;
  const article = articleId ? articles.get(shop, articleId) : undefined;
  // The request is spread first, so that what the books say replaces what was typed. Without a
  // variant, a typed size of "xl" is kept as "XL".
  const lost = lostSales.insert(shop, {
    ...request,
    id: request.id ?? randomUUID(),
    date: shop.today,
    createdAt: shop.now,
    status: 'OPEN',
    articleId,
    articleNo: article?.articleNo ?? null,
    size: variant?.size ?? request.size?.toUpperCase() ?? null,
    colour: variant?.colour ?? request.colour,
    brandId: article?.brandId ?? request.brandId,
    categoryId: article?.categoryId ?? request.categoryId,
    staffName: shop.staff.name,
    customerId: customerByPhone(shop, request.customerPhone)?.id ?? null,
  });
  const { reason: lostReason, colour, size } = lost;
  audit(
    shop,
    'LOST_SALE',
    { lostReason, item: lost.articleNo ?? lost.articleText, colour, size },
    { entity: 'lostSale', entityId: lost.id },
  );
}
