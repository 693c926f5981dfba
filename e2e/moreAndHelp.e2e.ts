import { expect, PHONE, test } from './support/journey.ts';

test.use({ ...PHONE, shopOptions: { lines: { retail: true, wholesale: false, production: false, repair: true } } });

test('on a phone, More leads to the help, the languages and the next user', async ({ page, open }) => {
  await open('/more');
  const main = page.getByRole('main');
  await expect(main.getByRole('heading', { name: 'Metro Footwear' })).toBeVisible();
  await expect(main.getByRole('link', { name: 'Udhaar' })).toBeVisible();
  await expect(main.getByRole('link', { name: /^(Dashboard|New bill|Articles|Customers)$/ })).toHaveCount(0);

  await main.getByRole('link', { name: 'Help' }).click();
  await expect(main.getByRole('link', { name: /Set up your shop/ })).toBeVisible();
  await expect(main.getByRole('button', { name: /^Repair counter/ })).toBeVisible();
  await expect(main.getByRole('button', { name: /^(Wholesale|Karkhana)/ })).toHaveCount(0);
  await expect(main.getByText('contact the person who set up Mirvo')).toBeVisible();

  await main.getByRole('button', { name: /^Make a bill/ }).click();
  const guide = main.getByRole('region', { name: /^Make a bill/ });
  await expect(guide.getByRole('listitem')).toHaveCount(6);
  // By key: the link moves while the guide unfolds, and a click can miss it.
  await guide.getByRole('link', { name: 'Open this screen' }).press('Enter');
  await expect(page).toHaveURL(/#\/billing\/new$/);

  await open('/more');
  await main.getByRole('button', { name: 'தமிழ்' }).click();
  await page.reload();
  await expect(page.locator('html')).toHaveAttribute('lang', 'ta');
  await expect(main.getByRole('button', { name: 'தமிழ்' })).toHaveAttribute('aria-pressed', 'true');
  await main.getByRole('button', { name: 'English' }).click();

  await main.getByRole('button', { name: 'Switch user' }).click();
  await expect(page.getByRole('heading', { name: 'Account' })).toBeHidden();
});

test('a salesman is offered only what he may open', async ({ page, shop, open }) => {
  await open('/more', await shop.addStaff('SALESMAN', { name: 'Ravi' }));
  const main = page.getByRole('main');
  await expect(main.getByText('Ravi · Salesman')).toBeVisible();
  await expect(main.getByRole('link', { name: /^(Settings|Staff|Backup)/ })).toHaveCount(0);

  await main.getByRole('link', { name: 'Help' }).click();
  await expect(main.getByRole('heading', { name: 'How to' })).toBeVisible();
  await expect(main.getByText('Set up your shop', { exact: true })).toBeHidden();
  await main.getByRole('button', { name: /^Add articles/ }).click();
  await expect(main.getByRole('region', { name: /^Add articles/ }).getByRole('listitem')).toHaveCount(5);
  await expect(main.getByRole('link', { name: 'Open this screen' })).toHaveCount(0);
});
