import { randomUUID } from 'node:crypto';
import type { FamilyMember } from '@mirvo/domain/api/family.ts';
import type { CatalogMasters } from '@mirvo/domain/api/masters.ts';
import type { LostSale } from '@mirvo/domain/api/sales.ts';
import type { School, SchoolBooking } from '@mirvo/domain/api/schools.ts';
import type { SpecialOrderView } from '@mirvo/domain/api/specialOrders.ts';
import { daysAgoIst, istDatePlusDays } from '@mirvo/domain/dates.ts';
import { expect, test } from 'vitest';
import { moneyBalances } from '#core/dayBook.ts';
import { invoiceLines } from '#sales/records.ts';
import { bookExchange, returnOf } from '#testing/afterSales.ts';
import { failureOf } from '#testing/apiClient.ts';
import { addArticle, addCustomer, sell } from '#testing/arrange.ts';
import { testServer } from '#testing/testServer.ts';
import { grownSize } from './family.ts';
import { wantedStock } from './wantedStock.ts';

const server = testServer();

const cash = (amount: number) => [{ mode: 'CASH' as const, amount }];
const codeOf = async (attempt: Promise<unknown>) => (await failureOf(attempt)).code;

test.each([
  ['9C', 6, '10C'],
  ['13C', 7, '1'],
  ['12C', 13, '1'],
  ['3', 60, '6'],
  ['XL', 6, null],
])('size %s after %i months is likely %s', (size, months, grown) => {
  expect(grownSize(size, months)).toBe(grown);
});

test('a child is due from the last measurement or pair, until reminded', async () => {
  const shop = await server.openShop();
  const { id: customerId } = await addCustomer(shop);
  const child = { customerId, isChild: true, sizeUk: '9c', measuredOn: daysAgoIst(220) };
  const [ishan, meera] = await Promise.all(
    ['Ishan', 'Meera'].map((name) => shop.post<FamilyMember>('/crm/family', { ...child, name })),
  );
  await sell(shop, [{ ...(await addArticle(shop)).pair(), familyMemberId: meera?.id }], { customerId });
  const edited = await shop.put(`/crm/family/${ishan?.id}`, { name: 'Ishaan', isChild: true });
  expect(edited).toMatchObject({ sizeUk: '9C', history: [{ size: '9C' }] });
  expect(await shop.get('/crm/kids-due')).toMatchObject({
    rows: [{ name: 'Ishaan', monthsSince: 7, suggestedSize: '10C' }],
  });

  await shop.post(`/crm/kids-due/${ishan?.id}/reminded`);
  expect(await shop.get('/crm/kids-due')).toMatchObject({ rows: [] });
  expect(await shop.get('/crm/kids-due', { all: 1 })).toMatchObject({ rows: [{ remindedRecently: true }] });
  expect(await codeOf(shop.post('/crm/family', { ...child, name: 'Unborn', dob: istDatePlusDays(1) }))).toBe(
    'DOB_INVALID',
  );
});

test('a child who has been sold a larger pair since the measurement is reminded from that size', async () => {
  const shop = await server.openShop();
  const { id: customerId } = await addCustomer(shop);
  const child = { customerId, isChild: true, name: 'Meera', sizeUk: '9C', measuredOn: daysAgoIst(700) };
  const { id: familyMemberId } = await shop.post<FamilyMember>('/crm/family', child);
  for (const size of ['11C', 'FREE']) {
    const pair = (await addArticle(shop, { sizes: [size] })).pair();
    await sell(shop, [{ ...pair, familyMemberId }], { customerId });
  }
  server.inShop(shop, (books) => {
    for (const line of invoiceLines.list(books)) invoiceLines.put(books, { ...line, date: daysAgoIst(220) });
  });
  expect(await shop.get('/crm/kids-due')).toMatchObject({ rows: [{ sizeUk: '11C', suggestedSize: '12C' }] });
  expect(await shop.get('/crm/family', { customerId })).toMatchObject([
    { sizeUk: '11C', measuredOn: daysAgoIst(220), history: [{ size: '9C' }] },
  ]);
  // A date alone measures the size that the card shows.
  const measured = await shop.put(`/crm/family/${familyMemberId}`, { name: 'Meera', measuredOn: daysAgoIst(1) });
  expect(measured).toMatchObject({ sizeUk: '11C', history: [{}, { size: '11C' }] });
});

