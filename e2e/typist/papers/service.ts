import type { PaperShop } from '../shop.ts';
import type { Paper } from '../typist.ts';

export function service({ school, binu, invoice }: PaperShop): Paper[] {
  return [
    {
      name: 'bookings for three pupils of two classes',
      at: `/schools/${school.id}`,
      keys: "{press Bookings}{to Class}\n\tIshan{press 7}{to Parent's mobile}9855001112\n{Shift+Tab}{ArrowDown}{ArrowDown}\n\tMeenakshi{press 8}{to Parent's mobile}9855001113\n{to Parent's mobile}9855001114{to Student name}Asha{press 9}{to Pairs}\n",
      books: [
        ['/schools/:id/bookings', { className: 'LKG', studentName: 'Ishan', size: '7', parentPhone: '9855001112' }],
        ['/schools/:id/bookings', { className: 'UKG', studentName: 'Meenakshi', size: '8', parentPhone: '9855001113' }],
        ['/schools/:id/bookings', { studentName: 'Asha', size: '9', parentPhone: '9855001114' }],
      ],
    },
    {
      name: 'a repair for a new customer',
      at: '/repair/new',
      keys: 'Zara\t\n9855008888\n{to Other work}New laces\n{press Save job}',
      books: [
        ['/customers', { name: 'Zara', phone: '9855008888' }],
        ['/repair', { services: [{ name: 'New laces' }] }],
      ],
    },
    {
      name: 'a repair',
      at: '/repair/new',
      keys: 'Binu\t{to Other work}New laces\n{press Save job}',
      books: [['/repair', { customerId: binu.id, services: [{ name: 'New laces' }] }]],
    },
    {
      name: 'a claim',
      at: '/claims/new',
      keys: `{to Bill no. or mobile}${invoice.number}\n{press 4505}{press Sole coming off}{to What is wrong}Left heel{press Save claim}`,
      books: [['/claims', { invoiceId: invoice.id, defectType: 'SOLE_DETACH' }]],
    },
    {
      name: 'a school',
      at: '/schools',
      keys: '{press Add school}Don Bosco\tFr Thomas\t9855006666\tHill Road\t1, 2{press Save}',
      books: [['/schools', { name: 'Don Bosco', contactName: 'Fr Thomas', phone: '9855006666', classes: ['1', '2'] }]],
    },
    {
      name: 'a special order',
      at: '/special-orders/new',
      keys: 'Binu\t{to Or type what}Red boots\tRed\t9\t2\t1500\t\t300{press Save order}',
      books: [['/special-orders', { customerId: binu.id }]],
    },
    {
      name: 'a lost sale',
      at: '/lost-sales',
      keys: '{press Note a lost sale}{to Or type what was asked}Red boots\t9\tRed\n',
      books: [['/lost-sales', { articleText: 'Red boots', size: '9', colour: 'Red' }]],
    },
    {
      name: 'an advance',
      at: `/customers/${binu.id}`,
      keys: '{press Take advance}500\n',
      books: [['/customers/advances', { customerId: binu.id, payments: [{ amount: 500_00 }] }]],
    },
    {
      name: 'a customer',
      at: '/customers',
      keys: '{press New customer}Ravi\t9855007777\n',
      books: [['/customers', { name: 'Ravi', phone: '9855007777' }]],
    },
  ];
}
