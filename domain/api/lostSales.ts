/*
 * Describes the queries and answers about lost sales. One query filters the list by dates, status
 * and reason; the summary counts the losses under several headings; and a size-back entry joins a
 * lost sale to a stock figure and to the message that can be sent about it.
 */
import { z } from 'zod';
import { LOST_SALE_REASONS, LOST_SALE_STATUSES, type LostSaleReason } from '../lostSales.ts';
import { isoDate } from './fields.ts';
import type { MessageSendRequest } from './messages.ts';
import type { LostSale } from './sales.ts';

export const lostSaleListQuery = z.object({
  from: isoDate.optional(),
  to: isoDate.optional(),
  status: z.enum(LOST_SALE_STATUSES).optional(),
  reason: z.enum(LOST_SALE_REASONS).optional(),
});
export type LostSaleListQuery = z.infer<typeof lostSaleListQuery>;

/** Every list has the most asked for first. */
export interface LostSaleSummary {
  total: number;
  bySize: { size: string; count: number }[];
  byReason: { reason: LostSaleReason; count: number }[];
  byArticle: { articleNo?: string | null; articleText?: string | null; count: number; sizes: Record<string, number> }[];
  byCategory: { categoryId?: string | null; name?: string | null; count: number }[];
  byBrand: { name?: string | null; count: number }[];
}

export interface SizeBackEntry extends LostSale {
  inStock: number;
  /** One more than are shown tells that there are others. */
  cameIn?: { articleNo: string; name: string }[];
  /**
   * A whole send request, so it fits message sending unchanged.
   */
  messageParams: MessageSendRequest;
}
