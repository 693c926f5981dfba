import { OWNER_PIN } from '../../../server/src/testing/testShop.ts';
import type { PaperShop } from '../shop.ts';
import type { Paper } from '../typist.ts';

export function counter({ oxford, binu, invoice }: PaperShop): Paper[] {
  const [seven, eight] = [oxford.pair('7'), oxford.pair('8')];
  const lines = [{ variantId: eight.variantId, qty: 1 }];
  return [
    {
      name: 'a new customer',
      at: '/billing/new',
      keys: `{to Scan or type}${eight.barcode}\n{F4}9855001110Asha{F9}{look}\n`,
      books: [['/sales/invoices', { customer: { name: 'Asha', phone: '9855001110' }, lines }]],
    },
    {
      name: 'a known customer, then the next pair',
      at: '/billing/new',
      keys: `{to Scan or type}${seven.barcode}\n{F4}9847066666${eight.barcode}\n{F9}{look}{look}\n`,
      books: [['/sales/invoices', { customerId: binu.id, lines: [{ variantId: seven.variantId }, ...lines] }]],
    },
    {
      name: 'an exchange',
      at: '/exchange',
      keys: `{to Find the bill}${invoice.number}\n{look}\n${eight.barcode}\n{look}{look}{F9}`,
      books: [['/aftersales/exchange', { newLines: lines }]],
    },
    {
      name: 'a code that nobody has',
      at: '/billing/new',
      keys: `{to Scan or type}${eight.barcode}\n99999999\n{F9}{look}`,
      books: [],
      shows: 'Nothing found for 99999999',
    },
    {
      name: 'an article number, then its size',
      at: '/billing/new',
      keys: '{to Scan or type}4505\n{press 8}{F9}{look}\n',
      books: [['/sales/invoices', { lines }]],
    },
    {
      name: 'a mobile that nobody has, then the next pair',
      at: '/billing/new',
      keys: `{to Scan or type}${seven.barcode}\n{F4}9855001111${eight.barcode}\n{F9}{look}{look}\n`,
      books: [['/sales/invoices', { customer: null, lines: [{ variantId: seven.variantId }, ...lines] }]],
    },
    {
      name: 'cash that was given',
      at: '/billing/new',
      keys: `{to Scan or type}${eight.barcode}\n{F9}2000{look}\n`,
      books: [['/sales/invoices', { lines }]],
    },
    {
      name: 'a pair after the lock',
      at: '/billing/new',
      keys: `{to Scan or type}{lock}${OWNER_PIN}${eight.barcode}\n{F9}{look}\n`,
      books: [['/sales/invoices', { lines }]],
    },
  ];
}
