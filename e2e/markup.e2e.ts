import { randomUUID } from 'node:crypto';
import type { Page } from '@playwright/test';
import { addClaim } from '../server/src/testing/afterSales.ts';
import { addArticle, addCustomer, sell } from '../server/src/testing/arrange.ts';
import { addKarigar } from '../server/src/testing/arrangeProduction.ts';
import { addParty, addSetArticle, billParty } from '../server/src/testing/arrangeWholesale.ts';
import { counterPage } from './support/counterPage.ts';
import { expect, test } from './support/journey.ts';
import { button, cancelForReason, press } from './support/steps.ts';

/** Leaves an attribute, opens an element that the product never uses, and holds an entity. */
const marked = (text: string) => `${text}"><xmp>&amp;`;

async function expectAsText(page: Page, texts: string[]): Promise<void> {
  for (const text of texts) await expect(page.locator('body')).toContainText(marked(text));
  await expect(page.locator('xmp')).toHaveCount(0);
}

test.use({ shopOptions: { name: marked('Metro') } });

test('markup in names and notes shows as text on screen and on paper', async ({ page, shop, open, printedBy }) => {
  const paper = await page.context().newPage();
  async function expectOnPaper(print: () => Promise<unknown>, texts: string[]) {
    await paper.setContent(await printedBy(print));
    await expectAsText(paper, ['Metro', ...texts]);
  }

  const shoe = await addArticle(shop, { name: marked('Oxford') });
  const customer = await addCustomer(shop, { name: marked('Anita'), notes: marked('Regular') });
  const forCustomer = (fields: object) => ({ id: randomUUID(), customerId: customer.id, ...fields });

  await test.step('a bill made at the counter', async () => {
    const counter = counterPage(page);
    await open('/billing/new');
    await counter.typeMobile(customer.phone ?? '');
    await counter.scan(shoe.pair().barcode);
    await expectAsText(page, ['Oxford', 'Anita']);
    await counter.openPayment();
    await counter.save();
    await expectOnPaper(() => page.keyboard.press('Enter'), ['Oxford', 'Anita']);
  });

  await test.step('the records of the shop floor, and their slips', async () => {
    const bill = await sell(shop, [shoe.pair()], { customerId: customer.id, notes: marked('Gift') });
    const claim = await addClaim(shop, bill, { description: marked('Sole') });
    const repair = forCustomer({ services: [{ name: marked('Heel'), charge: 120_00 }] });
    const order = forCustomer({ articleText: marked('Boot'), size: '12', note: marked('Urgent') });
    await shop.post('/repair', repair);
    await shop.post('/special-orders', order);

    const screens: [address: string, texts: string[], print?: string][] = [
      [`/customers/${customer.id}`, ['Anita', 'Regular']],
      [`/invoices/${bill.invoice.id}`, ['Anita', 'Oxford', 'Gift']],
      [`/claims/${claim.id}`, ['Anita', 'Sole'], 'Print slip'],
      [`/repair/${repair.id}`, ['Anita', 'Heel'], 'Print ticket'],
      [`/special-orders/${order.id}`, ['Anita', 'Boot', 'Urgent'], 'Print slip'],
    ];
    for (const [address, texts, print] of screens) {
      await open(address);
      await expectAsText(page, texts);
      if (print) await expectOnPaper(() => button(page, print).first().click(), texts);
    }
  });

  await test.step('a wholesale bill and a karigar’s statement', async () => {
    const derby = await addSetArticle(shop, { name: marked('Derby') });
    const bill = await billParty(shop, await addParty(shop, { name: marked('Mart') }), [derby.inSets(1)]);
    await open(`/wholesale/invoices/${bill.id}`);
    await expectAsText(page, ['Mart', 'Derby']);
    await button(page, /^Print/).click();
    await expectOnPaper(() => page.getByRole('menuitem', { name: 'A4 paper' }).click(), ['Mart', 'Derby']);

    const karigar = await addKarigar(shop, { name: marked('Ramu') });
    await open(`/production/karigars/${karigar.id}`);
    await expectAsText(page, ['Ramu']);
    await expectOnPaper(() => press(page, /^Print/), ['Ramu']);
  });

  await test.step('a reason, as it is typed and in the audit log', async () => {
    const { invoice } = await sell(shop, [shoe.pair()]);
    await open(`/invoices/${invoice.id}`);
    await cancelForReason(page, 'Cancel bill', marked('Twice'));
    await expect(page.getByRole('dialog')).toBeHidden();
    await expectAsText(page, ['Twice']);
    await open('/audit');
    await expectAsText(page, ['Twice', 'Anita']);
  });
});