test('a size is back only for those who asked for a pair that is now in stock', async () => {
  const shop = await server.openShop();
  const shoe = await addArticle(shop, { name: 'Brogue', colours: [{ name: 'Black' }, { name: 'Tan' }], stock: 0 });
  const derby = await addArticle(shop, { name: 'Derby' });
  const note = (customerName: string, asked: object) =>
    shop.post('/lost-sales', {
      reason: 'NO_SIZE',
      wantsAlert: true,
      customerPhone: '9876500001',
      customerName,
      ...asked,
    });
  await note('Exact', { variantId: shoe.pair('8').variantId });
  const [exact] = await shop.get<LostSale[]>('/lost-sales');
  await note('In words', { articleText: 'brogue', colour: 'काला', size: '8' });
  await note('Other size', { articleId: shoe.id, size: '9' });
  await note('In other words', { articleText: 'Black, brogue 8', size: '8' });
  await note('Another colour in words', { articleText: 'Tan brogue', size: '8' });
  await note('Size only', { size: '8' });
  await note('Colour only', { articleText: 'Black', size: '8' });
  await note('A size that is in the number', { articleText: 'brogue 10' });
  await note('A colour that is out', { articleId: derby.id, size: '8' });
  const setStock = ({ variantId }: { variantId: string }, qty: number) =>
    shop.post('/stock/set', { reason: 'OPENING', cells: [{ variantId, qty }] });
  await setStock(shoe.pair('8'), 2);

  expect(await shop.get('/lost-sales/size-back')).toMatchObject([
    { customerName: 'In other words', cameIn: [{ articleNo: shoe.articleNo }] },
    { customerName: 'In words' },
    { customerName: 'Exact', inStock: 2 },
  ]);
  expect(await shop.get('/lost-sales/summary')).toMatchObject({
    total: 9,
    bySize: [{ size: '8', count: 7 }, { size: '9' }],
    byArticle: [{ count: 2, sizes: { 8: 1, 9: 1 } }, ...Array.from({ length: 6 }, () => ({ count: 1 }))],
  });
  await shop.post(`/lost-sales/${exact?.id}/close`);
  expect(await codeOf(shop.post(`/lost-sales/${exact?.id}/informed`))).toBe('LOST_SALE_CLOSED');
  expect(await codeOf(note('Nothing', {}))).toBe('LOST_SALE_EMPTY');

  await setStock(derby.pair('9'), 0);
  await note('Another colour than was there', { articleId: derby.id, reason: 'NO_COLOUR' });
  await setStock(derby.pair('8'), 9);
  await setStock(derby.pair('9'), 9);
  expect(await shop.get('/lost-sales/size-back')).toMatchObject([
    { customerName: 'A colour that is out' },
    { customerName: 'In other words' },
    { customerName: 'In words' },
  ]);
});

