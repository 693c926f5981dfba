/*
 * Brings scanned codes, picked articles and add-ons to the cart as pairs. Each public way in
 * queues a job on the store's turns; the job resolves to a variant, if need be through a size or
 * article chooser, and ends in add, or in noteScan(false) when nothing came of it. What was asked
 * for and what was last tried sit in a ref tagged with the open bill, while failed scans gather in
 * the error text.
 */
import type { Variant } from '@mirvo/domain/api/articles.ts';
import type { AddOn } from '@mirvo/domain/api/sales.ts';
import { useMemo, useRef, useState } from 'react';
import { createStore } from 'zustand';
import { LOOK_MS } from '#hands/unread.ts';
import { t } from '#platform/messages.ts';
import { sessionStore } from '#platform/session.ts';
import { showToast } from '#platform/toast.ts';
import { billingErrorText } from '#topics/billing/billingError.ts';
import { loadSaleVariant } from '#topics/cart/saleVariant.ts';
import { joinParts } from '#ui/format.ts';
import type { CartStore } from './cartStore.ts';
import type { Dialogs } from './counterDialog.ts';
import { findItem, type ScanResult } from './findItem.ts';

/** What this bill's customer last asked for, and the colour that they tried: a lost sale starts from it. */
export type LastScan = { text: string; articleId?: string; colour?: string };

const NOTHING_ASKED: { asked: LastScan; tried?: Variant; bill?: number } = { asked: { text: '' } };

type NamedArticle = { articleId: string; articleNo: string; name: string };
type NamedPair = { articleId: string; variantId: string; barcode?: string | null };

/**
 * Takes out one occurrence only: with the same code scanned twice, the list still shows the second
 * while it is on the way.
 */
const without = (codes: string[], code: string) => codes.toSpliced(codes.indexOf(code), 1);

/** Every way in which a pair gets onto the bill. The actions keep their identity from one render to the next. */
export function useScanning(store: CartStore, dialogs: Dialogs) {
  const [error, setError] = useState<string | null>(null);
  const lastScan = useRef(NOTHING_ASKED);
  const [onTheWay] = useState(() => createStore<string[]>(() => []));

  const actions = useMemo(() => {
    const { inTurn, noteScan } = store.turns;
    let busyAt = -Infinity;
    let notAdded: string[] = [];
    /** Whoever scans one pair after the other has not read yet that one is missing. */
    const goOn = () => {
      // busyAt starts at -Infinity, so before any scan the error is cleared at once. Later it
      // stays until LOOK_MS have passed since the last scan or failure.
      if (performance.now() - busyAt > LOOK_MS) setError(null);
    };
    // Notes made under another bill count as nothing, so one customer's request does not reach the
    // next.
    const ofThisBill = () => (lastScan.current.bill === store.openBill() ? lastScan.current : NOTHING_ASKED);
    const noteAsked = (asked: LastScan) =>
      void (lastScan.current = { asked, tried: ofThisBill().tried, bill: store.openBill() });

    // The pair leaves the error of an earlier scan alone, which may have come a moment ago.
    function add(variant: Variant) {
      store.add(variant, sessionStore.getState().staff?.id ?? null);
      noteScan(true);
      lastScan.current = { ...lastScan.current, tried: variant };
    }

    /** Its turn lasts until the chooser is closed, so that of two articles asked for each gets its own. */
    async function chooseSize(articleId: string) {
      // A chooser closed without a choice gives nothing back, and the turn then ends as a scan
      // that added no pair.
      const picked = await dialogs.ask<NamedPair>((onPick) => ({ kind: 'size', articleId, onPick }));
      if (picked) await addPair(picked);
      else noteScan(false, -Infinity);
    }

    async function chooseArticle(text: string) {
      await dialogs.ask(() => ({ kind: 'search', text }));
      noteScan(false, -Infinity);
    }

    const noteArticle = ({ articleId, articleNo, name }: NamedArticle) =>
      noteAsked({ text: `${articleNo} ${name}`, articleId });

    async function chooseOffline(article: { articleNo: string; name: string; variants: Variant[] }) {
      const picked = await dialogs.ask<Variant>((onPick) => ({ ...article, kind: 'offlineSize', onPick }));
      if (picked) add(picked);
      else noteScan(false, -Infinity);
    }

    function take(found: ScanResult) {
      if (found.kind === 'VARIANT') return add(found.variant);
      if (found.kind === 'FAILED') {
        dialogs.interruptForScan();
        busyAt = performance.now();
        // Failures add up: after A fails, B makes it both, and A again changes nothing. The split
        // relies on joinParts using this same separator.
        setError((earlier) => (earlier?.split(' · ').includes(found.text) ? earlier : joinParts(earlier, found.text)));
        return noteScan(false);
      }
      if (found.kind === 'SEVERAL') return chooseArticle(found.text);
      // With the other kinds dealt with above, an article that carries its variants is chosen from
      // those, without loading anything; any other goes to the size chooser by its id.
      if ('variants' in found) return chooseOffline(found);
      noteArticle(found);
      return chooseSize(found.articleId);
    }

    async function addPair({ articleId, variantId, barcode }: NamedPair) {
      // A pair with a barcode takes the same road as a scan, so its result may be a failure or a
      // chooser too. Only one without a barcode is loaded by its ids.
      if (barcode) return take(await findItem(barcode));
      try {
        add(await loadSaleVariant(articleId, variantId));
      } catch (failure) {
        showToast(billingErrorText(failure), 'error');
        noteScan(false);
      }
    }

    function scan(typed: string) {
      const code = typed.trim();
      if (!code) return;
      goOn();
      busyAt = performance.now();
      notAdded = [];
      noteAsked({ text: code });
      // Codes are looked up side by side, but join the bill in the order they were scanned.
      const found = findItem(code);
      // Listed from the scan until its turn has the result, so a code waiting behind an open
      // chooser still counts as on the way.
      onTheWay.setState((codes) => [...codes, code], true);
      const arrived = () => onTheWay.setState((codes) => without(codes, code), true);
      void inTurn(
        async () => {
          const result = await found;
          arrived();
          if (result.kind === 'VARIANT') noteArticle(result.variant);
          // Awaited, so that the turn also covers a chooser that the result opens.
          await take(result);
        },
        () => {
          arrived();
          // Codes gather here until the next scan empties the list, so 111 and then 222 are named
          // together as "111, 222".
          notAdded.push(code);
          setError(t('billing.scan.notAdded', { code: notAdded.join(', ') }));
        },
      );
    }

    return {
      scan,
      pickArticle(article: NamedArticle, pair?: NamedPair) {
        dialogs.show(null);
        setError(null);
        void inTurn(() => {
          noteArticle(article);
          return pair ? addPair(pair) : chooseSize(article.articleId);
        });
      },
      pickAddOn({ articleId, variants }: AddOn) {
        // With a single variant there is nothing to choose, and the size chooser is skipped.
        const only = variants.length === 1 ? variants[0] : undefined;
        setError(null);
        void inTurn(() => (only ? addPair({ articleId, ...only }) : chooseSize(articleId)));
      },
      lastScan(): LastScan {
        const { asked, tried } = ofThisBill();
        // The colour counts only if the tried pair is of the article asked for last: after trying
        // article A and asking for B, A's colour is left out.
        return tried && tried.articleId === asked.articleId ? { ...asked, colour: tried.colour } : asked;
      },
      goOn,
      clearError: () => setError(null),
    };
  }, [store, dialogs, onTheWay]);

  return { ...actions, error, onTheWay };
}
