/*
 * Checks that a text finds its record though another keyboard wrote it, with the same letters
 * encoded otherwise or with the digits of another script. The first test plants both spellings of
 * a word in the books, takes a backup, then runs bringToOneForm; expectFound tries every lookup by
 * both spellings after that conversion and again after the restore. The second test converts
 * nothing and depends on the search to match digits across scripts. Each case opens a shop of its
 * own, so a total of 1 counts just what that case has added.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Article } from '@mirvo/domain/api/articles.ts';
import type { Brand } from '@mirvo/domain/api/masters.ts';
import { afterAll, expect, it } from 'vitest';
import { articles, variants } from '#articles/records.ts';
import { customers } from '#customers/records.ts';
import { brands } from '#masters/records.ts';
import { codeOf } from '#testing/apiClient.ts';
import { addArticle, addCustomer, sell, stockOf } from '#testing/arrange.ts';
import { testServer } from '#testing/testServer.ts';
import { bringToOneForm } from './oneForm.ts';

const folder = mkdtempSync(join(tmpdir(), 'mirvo-words-'));
afterAll(() => rmSync(folder, { recursive: true }));
const server = testServer(folder);

/** As two keyboards write it. */
const WORDS = [
  ['चम\u095cा', 'चम\u0921\u093cा'],
  ['\u0928\u093cाजुक', '\u0929ाजुक'],
  ['সম\u09df', 'সম\u09af\u09bc'],
  ['ছ\u09c7\u09beট', 'ছ\u09cbট'],
  ['அ\u0bc6\u0bbe', 'அ\u0bca'],
  ['അവന്\u200d', 'അവ\u0d7b'],
  ['കാല്\u200d', 'കാ\u0d7d'],
  ['ജെ\u0d7b്റ്സ്', 'ജെന്റ്സ്'],
  ['ജെന്\u200dറ്സ് ബ്ര\u0d4cണ്\u200d ഷൂസ്\u200c', 'ജെന്റ്സ് ബ്ര\u0d57ൺ ഷൂസ്'],
  ['पा\u0945लिश', 'प\u0949लिश'],
  ['க\u0bc6\u0bb3தம்', 'க\u0bccதம்'],
] as const;

it.each(WORDS)('knows "%s" by "%s", also in older books and backups', async (stored, other) => {
  const shop = await server.openShop();
  const shoe = await addArticle(shop, { colours: [{ name: 'Black' }, { name: 'Red' }] });
  const customer = await addCustomer(shop);
  const brand = await shop.post<Brand>('/catalog/brands', { name: 'Trek' });
  // One article gets both spellings: Red takes the stored one, Black the other. Colours and
  // variants are renamed by the same rule, so each variant stays with its colour.
  const spelt = (colour: string) => (colour === 'Red' ? stored : other);
  // Written straight to the collections, because readBody brings request bodies to one form and
  // the old spelling would not get through.
  server.inShop(shop, (books) => {
    const colours = shoe.colours.map(({ name }) => ({ name: spelt(name), hex: null, photo: null }));
    articles.update(books, shoe.id, { name: stored, colours });
    for (const { id, colour } of variants.list(books)) variants.update(books, id, { colour: spelt(colour) });
    customers.update(books, customer.id, { name: stored });
    brands.update(books, brand.id, { name: stored });
  });
  // Taken before the conversion, so the backup holds both spellings and the restore has something
  // to mend.
  const { fileName } = await shop.post<{ fileName: string }>('/backup/run', { drive: false });

  async function expectFound(): Promise<void> {
    for (const q of [stored, other]) {
      expect(await shop.get('/articles', { q })).toMatchObject({ total: 1 });
      expect(await shop.get('/customers', { q })).toHaveLength(1);
      expect(await shop.get('/catalog/scan', { code: q })).toMatchObject({ articleId: shoe.id });
      // Both spellings must count as taken. The refusal also adds no brand, so this function can
      // run twice.
      expect(await codeOf(shop.post('/catalog/brands', { name: q }))).toBe('DUPLICATE');
    }
    // The article had this colour twice, with pairs of both.
    const { article } = await shop.get<{ article: Article }>(`/articles/${shoe.id}`);
    const [first, second] = article.colours;
    // Once converted, both colours have the same name, so the second must be told apart by a
    // number: X and X 2.
    expect(second?.name).toBe(`${first?.name} 2`);
    // The article goes back as it was read. Six variants show that neither colour has lost its own
    // to the other.
    expect(await shop.put(`/articles/${shoe.id}`, article)).toMatchObject({ variants: { length: 6 } });
    expect(await stockOf(shop, shoe.pair('7', 'Red'))).toBe(5);
  }
  server.inShop(shop, ({ db }) => {
    // Any version below 3 makes bringToOneForm go through the tables; at 3 it would leave the
    // records alone.
    db.run('PRAGMA user_version = 1', []);
    bringToOneForm(db);
  });
  await expectFound();
  await shop.post(`/backup/restore/${fileName}`, { confirm: true });
  await expectFound();
});

it.each(['०', '০', '௦', '൦'])(
  'finds by the digits that begin with %s what is kept in Latin ones, and the other way round',
  async (zero) => {
    const shop = await server.openShop();
    // The ten digits of a script follow each other, so adding the digit to its zero gives its
    // sign: 7 after ० is ७. Letters stay, as in Model ७.
    const typed = (number: string) =>
      number.replace(/\d/g, (digit) => String.fromCharCode(zero.charCodeAt(0) + Number(digit)));
    // The number is stored in Latin digits and the name in the other script, so the searches below
    // cross over both ways.
    const shoe = await addArticle(shop, { articleNo: '2045', name: typed('Model 7') });
    const { phone } = await addCustomer(shop);
    const { invoice } = await sell(shop, [shoe.pair()]);

    expect(await shop.get('/customers', { q: typed(phone ?? '') })).toHaveLength(1);
    for (const q of [typed('2045'), typed('Model 7'), 'Model 7']) {
      expect(await shop.get('/articles', { q })).toMatchObject({ total: 1 });
      expect(await shop.get('/catalog/scan', { code: q })).toMatchObject({ articleId: shoe.id });
      expect(await shop.get('/search', { q })).toMatchObject({ results: [{ id: shoe.id, match: 'EXACT' }] });
    }
    // The last four signs are the serial: a bill ending in 0001 is asked for as ०००१.
    const number = typed(invoice.number.slice(-4));
    expect(await shop.get('/aftersales/find', { number })).toMatchObject({ bills: [{ invoice: { id: invoice.id } }] });
  },
);