test('a wish in words finds the pairs that it means, however it is written', async () => {
  const shop = await server.openShop();
  const { id: brandId } = await shop.post<{ id: string }>('/catalog/brands', { name: 'Darbari' });
  const shoe = { brandId, gender: 'MEN' as const, stock: 1 };
  await addArticle(shop, {
    ...shoe,
    articleNo: 'D-101',
    name: 'Loafer',
    colours: [{ name: 'Black' }, { name: 'Tan' }],
  });
  await addArticle(shop, {
    ...shoe,
    articleNo: '810',
    name: 'चप्पल',
    colours: [{ name: 'Standard' }, { name: 'काला' }],
  });
  const found = (articleText: string, fields: object = {}) =>
    server.inShop(shop, (books) =>
      [...wantedStock(books)({ articleText, ...fields })].map(({ colour, size }) => `${colour} ${size}`),
    );
  for (const wish of [
    'Loafers, black, size 8',
    '8 no. (black) D101',
    'loafer in black/8',
    'gents काला loafer UK-8',
    "men's black loafers no.8",
  ])
    expect(found(wish), wish).toEqual(['Black 8']);
  expect(found('काली चप्पल 9')).toEqual(['काला 9']);
  expect(found('Darbari tan', { size: '9' })).toEqual(['Tan 9']);
  expect(found('loafer', { size: 'UK 8', colour: 'काला' })).toEqual(['Black 8']);
  const { scales } = await shop.get<CatalogMasters>('/catalog/masters');
  const sizeScaleId = scales.find(({ fit }) => fit === 'MEN')?.id;
  await addArticle(shop, { name: 'Gola for men', sizeScaleId, sizes: ['12'], stock: 1 });
  const school = await addArticle(shop, { name: 'Gola', gender: 'BOYS', sizes: ['12C', '13C'], stock: 1 });
  expect(found('kids gola')).toEqual(['Black 12C', 'Black 13C']);
  for (const fields of [
    { articleId: school.id, size: '12' },
    { articleText: 'boys gola', size: '12' },
  ])
    expect(found('gola no.12', fields)).toEqual(['Black 12C']);
  expect([found('kids gola no.12'), found('gola no.12')]).toEqual([['Black 12C'], ['Black 12']]);
  for (const wish of ['ladies loafer 8', 'loafer 10', 'Size 8', 'black']) expect(found(wish), wish).toEqual([]);
});

test('an order moves only forwards, an edit clears what it leaves out, and a spent advance is not refunded', async () => {
  const shop = await server.openShop();
  const { id: customerId } = await addCustomer(shop);
  const id = randomUUID();
  const at = (step: string, body: object = {}) => shop.post(`/special-orders/${id}/${step}`, body);
  await shop.post('/special-orders', {
    id,
    customerId,
    articleText: 'Red loafer',
    price: 2000_00,
    note: 'Soft',
    expectedDate: istDatePlusDays(7),
    advance: cash(1000_00),
  });
  await at('advances', { id: randomUUID(), payments: cash(500_00) });

  expect(await shop.put(`/special-orders/${id}`, { qty: 2, price: 2000_00 })).toMatchObject({
    order: { note: null, expectedDate: null, balance: 2500_00 },
  });
  expect(await codeOf(at('deliver'))).toBe('ORDER_STATUS_INVALID');
  await sell(shop, [(await addArticle(shop)).pair()], { customerId, payments: [{ mode: 'ADVANCE', amount: 1000_00 }] });
  expect(await codeOf(at('cancel', { reason: 'Not made', refund: cash(500_01) }))).toBe('REFUND_EXCEEDS_BALANCE');
  await at('cancel', { reason: 'Not made', refund: cash(200_00) });
  expect(await shop.get(`/special-orders/${id}`)).toMatchObject({
    advanceKept: 300_00,
    customerAdvanceBalance: 300_00,
  });
  expect(await codeOf(at('arrived'))).toBe('ORDER_CLOSED');
  expect(server.inShop(shop, (books) => moneyBalances(books).CASH)).toBe(1300_00);
});

