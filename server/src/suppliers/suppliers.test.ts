import type { Supplier, SupplierDuesReport, SupplierLedgerView } from '@mirvo/domain/api/suppliers.ts';
import { addDays, daysAgoIst, todayIst } from '@mirvo/domain/dates.ts';
import { expect, test } from 'vitest';
import { moneyBalances } from '#core/dayBook.ts';
import { supplierLedger } from '#core/ledgers.ts';
import { testServer } from '#testing/testServer.ts';

const server = testServer();

async function shopWithSupplier() {
  const shop = await server.openShop();
  const supplier = await shop.post<Supplier>('/suppliers', { name: 'Agra Shoe Works' });
  const ledger = () => shop.get<SupplierLedgerView>(`/suppliers/${supplier.id}/ledger`);
  return { shop, supplier, ledger };
}

test('an opening balance replaces the earlier one and stays first in the account', async () => {
  const { shop, supplier, ledger } = await shopWithSupplier();
  await shop.post(`/suppliers/${supplier.id}/opening`, { amount: 5000_00 });
  await shop.post(`/suppliers/${supplier.id}/payments`, { id: 'p', payments: [{ mode: 'CASH', amount: 400_00 }] });
  await shop.post(`/suppliers/${supplier.id}/opening`, { amount: -2500_00 });

  const { entries, balances } = await ledger();
  expect(entries).toMatchObject([
    { type: 'OPENING', amount: -2500_00 },
    { type: 'PAYMENT', amount: -400_00 },
  ]);
  expect(balances?.MONEY).toBe(-2900_00);
  expect(await shop.get('/purchases/dues')).toEqual({
    rows: [],
    totals: { balance: 0, overdue: 0, notDue: 0, advance: 2900_00 },
  });
});

test('a payment sent twice leaves the day book and the account once', async () => {
  const { shop, supplier, ledger } = await shopWithSupplier();
  const request = {
    id: 'p',
    payments: [
      { mode: 'CASH', amount: 300_00 },
      { mode: 'UPI', amount: 200_00 },
    ],
  };
  const pay = () => shop.post(`/suppliers/${supplier.id}/payments`, request);
  expect(await pay()).toEqual(await pay());
  expect((await ledger()).balances?.MONEY).toBe(-500_00);
  expect(server.inShop(shop, (books) => moneyBalances(books))).toMatchObject({ CASH: -300_00, UPI: -200_00 });
});

test('bills age by their due dates; money pays its own bill first, then the one longest due when it came', async () => {
  const { shop, supplier } = await shopWithSupplier();
  server.inShop(shop, (books) => {
    const post = (refId: string, amount: number, daysLate = 0) =>
      supplierLedger.post(
        books,
        { refType: 'purchase', refId, refNo: refId },
        { partyId: supplier.id, account: 'MONEY', type: 'PURCHASE', amount, dueDate: addDays(books.today, -daysLate) },
      );
    post('today', 1000);
    post('30 days', 1000, 30);
    post('31 days', 1000, 31);
    post('91 days', 1000, 91);
    post('today', -400);
    post('on account', -300);
    post('a later bill', 500, 95);
  });
  const { rows, totals } = await shop.get<SupplierDuesReport>('/purchases/dues');
  expect(rows).toMatchObject([
    {
      notDue: 600,
      d1_30: 1000,
      d31_60: 1000,
      d61_90: 0,
      d90: 1200,
      oldestDueDate: daysAgoIst(95),
      nextDueDate: todayIst(),
      bills: [{ open: 500 }, { open: 700 }, { open: 1000 }, { open: 1000 }, { open: 600 }],
    },
  ]);
  expect(totals).toEqual({ balance: 3800, overdue: 3200, notDue: 600, advance: 0 });
});

test('an edit keeps a karigar a karigar, and balances are kept from staff who may not see cost', async () => {
  const shop = await server.openShop();
  const { id } = await shop.post<Supplier>('/suppliers', { name: 'Ramu', kind: 'KARIGAR' });
  await shop.post('/suppliers', { id, name: 'Ramu K', kind: 'SUPPLIER' });
  const keeper = await shop.addStaff('STOCK_KEEPER');
  expect(await keeper.get('/suppliers', { kind: 'KARIGAR' })).toEqual([
    { supplier: expect.objectContaining({ name: 'Ramu K' }), balances: {} },
  ]);
  await expect(keeper.get(`/suppliers/${id}/ledger`)).rejects.toMatchObject({ code: 'FORBIDDEN' });
});
