import { expect, type Page } from '@playwright/test';
import { counterPage } from '../support/counterPage.ts';
import { checkConnection } from '../support/steps.ts';

const SOON = { timeout: 500 };
const draftId = (page: Page): Promise<string | undefined> =>
  page.evaluate(() => JSON.parse(sessionStorage.getItem('mirvo.bill.draft') ?? '{}').id);

/** Makes one bill as a patient cashier does, trying again until the screen confirms it. */
export async function makeBill(page: Page, codes: string[], reloadAfterMs: number | null) {
  const counter = counterPage(page);
  const save = counter.payment.getByRole('button', { name: 'Save bill' });
  await checkConnection(page);
  await counter.scan(...codes);
  await expect(counter.lines).toHaveCount(codes.length);
  const id = (await draftId(page)) ?? '';

  if (reloadAfterMs !== null) {
    await counter.openPayment();
    await save.press('Enter');
    await page.waitForTimeout(reloadAfterMs);
    await page.reload();
    await expect(counter.scanField).toBeVisible();
    // The save was finished before the reload, so the cart is gone and no number was read.
    if ((await draftId(page)) !== id) return { id, number: null };
  }

  await counter.openPayment();
  await expect(async () => {
    if (await save.isVisible()) await save.press('Enter', SOON);
    await expect(counter.done).toBeVisible(SOON);
  }).toPass({ intervals: [0], timeout: 30_000 });
  const number = await counter.savedNumber();
  await counter.done.getByRole('button', { name: 'New bill' }).press('Enter');
  await expect(counter.lines).toHaveCount(0);
  return { id, number };
}

/**
 * Works the offline bills page until it is empty, as the owner would once the network is well again: sends, retries,
 * and removes what stays refused. Answers the numbers removed.
 */
export async function clearOutbox(page: Page): Promise<string[]> {
  const removed: string[] = [];
  const refused = page.getByRole('row').filter({ has: page.getByRole('button', { name: 'Retry' }) });
  await page.goto('/#/offline-bills');
  await page.reload();
  await expect(async () => {
    // An attempt that ran out of time may have left its dialog open, over the rows.
    await page.keyboard.press('Escape');
    await checkConnection(page);
    const [number = '', ...rest] = await refused.first().getByRole('cell').allInnerTexts();
    if (rest.join().includes('went wrong on the server')) {
      await refused.first().getByRole('button', { name: 'Retry' }).press('Enter', SOON);
    } else if (number) {
      await refused.first().getByRole('button', { name: 'Remove' }).press('Enter', SOON);
      await page.getByLabel('Reason').fill('Refused');
      await page.getByRole('dialog').getByRole('button', { name: 'Remove' }).click();
      await expect(page.getByRole('dialog')).toBeHidden();
      removed.push(number);
    }
    await expect(page.getByText('All bills are synced')).toBeVisible(SOON);
    await page.waitForTimeout(300);
    await expect(page.getByRole('row')).toHaveCount(0, { timeout: 1 });
  }).toPass({ intervals: [100], timeout: 90_000 });
  await page.goto('/#/billing/new');
  return removed;
}
