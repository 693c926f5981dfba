import type { SalePreview, SaleRequest } from '@mirvo/domain/api/sales.ts';
import type { Shop } from '@mirvo/domain/api/shop.ts';
import type { OfferTerms } from '@mirvo/domain/offerTerms.ts';
import { pricingSettingsOf } from '@mirvo/domain/salePricing.ts';
import { useQuery } from '@tanstack/react-query';
import { useEffect, useEffectEvent, useMemo, useState } from 'react';
import { type BillCart, cartSignature } from '#cart/cart.ts';
import { type BillPreview, fromServerPreview, priceCartLocally } from '#cart/pricing.ts';
import { buildSaleRequest } from '#cart/saleRequest.ts';
import { readOfflineCatalogue } from '#offline/catalogue.ts';
import { isNetworkError } from '#platform/apiError.ts';
import { sessionStore } from '#platform/session.ts';
import { previewSale, runningOffersQuery } from '../api.ts';

/** A burst of scans costs one request. */
const QUIET_MS = 300;
const NO_OFFERS: OfferTerms[] = [];

export interface Pricing {
  /** The cart on screen, priced. */
  bill: BillPreview;
  /** The server has yet to answer for this cart; the device's own price shows meanwhile. */
  pending: boolean;
  /** The server refused to price this cart. */
  error: unknown;
  priceOf: (cart: BillCart) => BillPreview;
  localPriceOf: (cart: BillCart) => BillPreview;
  requestOf: (cart: BillCart) => SaleRequest;
}

const priceKey = (cart: BillCart) => cart.id + cartSignature(cart);

function useRunningOffers(online: boolean): OfferTerms[] {
  const running = useQuery({ ...runningOffersQuery, enabled: online }).data;
  const [stored, setStored] = useState(NO_OFFERS);
  useEffect(() => {
    readOfflineCatalogue().then(
      (catalogue) => setStored(catalogue?.offers ?? NO_OFFERS),
      () => undefined,
    );
  }, [online]);
  return running ?? stored;
}

/** The device prices every change at once; the server's answer replaces that price while it fits the cart. */
export function usePricing(cart: BillCart, shop: Shop | null, online: boolean): Pricing {
  const settings = useMemo(() => pricingSettingsOf(shop), [shop]);
  const offers = useRunningOffers(online);
  const [answer, setAnswer] = useState<{ key: string; preview: SalePreview } | null>(null);
  const [settled, setSettled] = useState<{ question: object; error: unknown } | null>(null);

  const pricers = useMemo(() => {
    const localPriceOf = (priced: BillCart) => priceCartLocally(priced, settings, offers);
    return {
      localPriceOf,
      priceOf: (priced: BillCart) =>
        online && answer?.key === priceKey(priced) && answer.preview.lines.length === priced.items.length
          ? fromServerPreview(answer.preview, priced, settings)
          : localPriceOf(priced),
      requestOf: (sent: BillCart) =>
        buildSaleRequest(sent, settings.secondsDiscountBp, sessionStore.getState().staff?.id ?? null),
    };
  }, [settings, offers, online, answer]);

  // A new object whenever the server must be asked afresh. Pay is off from that very render on.
  const key = online && cart.items.length > 0 ? priceKey(cart) : null;
  const question = useMemo(() => (key === null ? null : { key, settings }), [key, settings]);
  const ask = useEffectEvent(() => previewSale(pricers.requestOf(cart)));

  useEffect(() => {
    if (!question) return;
    let outdated = false;
    const timer = setTimeout(async () => {
      try {
        const preview = await ask();
        if (outdated) return;
        setAnswer({ key: question.key, preview });
        setSettled({ question, error: null });
      } catch (error) {
        // Without a network the device's own price stands.
        if (!outdated) setSettled({ question, error: isNetworkError(error) ? null : error });
      }
    }, QUIET_MS);
    return () => {
      outdated = true;
      clearTimeout(timer);
    };
  }, [question]);

  const bill = useMemo(() => pricers.priceOf(cart), [pricers, cart]);
  const outcome = settled?.question === question ? settled : null;
  return { ...pricers, bill, pending: question !== null && !outcome, error: outcome?.error ?? null };
}
