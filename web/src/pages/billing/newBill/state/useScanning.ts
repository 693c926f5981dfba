import type { Variant } from '@mirvo/domain/api/articles.ts';
import type { AddOn } from '@mirvo/domain/api/sales.ts';
import { useMemo, useRef, useState } from 'react';
import { isApiErrorCode, isNetworkError } from '#platform/apiError.ts';
import { t } from '#platform/messages.ts';
import { sessionStore } from '#platform/session.ts';
import { billingErrorText } from '#topics/billing/billingError.ts';
import { loadSaleVariant, toSaleVariant } from '#topics/cart/saleVariant.ts';
import { findOfflineItem } from '#topics/offline/catalogue.ts';
import { offlineState } from '#topics/offline/offlineState.ts';
import { showToast } from '#ui/toast.ts';
import { lookUpCode } from '../api.ts';
import type { CartStore } from './cartStore.ts';
import type { ShowDialog } from './counterDialog.ts';
import type { InTurn } from './useTurns.ts';

/** What the customer last asked for: the starting text of a lost sale. */
export type LastScan = { text: string; articleId?: string };

type NamedArticle = { articleId: string; articleNo: string; name: string };

type ScanResult =
  | { kind: 'VARIANT'; variant: Variant }
  | ({ kind: 'ARTICLE' } & NamedArticle)
  | { kind: 'ARTICLE'; articleNo: string; name: string; variants: Variant[] }
  | { kind: 'FAILED'; text: string };

/** Asks the server and, when that turns out to be gone, the device's own catalogue within the same scan. */
async function findItem(code: string): Promise<ScanResult> {
  if (offlineState.getState().online) {
    try {
      const found = await lookUpCode(code);
      return found.kind === 'VARIANT' ? { kind: 'VARIANT', variant: toSaleVariant(found.variant, found.stock) } : found;
    } catch (error) {
      if (!isNetworkError(error)) throw error;
      offlineState.getState().set({ online: false });
    }
  }
  return findOfflineItem(code);
}

function failedScan(code: string, error: unknown): ScanResult {
  const text = isApiErrorCode(error, 'NOT_FOUND') ? t('billing.scan.notFound', { code }) : billingErrorText(error);
  return { kind: 'FAILED', text };
}

/** Every way in which a pair gets onto the bill. The actions keep their identity from one render to the next. */
export function useScanning(store: CartStore, inTurn: InTurn, show: ShowDialog) {
  const [error, setError] = useState<string | null>(null);
  const lastScan = useRef<LastScan>({ text: '' });

  const actions = useMemo(() => {
    function add(variant: Variant) {
      setError(null);
      store.add(variant, sessionStore.getState().staff?.id ?? null);
    }

    function pickArticle({ articleId, articleNo, name }: NamedArticle, variant?: Variant) {
      lastScan.current = { text: `${articleNo} ${name}`, articleId };
      show(variant ? null : { kind: 'size', articleId });
      if (variant) add(variant);
    }

    function take(result: ScanResult) {
      if (result.kind === 'FAILED') setError(result.text);
      else if (result.kind === 'VARIANT') add(result.variant);
      else if ('variants' in result) show({ ...result, kind: 'offlineSize' });
      else pickArticle(result);
    }

    function scan(typed: string) {
      const code = typed.trim();
      if (!code) return;
      setError(null);
      lastScan.current = { text: code };
      // Codes are looked up side by side, but join the bill in the order they were scanned.
      const result = findItem(code).catch((failure: unknown) => failedScan(code, failure));
      void inTurn(async () => take(await result));
    }

    function pickPair(pair: { articleId: string; variantId: string; barcode?: string | null }) {
      if (pair.barcode) return scan(pair.barcode);
      inTurn(async () => add(await loadSaleVariant(pair.articleId, pair.variantId))).catch((failure: unknown) =>
        showToast(billingErrorText(failure), 'error'),
      );
    }

    function pickAddOn({ articleId, variants }: AddOn) {
      const only = variants.length === 1 ? variants[0] : undefined;
      if (only) pickPair({ articleId, ...only });
      else show({ kind: 'size', articleId });
    }

    return {
      add,
      scan,
      pickArticle,
      pickPair,
      pickAddOn,
      lastScan: () => lastScan.current,
      clearError: () => setError(null),
    };
  }, [store, inTurn, show]);

  return { ...actions, error };
}
