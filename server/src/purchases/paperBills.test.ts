import { randomUUID } from 'node:crypto';
import type { PurchaseDetailView } from '@mirvo/domain/api/purchases.ts';
import { expect, test } from 'vitest';
import { loadedDice } from '#demo/dice.ts';
import { testServer } from '#testing/testServer.ts';
import { arrangePurchasing } from './testPurchases.ts';

const server = testServer();

const SIZES = ['7', '8', '9'];

/** To the nearest paisa. */
const part = (amount: number, of: number, whole: number) => Math.floor((2 * amount * of + whole) / (2 * whole));
const percent = (amount: number, bp: number) => part(amount, bp, 10_000);
const bySize = (pairs: number[]) => Object.fromEntries(pairs.map((count, index) => [SIZES[index], count]));
const add = (amounts: number[]) => amounts.reduce((sum, amount) => sum + amount, 0);

interface PaperLine {
  pairs: number[];
  rate: number;
  discountBp: number;
  gstRateBp: number | undefined;
}

/** What a person works out: line by line, then rate by rate. */
function paperTotal(lines: PaperLine[], billDiscount: number, charges: number, chargesBp: number, igst: boolean) {
  const after = lines.map(({ pairs, rate, discountBp, gstRateBp }) => {
    const gross = add(pairs) * rate;
    return { value: gross - percent(gross, discountBp), price: rate - percent(rate, discountBp), gstRateBp };
  });
  const value = add(after.map((line) => line.value));
  const rated = after.map((line) => {
    const price = line.price - part(line.price, billDiscount, value);
    return { ...line, rateBp: line.gstRateBp ?? (price > 2500_00 ? 1800 : 500) };
  });
  const rates = [...new Set(rated.map((line) => line.rateBp))];
  const taxed = new Map([[chargesBp, charges]]);
  let discountLeft = billDiscount;
  rates.forEach((rateBp, index) => {
    const ofRate = add(rated.filter((line) => line.rateBp === rateBp).map((line) => line.value));
    const discount = index === rates.length - 1 ? discountLeft : part(ofRate, billDiscount, value);
    discountLeft -= discount;
    taxed.set(rateBp, (taxed.get(rateBp) ?? 0) + ofRate - discount);
  });
  const gst = Array.from(taxed, ([rateBp, taxable]) =>
    igst ? percent(taxable, rateBp) : 2 * percent(taxable, rateBp / 2),
  );
  return add([...taxed.values(), ...gst]);
}

test("a hundred suppliers' bills come to the total of their paper, are paid by it, and come to nothing when all goes back", async () => {
  const shop = await server.openShop();
  const { roll, pick, chance } = loadedDice(56);
  const near = await arrangePurchasing(shop, { gstin: '32AAAAA0000A1Z5' });
  const far = await arrangePurchasing(shop, { gstin: '09AAAAA0000A1Z5' });

  for (let bill = 1; bill <= 100; bill++) {
    const { shoe, supplier, line, buy } = pick([near, far]);
    const lines = ['Black', 'Tan', 'Blue', 'Red'].slice(0, pick([1, 2, 3, 4])).map((colour) => ({
      colour,
      pairs: SIZES.map(() => Math.floor(roll() * 7) + 1),
      rate: pick([385_00, 2499_99, 2777_78, Math.round(roll() * 4000_00) + 1]),
      discountBp: pick([0, 0, 1000, 333, 1250]),
      gstRateBp: chance(0.3) ? pick([0, 1200, 1800]) : undefined,
    }));
    const billDiscount = pick([0, 100_00, 137_51]);
    const freight = pick([0, 121_00, 90_45]);
    const chargesGstBp = pick([0, 500, 1800]);
    const exact = paperTotal(lines, billDiscount, freight, chargesGstBp, supplier === far.supplier);
    const total = chance(0.5) ? Math.round(exact / 100) * 100 : exact;

    const { purchase, balance } = await buy({
      lines: lines.map(({ pairs, ...more }) => line(bySize(pairs), more)),
      billDiscount,
      freight,
      chargesGstBp,
      roundOff: total - exact,
      payments: [{ mode: 'BANK', amount: total }],
    });
    expect([purchase.total, balance], `bill ${bill}: ${JSON.stringify(lines)}`).toEqual([total, 0]);

    if (bill % 4 > 0) continue;
    for (const { colour, pairs } of lines)
      await shop.post('/purchase-returns', {
        id: randomUUID(),
        purchaseId: purchase.id,
        lines: [{ articleId: shoe.id, colour, sizes: bySize(pairs) }],
      });
    const back = (await shop.get<PurchaseDetailView>(`/purchases/${purchase.id}`)).purchase;
    expect(back).toMatchObject({
      returnedAmount: total - freight - (purchase.total == null ? 0 : purchase.chargesGst),
    });
  }
});
