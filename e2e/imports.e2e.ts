import { writeFile } from 'node:fs/promises';
import type { ArticleList } from '@mirvo/domain/api/articles.ts';
import type { ImportJob, ImportJobEntry } from '@mirvo/domain/api/imports.ts';
import { IMPORT_MAX_FILE_BYTES, NOT_IN_FILE } from '@mirvo/domain/imports.ts';
import type { Page } from '@playwright/test';
import { readSheet } from 'read-excel-file/node';
import writeXlsxFile from 'write-excel-file/node';
import { controlsOf } from './support/controls.ts';
import { expect, PHONE, test } from './support/journey.ts';

const pickFile = (page: Page, name: string, buffer: Buffer) =>
  page.locator('input[type=file]').setInputFiles({ name, mimeType: 'application/octet-stream', buffer });

test('the article template is filled, re-matched, imported without its bad row, and undone', async ({
  page,
  shop,
  open,
}, testInfo) => {
  const { button, choose } = controlsOf(page);
  const dialog = controlsOf(page.getByRole('dialog'));
  const articles = async () => (await shop.get<ArticleList>('/articles')).rows;

  await open('/imports');
  await expect(page.getByText('No imports yet')).toBeVisible();
  await button(/^Articles/).click();
  const downloading = page.waitForEvent('download');
  await button('Download template').click();
  const template = await downloading;
  expect(template.suggestedFilename()).toBe('mirvo-articles-template-en.xlsx');

  const [headings = [], example = []] = (await readSheet(await template.path())).map((row) =>
    row.map((cell) => String(cell ?? '')),
  );
  const sheet = [
    headings.map((heading) => (heading === 'MRP *' ? 'Tag' : heading)),
    example.with(0, 'OX-102'),
    ['SP-7', 'Runner', 'Trek', 'Sports', 'White', '', '1', '2499'],
    ['SP-8', 'Jogger', 'Trek', 'Sports', 'White', 'large', '1', '1999'],
    ['Total'],
  ];
  // By its path, because sending so much to the browser takes long.
  const huge = testInfo.outputPath('huge.csv');
  await writeFile(huge, Buffer.alloc(IMPORT_MAX_FILE_BYTES + 1));
  await page.locator('input[type=file]').setInputFiles(huge);
  await expect(page.getByRole('alert')).toContainText('larger than 15 MB');
  await pickFile(page, 'broken.xlsx', Buffer.from('PK'));
  await expect(page.getByRole('alert')).toContainText('could not be read');
  await pickFile(page, 'stock.xlsx', await writeXlsxFile(sheet).toBuffer());
  await expect(page.getByRole('alert')).toHaveText('Choose a column for: MRP');

  await page.reload();
  await button('Continue').click();
  await choose('MRP', 'H · Tag');
  await expect(page.getByRole('table', { name: 'Rows with problems' })).toContainText('4SizesSizes not understood');
  await expect(page.getByText('New brands that will be added: Stride, Trek')).toBeVisible();
  await expect(page.getByRole('row', { name: /Runner/ })).toContainText('All sizes₹2,499.00');
  await expect(button('Import 2 rows')).toBeDisabled();
  await page.getByLabel('Leave out the rows with problems (1)').check();

  // On another device, somebody matches the columns anew.
  const [{ id } = { id: '' }] = await shop.get<ImportJobEntry[]>('/imports/jobs');
  const { mapping } = await shop.get<ImportJob>(`/imports/jobs/${id}`);
  await shop.post(`/imports/jobs/${id}/preview`, { mapping: { ...mapping, rack: NOT_IN_FILE } });
  await button('Import 2 rows').click();
  await dialog.button('Import').click();
  await expect(page.getByRole('alert').last()).toContainText('This has changed meanwhile');
  await button('Import 2 rows').click();
  await dialog.button('Import').click();
  await expect(page.getByRole('main')).toContainText('Articles added2Pairs added to stock28Rows left out1');
  await page.getByRole('link', { name: 'Open stock' }).click();
  await expect(page.getByText('Runner')).toBeVisible();
  expect(await articles()).toHaveLength(2);

  await open('/imports');
  await button('Undo').click();
  await dialog.button('Undo').click();
  await expect(page.getByText('Undone', { exact: true })).toBeVisible();
  expect(await articles()).toEqual([]);
});

test.describe('on a phone', () => {
  test.use(PHONE);

  test('suppliers come from the second sheet of a workbook', async ({ page, open }) => {
    const { button, choose } = controlsOf(page);
    const sheetOf = (sheet: string, ...rows: string[][]) => ({ sheet, data: [['Supplier', 'Balance'], ...rows] });
    const workbook = writeXlsxFile([
      sheetOf('Old', ['Gone']),
      sheetOf('Now', ['Stride', '5,000 Cr'], ['Trek', '500 Dr']),
    ]);

    await open('/imports');
    await button(/^Suppliers/).click();
    await pickFile(page, 'dues.xlsx', await workbook.toBuffer());
    await choose('Sheet', 'Now');
    await expect(page.getByText('Step 4 of 5 · Check')).toBeVisible();
    await expect(page.getByRole('row', { name: /Trek/ }).getByRole('cell').last()).toHaveText('₹500.00');
    expect(await page.evaluate(() => document.documentElement.scrollWidth)).toBe(PHONE.viewport.width);
    await button('Import 2 rows').click();
    await controlsOf(page.getByRole('dialog')).button('Import').click();
    await expect(page.getByRole('main')).toContainText('Suppliers added2You owe₹5,000.00Advance paid₹500.00');
  });
});