test('the balance of an order is what its bill will ask for, also when its advance was spent elsewhere', async () => {
  const shop = await server.openShop({ settings: { retailPriceInclusive: false } });
  const [shoe, { id: customerId }] = [await addArticle(shop), await addCustomer(shop)];
  const order = async (size: string) => {
    const { variantId } = shoe.pair(size);
    const request = { id: randomUUID(), customerId, variantId, price: 1000_00, advance: cash(400_00) };
    return (await shop.post<SpecialOrderView>('/special-orders', request)).order;
  };
  const [first, second] = [await order('7'), await order('9')];
  expect([first.total, first.balance, second.balance]).toEqual([1050_00, 650_00, 650_00]);
  const payments = [
    { mode: 'ADVANCE' as const, amount: 500_00 },
    { mode: 'CASH' as const, amount: 550_00 },
  ];
  await sell(shop, [(await addArticle(shop, { name: 'Sandal' })).pair()], { customerId, payments });
  expect(await shop.get('/special-orders')).toMatchObject({
    rows: [
      { id: second.id, balance: 750_00 },
      { id: first.id, balance: 1050_00 },
    ],
  });
  await shop.post('/customers/refunds', { id: randomUUID(), customerId, account: 'ADVANCE', payments: cash(300_00) });
  const balanceOf = async ({ id }: { id: string }) =>
    (await shop.get<SpecialOrderView>(`/special-orders/${id}`)).order.balance;
  expect([await balanceOf(first), await balanceOf(second)]).toEqual([1050_00, 1050_00]);

  // Once the first is billed, the other has all that the shop holds.
  await shop.post(`/special-orders/${second.id}/advances`, { id: randomUUID(), payments: cash(100_00) });
  await shop.post('/customers/advances', { id: randomUUID(), customerId, payments: cash(600_00) });
  await sell(shop, [shoe.pair('7')], { customerId });
  expect([await balanceOf(first), await balanceOf(second)]).toEqual([0, 350_00]);
  for (const step of ['arrived', 'deliver']) await shop.post(`/special-orders/${first.id}/${step}`);
  expect(await balanceOf(second)).toBe(350_00);
});

test('whoever waits for a pair is told that it has come, and what is left to pay until it is billed', async () => {
  const shop = await server.openShop();
  const shoe = await addArticle(shop, { stock: 9 });
  async function order(fields: object = {}) {
    const { id: customerId } = await addCustomer(shop);
    const request = { id: randomUUID(), customerId, articleText: 'Red loafer', price: 1000_00, ...fields };
    const { order } = await shop.post<SpecialOrderView>('/special-orders', request);
    const at = (step: string) => shop.post<SpecialOrderView>(`/special-orders/${order.id}/${step}`);
    return { customerId, at, told: async (step: string) => (await at(step)).messageParams?.params.balance };
  }
  const spend = [{ mode: 'ADVANCE' as const, amount: 300_00 }, ...cash(700_00)];

  const advanced = await order({ advance: cash(300_00) });
  // A chappal for the child.
  await sell(shop, [shoe.pair()], { customerId: advanced.customerId });
  expect(await advanced.told('arrived')).toBe('₹700.00');
  await sell(shop, [shoe.pair()], { customerId: advanced.customerId, payments: spend });
  expect(await advanced.told('informed')).toBe('');

  const billedFirst = await order({ advance: cash(300_00) });
  await sell(shop, [shoe.pair()], { customerId: billedFirst.customerId, payments: spend });
  expect(await billedFirst.told('arrived')).toBe('');

  // The first of two pairs to come took the advance of both.
  const first = await order({ advance: cash(150_00) });
  const second = await order({ customerId: first.customerId, advance: cash(150_00) });
  await first.at('arrived');
  await sell(shop, [shoe.pair()], { customerId: first.customerId, payments: spend });
  await first.at('deliver');
  expect(await second.told('arrived')).toBe('₹1,000.00');

  const exact = await order({ variantId: shoe.pair('8').variantId });
  await sell(shop, [shoe.pair('9')], { customerId: exact.customerId });
  expect(await exact.told('arrived')).toBe('₹1,000.00');
  await sell(shop, [shoe.pair('8')], { customerId: exact.customerId });
  expect(await exact.told('informed')).toBe('');

  const silent = await order();
  await shop.put(`/customers/${silent.customerId}`, { whatsappOptIn: false });
  expect(await silent.at('arrived')).toMatchObject({ order: { informedOn: null } });

  // Money that was given on the customer's own page.
  const ahead = await order();
  await shop.post('/customers/advances', { id: randomUUID(), customerId: ahead.customerId, payments: cash(900_00) });
  expect(await ahead.told('arrived')).toBe('₹100.00');

  // The wrong size was given back, and the right one is on order.
  const { id: customerId } = await addCustomer(shop);
  const returned = await sell(shop, [shoe.pair('7')], { customerId });
  await bookExchange(shop, returnOf(returned, {}, { settle: 'CREDIT' }));
  const request = { id: randomUUID(), customerId, articleText: 'Oxford 10', price: 1200_00 };
  expect(await shop.post('/special-orders', request)).toMatchObject({ order: { balance: 200_00 } });
});

