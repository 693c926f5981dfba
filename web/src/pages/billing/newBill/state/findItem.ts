import type { Variant } from '@mirvo/domain/api/articles.ts';
import { pairsForSale } from '@mirvo/domain/footwear.ts';
import { isApiErrorCode, isNetworkError } from '#platform/apiError.ts';
import { t } from '#platform/messages.ts';
import { queryClient } from '#platform/queryClient.ts';
import { currentShopQuery } from '#platform/shop.ts';
import { billingErrorText } from '#topics/billing/billingError.ts';
import { toSaleVariant } from '#topics/cart/saleVariant.ts';
import { articleSuggestionsQuery } from '#topics/footwear/api.ts';
import { findOfflineItem } from '#topics/offline/catalogue.ts';
import { offlineState } from '#topics/offline/offlineState.ts';
import { mayMeanSeveral } from '#topics/offline/packedCatalogue.ts';
import { lookForServer } from '#topics/offline/watcher.ts';
import { lookUpCode } from '../api.ts';

type FoundItem =
  | { kind: 'VARIANT'; variant: Variant }
  | { kind: 'ARTICLE'; articleId: string; articleNo: string; name: string }
  | { kind: 'ARTICLE'; articleNo: string; name: string; variants: Variant[] };

export type ScanResult = FoundItem | { kind: 'SEVERAL'; text: string } | { kind: 'FAILED'; text: string };

/** How long a scan waits for the server alone. */
const PATIENCE_MS = 2000;
/** Once it has kept a scan waiting for so long, the next ones need not find that out again. */
let patience = PATIENCE_MS;

async function askServer(code: string): Promise<FoundItem> {
  const found = await lookUpCode(code);
  patience = PATIENCE_MS;
  return found.kind === 'VARIANT' ? { kind: 'VARIANT', variant: toSaleVariant(found.variant, found.stock) } : found;
}

/** Asks the server and, when that is gone or does not answer, the device's own catalogue within the same scan. */
async function findAnywhere(code: string): Promise<FoundItem> {
  if (!offlineState.getState().online) return findOfflineItem(code);
  let timer: number | undefined;
  const ownAnswer = new Promise<FoundItem>((resolve) => {
    timer = window.setTimeout(() => {
      if (patience > 0) lookForServer();
      patience = 0;
      // What the device does not know, the server may still say.
      findOfflineItem(code).then(resolve, () => undefined);
    }, patience);
  });
  try {
    return await Promise.race([askServer(code), ownAnswer]);
  } catch (error) {
    if (!isNetworkError(error)) throw error;
    offlineState.getState().set({ online: false });
    return findOfflineItem(code);
  } finally {
    clearTimeout(timer);
  }
}

/** A word from the names of several articles finds none of them, and yet they are there to choose from. */
async function isInSeveral(text: string): Promise<boolean> {
  if (!mayMeanSeveral(text)) return false;
  try {
    const { settings } = await queryClient.ensureQueryData(currentShopQuery);
    const needsStock = pairsForSale(0, settings) === 0;
    return (await queryClient.fetchQuery(articleSuggestionsQuery(text, undefined, needsStock))).rows.length > 0;
  } catch {
    return false;
  }
}

export const findItem = (code: string): Promise<ScanResult> =>
  findAnywhere(code).catch(async (error: unknown) => {
    if (!isApiErrorCode(error, 'NOT_FOUND')) return { kind: 'FAILED', text: billingErrorText(error) };
    if (await isInSeveral(code)) return { kind: 'SEVERAL', text: code };
    return { kind: 'FAILED', text: t('billing.scan.notFound', { code }) };
  });
