import {
  balancesOf,
  inCash,
  newId,
  NothingYet,
  ofMoney,
  partOf,
  reason,
  recentDay,
  some,
  type Step,
  type World,
} from './world.ts';

const anyone = ({ pick, customers, parties }: World) => pick([...customers, ...parties]).id;

async function receipt(world: World): Promise<number> {
  const { shop, pick, customers, parties, receipts } = world;
  const customerId = pick([...customers, ...parties]).id;
  const amount = partOf(world, (await balancesOf(world, customerId)).UDHAAR);
  if (amount <= 1) throw new NothingYet();
  const { id } = newId();
  await shop.post('/customers/receipts', { id, customerId, payments: inCash(amount), date: recentDay(world) });
  receipts.push(id);
  return 0;
}

async function namedReceipt(world: World): Promise<number> {
  const { shop, pick, parties } = world;
  const customerId = pick(parties).id;
  const { bills } = await shop.get<{ bills: { invoiceId: string; outstanding: number }[] }>(
    `/wholesale/parties/${customerId}/outstanding`,
  );
  const { invoiceId, outstanding } = some(world, bills);
  const amount = partOf(world, outstanding);
  const allocations = [{ invoiceId, amount }];
  await shop.post('/wholesale/receipts', {
    ...newId(),
    customerId,
    date: recentDay(world),
    payments: inCash(amount),
    allocations,
  });
  return 0;
}

async function takeCheque({ shop, today, pick, parties, cheques }: World): Promise<number> {
  const { id } = newId();
  const amount = pick([500_00, 3000_00, 12_000_00]);
  await shop.post('/wholesale/cheques', {
    id,
    customerId: pick(parties).id,
    chequeNo: '4512',
    chequeDate: today,
    amount,
  });
  cheques.push(id);
  return 0;
}

/** Money that comes and goes without goods. */
export const MONEY_STEPS: Record<string, Step> = {
  receipt: { weight: 2, take: receipt },
  namedReceipt: { take: namedReceipt },
  cheque: { take: takeCheque },
  bounceCheque: {
    undoes: true,
    take: ofMoney((world) =>
      world.shop.post(`/wholesale/cheques/${some(world, world.cheques)}/bounce`, {
        date: world.today,
        charge: world.pick([0, 250_00]),
      }),
    ),
  },
  cancelReceipt: {
    undoes: true,
    take: ofMoney((world) => world.shop.post(`/customers/receipts/${some(world, world.receipts)}/cancel`, { reason })),
  },
  takeAdvance: {
    take: ofMoney((world) =>
      world.shop.post('/customers/advances', { ...newId(), customerId: anyone(world), payments: inCash(2000_00) }),
    ),
  },
  refundBalance: {
    take: ofMoney(async (world) => {
      const [customerId, account] = [anyone(world), world.pick(['ADVANCE', 'CREDIT_NOTE'] as const)];
      const amount = partOf(world, (await balancesOf(world, customerId))[account]);
      if (amount <= 1) throw new NothingYet();
      await world.shop.post('/customers/refunds', { ...newId(), customerId, account, payments: inCash(amount) });
    }),
  },
  spend: {
    take: ofMoney(({ shop }) =>
      shop.post('/accounts/expenses', { ...newId(), category: 'Rent', amount: 300_00, mode: 'CASH' }),
    ),
  },
};
