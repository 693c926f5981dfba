/*
 * Checks a collection's queries, sums, writes and restoring against a real SQLite database in
 * memory. `withShoes` gives every check a fresh database in which two shops hold the same three
 * records, so that a call reaching into the other shop's records can show up.
 */
import { expect, it } from 'vitest';
import { readBooks, recordsIn } from '#testing/readBooks.ts';
import { collection } from './collection.ts';
import { Database, type Scope } from './database.ts';
import type { Query } from './query.ts';
import { replaceShopRecords } from './shopDump.ts';

interface Shoe {
  id: string;
  name: string;
  price: number;
  sold: boolean;
  rack?: string | null;
  makerPhone?: string;
  tags: string[];
}

/**
 * One index of each form, a field, an `order` and a group, so the SQL for all three runs when the
 * tables are created.
 */
const shoes = collection<Shoe>('shoes', { indexes: ['rack', { order: 'name' }, ['sold', 'price']] });
/**
 * Saved as c, a, b, so the order of saving differs from that of the ids. The rack is null in a and
 * absent in b, and queries must treat both alike.
 */
const SHOES: Shoe[] = [
  { id: 'c', name: 'derby 50% off', price: 900, sold: true, rack: 'A', tags: ['men'], makerPhone: '9847033333' },
  { id: 'a', name: 'Oxford', price: 1000, sold: false, rack: null, tags: ['men', 'formal'] },
  { id: 'b', name: "Kids' Derby सफ\u093cेद", price: 900, sold: false, tags: [] },
];

function withShoes(check: (shop: Scope, other: Scope) => void): void {
  const db = new Database(':memory:');
  const [shop, other] = [
    { db, id: 'one' },
    { db, id: 'two' },
  ];
  // Records can only be read and written inside a transaction, so the check runs in it too. A
  // failed expectation rolls back and is thrown on.
  db.transaction(() => {
    for (const shoe of SHOES) for (const scope of [shop, other]) shoes.insert(scope, shoe);
    check(shop, other);
  });
}

// The text holds the expected ids in order. Names sort without regard to case: by price and name
// descending the list is a, b, c, so offset 1 gives b. A condition that is `undefined` filters
// nothing, while an empty `in` matches nothing.
it.each<[Query<Shoe>, string]>([
  [{ where: { name: undefined, price: { from: undefined } } }, 'cab'],
  [{ where: { sold: false, price: { above: 900, to: 1000 } } }, 'a'],
  [{ where: { rack: null } }, 'ab'],
  [{ where: { rack: { not: 'A' } } }, 'ab'],
  [{ where: { id: { in: [] } } }, ''],
  [{ where: { price: { in: [900] } }, newestFirst: true }, 'bc'],
  [{ where: { tags: { has: 'formal' }, name: { sameText: 'OXFORD' } } }, 'a'],
  [{ where: { name: { sameText: 'Derby ५0% OFF' } } }, 'c'],
  [{ search: { text: " DERBY  kids'", in: ['name', 'rack'] } }, 'b'],
  [{ search: { text: '%', in: ['name'] } }, 'c'],
  [{ search: { text: 'सफेद', in: ['name'] }, orderBy: 'name' }, 'b'],
  [{ search: { text: 'सफ\u093cेद', in: ['name'] } }, 'b'],
  [{ search: { text: '+91 98470-33333', in: ['name', 'makerPhone'] } }, 'c'],
  [{ orderBy: 'name' }, 'cba'],
  [{ search: { text: 'O', in: ['rack', 'name'] }, orderBy: 'name' }, 'ac'],
  [{ orderBy: ['-price', '-name'], offset: 1, limit: 1 }, 'b'],
])('lists %j', (query, ids) => {
  withShoes((shop) =>
    expect(
      shoes
        .list(shop, query)
        .map(({ id }) => id)
        .join(''),
    ).toBe(ids),
  );
});

it('sums, and keeps the order of saving through an update', () => {
  withShoes((shop) => {
    // The update rewrites the row in place, so c still comes first on the page, and its name
    // stays.
    shoes.update(shop, 'c', { price: 1, name: undefined });
    expect(shoes.page(shop, { page: 1, limit: 1 })).toEqual({ rows: [{ ...SHOES[0], price: 1 }], total: 3 });
    // The null and the absent rack form one group: 1000 + 900 = 1900.
    for (const where of [{}, { price: { above: 0 } }])
      expect(shoes.sumBy(shop, 'price', ['rack'], { where })).toEqual([
        { rack: null, total: 1900, count: 2 },
        { rack: 'A', total: 1, count: 1 },
      ]);
    expect(shoes.distinct(shop, 'rack')).toEqual(['A']);
    expect(() => shoes.insert(shop, shoes.get(shop, 'a'))).toThrow('ID_CONFLICT');
    // With its only condition undefined, the call would otherwise delete all records of the shop.
    expect(() => shoes.removeWhere(shop, { name: undefined })).toThrow('No condition');
  });
});

it("clears and restores one shop's records and no other's", () => {
  withShoes((shop, other) => {
    const books = readBooks(shop);
    // Collections named in the third argument keep their records; the next call names none and
    // clears them.
    replaceShopRecords(shop, [], [shoes]);
    expect(shoes.count(shop)).toBe(3);
    replaceShopRecords(shop, []);
    expect([shoes.count(shop), shoes.count(other)]).toEqual([0, 3]);
    replaceShopRecords(shop, recordsIn(books));
    expect(shoes.list(shop)).toEqual(SHOES);
  });
});