test('bookings count against stock size by size, and the order sheet hides costs from those without the right', async () => {
  const shop = await server.openShop();
  const article = await addArticle(shop, { stock: 2 });
  const { school } = await shop.post<{ school: School }>('/schools', { name: 'St Mary', classes: ['1', '2'] });
  const at = `/schools/${school.id}`;
  const shoe = await shop.post<{ id: string }>(`${at}/shoes`, { articleId: article.id, colour: 'Black' });
  const booking = { className: '1', schoolShoeId: shoe.id, season: '2027' };
  const pupil = (fields: object) =>
    shop.post<SchoolBooking>(`${at}/bookings`, { ...booking, id: randomUUID(), size: '7', ...fields });

  const wholeClass = { ...booking, id: randomUUID(), sizes: { 7: 4, 8: 1, 9: 0 } };
  await shop.post(`${at}/bookings/class`, wholeClass);
  expect(await shop.post(`${at}/bookings/class`, wholeClass)).toEqual({ pairs: 5 });
  const booked = await pupil({ parentPhone: '9876500001', advance: cash(300_00) });
  expect(await shop.get('/schools/season-plan')).toMatchObject({ booked: 6, shortfall: 3 });
  expect(await shop.get(`${at}/demand`, { season: '2026' })).toMatchObject({ shoes: [] });
  expect(await shop.get(`${at}/order-sheet`)).toMatchObject({
    lines: [{ sizes: [{ size: '7', qty: 3 }] }],
    value: 1500_00,
  });
  expect(JSON.stringify(await (await shop.addStaff('CASHIER')).get(`${at}/order-sheet`))).not.toMatch(/cost|value/);

  // The first school's bookings have the two pairs in stock.
  const other = await shop.post<{ school: School }>('/schools', { name: 'Holy Cross', classes: ['1'] });
  const sameShoe = await shop.post<{ id: string }>(`/schools/${other.school.id}/shoes`, {
    articleId: article.id,
    colour: 'Black',
  });
  await shop.post(`/schools/${other.school.id}/bookings/class`, {
    ...wholeClass,
    id: randomUUID(),
    schoolShoeId: sameShoe.id,
    sizes: { 7: 2, 8: 2 },
  });
  expect(await shop.get(`/schools/${other.school.id}/demand`)).toMatchObject({ booked: 4, shortfall: 3 });
  expect(await shop.get(`${at}/demand`)).toMatchObject({ booked: 6, shortfall: 3 });
  expect(await shop.get('/schools/season-plan')).toMatchObject({ booked: 10, shortfall: 6 });

  expect(await codeOf(pupil({ advance: cash(1), parentPhone: '98765' }))).toBe('PHONE_REQUIRED');
  expect(await codeOf(pupil({ className: '3' }))).toBe('SCHOOL_CLASS_UNKNOWN');
  expect(await codeOf(pupil({ size: '12' }))).toBe('SIZE_INVALID');
  expect((await shop.send('DELETE', `/schools/shoes/${shoe.id}`)).status).toBe(409);
  await shop.post(`/schools/bookings/${booked.id}/cancel`, { reason: 'Left', refund: cash(300_00) });
  expect(await codeOf(shop.post(`/schools/bookings/${booked.id}/deliver`))).toBe('BOOKING_CLOSED');
  expect(server.inShop(shop, (books) => moneyBalances(books).CASH)).toBe(0);
});
