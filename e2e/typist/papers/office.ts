import { OWNER_PIN } from '../../../server/src/testing/testShop.ts';
import type { Paper } from '../typist.ts';

export function office(): Paper[] {
  return [
    {
      name: 'an expense, locked in between',
      at: '/expenses',
      keys: `{press Add expense}Tea\t{lock}${OWNER_PIN}1500\t\tSamosas\n`,
      books: [['/accounts/expenses', { category: 'Tea & snacks', amount: 1500_00, note: 'Samosas' }]],
    },
    {
      name: 'the brands of a new shop',
      at: '/setup',
      keys: '{press First brands}{to Brand name}Stride\nLiberty\nKhadim\n',
      books: ['Stride', 'Liberty', 'Khadim'].map((name) => ['/catalog/brands', { name }]),
    },
    {
      name: 'an offer',
      at: '/offers',
      keys: '{press New offer}Monsoon\t\t10\n',
      books: [['/offers', { name: 'Monsoon', valueBp: 1000 }]],
    },
    {
      name: 'cash to the bank',
      at: '/daybook',
      keys: '{press Cash ↔ bank}500\n',
      books: [['/accounts/transfer', { amount: 500_00 }]],
    },
    {
      name: 'opening balances',
      at: '/opening-balances',
      keys: '5000\t20000{press Save opening balances}{press Confirm}',
      books: [['/accounts/opening', {}]],
    },
    {
      name: 'a salesman',
      at: '/staff',
      keys: '{press Add staff}Asha\t9855008888\t\t2468\t1.5\n',
      books: [['/staff', { name: 'Asha', phone: '9855008888', pin: '2468', incentiveBp: 150 }]],
    },
    {
      name: 'a brand',
      at: '/settings?tab=masters',
      keys: '{press Add brand}Bata\n',
      books: [['/catalog/brands', { name: 'Bata' }]],
    },
    {
      name: 'the end of a day',
      at: '/day-close',
      keys: '{to Number of ₹500 notes}2\t1\t3{press Close the day}',
      books: [['/day-close', {}]],
    },
  ];
}
