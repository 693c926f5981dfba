/*
 * Runs the stock, cash and customer journals together against a test server, since one document
 * writes to all three and must be undone in all three. It also checks who may book on a closed or
 * coming day, and how document numbers run across financial years. Each test opens a shop of its
 * own.
 */
import { addDays } from '@mirvo/domain/dates.ts';
import { expect, it } from 'vitest';
import { defaultLocation } from '#masters/records.ts';
import { testServer } from '#testing/testServer.ts';
import { bookPayments, moneyBalances, reversePayments } from './dayBook.ts';
import { customerLedger } from './ledgers.ts';
import { takeNumber } from './numbering.ts';
import type { ShopContext } from './shopContext.ts';
import { moveStock, reverseStock, stockAt } from './stockJournal.ts';

const server = testServer();
const ITEM = { articleId: 'a', variantId: 'v', articleNo: 'A1', colour: 'Black', size: '8' };
const PURCHASE = { refType: 'purchase', refId: 'p' };
const BILL = { refType: 'invoice', refId: 'b' };

/**
 * Without a date the line falls on the context's own today, which the closed-day test relies on
 * when it moves the context with `at`.
 */
function takeCash(shop: ShopContext, date?: string) {
  return bookPayments(
    shop,
    { ...BILL, date },
    { direction: 'IN', category: 'SALE', payments: [{ mode: 'CASH', amount: 700 }] },
  );
}

it('undoes a document in all three journals, and only once', async () => {
  server.inShop(await server.openShop(), (shop) => {
    const books = () => [
      stockAt(shop, 'v', defaultLocation(shop).id),
      moneyBalances(shop).CASH,
      customerLedger.balances(shop, 'c').UDHAAR,
    ];
    moveStock(shop, PURCHASE, [{ ...ITEM, type: 'PURCHASE', qty: 5 }]);
    moveStock(shop, BILL, [{ ...ITEM, type: 'SALE', qty: -2 }]);
    takeCash(shop);
    customerLedger.post(shop, BILL, { partyId: 'c', account: 'UDHAAR', type: 'SALE_CREDIT', amount: 300 });
    expect(books()).toEqual([3, 700, 300]);
    // Five pairs came in and two were sold, so only 3 of the 5 are left to give back until the
    // bill is reversed.
    expect(() => reverseStock(shop, PURCHASE, 'PURCHASE_RETURN')).toThrow(
      expect.objectContaining({
        code: 'STOCK_SHORT',
        details: expect.objectContaining({ articleNo: 'A1', size: '8', location: 'Shop', available: 3, wanted: 5 }),
      }),
    );

    // The second round finds no standing lines, as the originals are reversed and the reversals do
    // not count, so the balances stay at 5, 0 and 0.
    for (let times = 0; times < 2; times++) {
      reverseStock(shop, BILL, 'SALE_CANCEL');
      reversePayments(shop, BILL);
      customerLedger.reverse(shop, BILL, 'CANCEL_REVERSAL');
      expect(books()).toEqual([5, 0, 0]);
    }
    // Reversal adds a line and removes none, so both stay in the statement, and a second -300
    // would show here.
    expect(customerLedger.statement(shop, 'c').map(({ amount }) => amount)).toEqual([300, -300]);
  });
});

it("opens a closed day's book to the owner only, and a coming day's to nobody", async () => {
  const owner = await server.openShop();
  const cashier = await owner.addStaff('CASHIER');
  server.inShop(owner, (shop) => {
    const yesterday = addDays(shop.today, -1);
    shop.saveProfile({ lastDayClosed: yesterday });
    expect(takeCash(shop, yesterday)).toHaveLength(1);
    // The check for a coming day is made before the lock and has no exception for the owner.
    expect(() => takeCash(shop, addDays(shop.today, 1))).toThrow('DATE_IN_FUTURE');
    expect(() => takeCash(shop.at(yesterday, '18:00', cashier.staff))).toThrow('DAY_CLOSED');
    expect(takeCash(shop.at(shop.today, '00:10', cashier.staff))).toMatchObject([
      { date: shop.today, staffName: cashier.staff.name },
    ]);
  });
});

it('numbers each series within its financial year', async () => {
  server.inShop(await server.openShop(), (shop) => {
    // The year turns on 1 April. The last date goes back to March after the new series has begun,
    // and still gets 0002 of 25-26.
    const numbers = ['2026-03-31', '2026-04-01', '2026-03-30'].map(
      (date) => takeNumber(shop.at(date), 'C1', { prefix: 'MF' }).number,
    );
    expect(numbers).toEqual(['MF/C1/25-26/0001', 'MF/C1/26-27/0001', 'MF/C1/25-26/0002']);
  });
});
