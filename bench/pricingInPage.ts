import { OFFER_KINDS, type OfferScope, type OfferTerms } from '@mirvo/domain/offerTerms.ts';
import { priceSale, pricingSettingsOf, type SaleLineInput } from '@mirvo/domain/salePricing.ts';

/** The browser's clock is too coarse for one run, so each sample is the mean of several. */
const RUNS_PER_SAMPLE = 20;
const SAMPLES = 25;

const lines = Array.from({ length: 50 }, (_, n): SaleLineInput => {
  const unitPrice = 499_00 + ((n * 7) % 40) * 100_00;
  const groups = { articleId: `article ${n}`, brandId: `brand ${n % 5}`, categoryId: `category ${n % 4}` };
  return {
    variant: { ...groups, kind: 'FOOTWEAR', taxKind: 'FOOTWEAR', hsn: '6403', cost: unitPrice / 2 },
    qty: 1 + (n % 2),
    unitPrice,
    manualDiscount: n % 10 === 0 ? 50_00 : 0,
    seconds: false,
  };
});

function scopeOf(n: number): OfferScope {
  if (n % 3 === 0) return { type: 'ALL' };
  return n % 3 === 1 ? { type: 'BRAND', ids: [`brand ${n % 5}`] } : { type: 'CATEGORY', ids: [`category ${n % 4}`] };
}

/** Every kind in turn, all running. A third cover the whole bill, and a fifth stack. */
const offers = Array.from({ length: 30 }, (_, n): OfferTerms => {
  const kind = OFFER_KINDS[n % OFFER_KINDS.length] ?? 'PERCENT_OFF';
  return {
    id: `offer ${n}`,
    name: `Offer ${n}`,
    kind,
    scope: scopeOf(n),
    comboScope: scopeOf(n + 1),
    valueBp: 500 + n * 50,
    amount: kind === 'FIXED_PRICE' || kind === 'COMBO' ? 2499_00 : 100_00,
    buyQty: 2,
    getQty: 1,
    stackable: n % 5 === 0,
  };
});

/** Milliseconds to price the bill once, for each sample from the very first. */
export function timePricing(): number[] {
  const sale = { lines, offers, billDiscount: 100_00, settings: pricingSettingsOf(null), date: '2026-10-15' };
  return Array.from({ length: SAMPLES }, () => {
    const start = performance.now();
    for (let run = 0; run < RUNS_PER_SAMPLE; run++) priceSale(sale);
    return (performance.now() - start) / RUNS_PER_SAMPLE;
  });
}
