/*
 * Plays a shop's fortnight against the server and keeps its own small model of what each count has
 * to show. `drawer` is the cash really there, `shown` the difference a closed day reports, and
 * `open` the part nobody has explained since. Each day the tasks that fell due are worked off, a
 * pair is sold, and one movement takes place before or after the count. Then `check` compares the
 * model with the API for the days closed so far. Late entries wait in `tasks`, and `told` gathers
 * the story that a failing comparison prints.
 */
import { randomUUID } from 'node:crypto';
import type { DayBook, Expense } from '@mirvo/domain/api/accounts.ts';
import type { ClosedDayList, DayClose } from '@mirvo/domain/api/dayClose.ts';
import type { ReportResult } from '@mirvo/domain/api/reports.ts';
import { addDays } from '@mirvo/domain/dates.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { expect, it } from 'vitest';
import { netOf } from '#core/dayBook.ts';
import { loadedDice } from '#demo/dice.ts';
import { addArticle, sell } from '#testing/arrange.ts';
import { testServer } from '#testing/testServer.ts';
import { OWNER_PIN } from '#testing/testShop.ts';

/**
 * Three walks start from here, with seeds 1, 2 and 3 by default. To repeat a failing one, set the
 * seed from its title.
 */
const SEED = Number(process.env.MIRVO_WALK_SEED ?? 1);
const server = testServer();
const FIRST_DAY = '2026-06-01';
const FLOAT = 5000_00;

interface Movement {
  /**
   * More than a label: for money going out, `enter` books a bank transfer if this contains
   * "deposit", and an expense if not.
   */
  what: string;
  /**
   * In paise, as the drawer sees it: negative when cash leaves.
   */
  amount: number;
  /** It is over when the drawer is counted that evening. */
  counted: boolean;
  /** After how many days somebody enters it, if ever. */
  late?: number;
  /** What was entered at once, by mistake, and is cancelled then. */
  mistaken?: number;
}

const MOVEMENTS: Movement[] = [
  { what: 'lost', amount: -20_00, counted: true },
  { what: 'wrong change', amount: 10_00, counted: true },
  { what: 'takings taken home', amount: -2000_00, counted: true },
  { what: 'forgotten expense', amount: -300_00, counted: true, late: 1 },
  { what: 'expense of a wrong amount', amount: -350_00, counted: true, late: 1, mistaken: -300_00 },
  { what: 'long forgotten expense', amount: -300_00, counted: true, late: 4 },
  { what: 'wages after the count', amount: -250_00, counted: false, late: 1 },
  { what: 'deposit after the count', amount: -900_00, counted: false, late: 0 },
  { what: 'deposit entered late', amount: -900_00, counted: false, late: 1 },
  { what: 'long forgotten deposit', amount: -900_00, counted: false, late: 3 },
  { what: 'change from the bank', amount: 500_00, counted: false, late: 1 },
];

it.each([SEED, SEED + 1, SEED + 2])(
  'shows each difference of a random fortnight once, on its own evening, and everywhere the same (%i)',
  { timeout: 60_000 },
  async (seed) => {
    server.setClock(`${FIRST_DAY}T04:30:00Z`);
    const shop = await server.openShop();
    const shoe = await addArticle(shop, { stock: 50 });
    const { pick, chance } = loadedDice(seed * 1_000_003);
    // The cash that was there before is entered late or never.
    let [today, drawer, opening, spent] = [FIRST_DAY, FLOAT, 0, 0];
    /** What each count has to show, and what nobody has explained since. */
    const [shown, open] = [new Map([[today, FLOAT]]), new Map([[today, FLOAT]])];
    // Each runs on the morning of its `on` date, so one that falls due after the fortnight never
    // runs.
    const tasks: { on: string; work: () => Promise<unknown> }[] = [];
    const told: string[] = [];

    const differ = (maps: Map<string, number>[], date: string, amount: number) => {
      for (const map of maps) map.set(date, (map.get(date) ?? 0) + amount);
    };
    const count = (date: string, countedCash: number) => shop.post('/day-close', { date, countedCash, reclose: true });

    // Takes the drawer's negative amount, posts it as a positive expense and returns the function
    // that cancels it, so that `spent` stays the sum of the expenses in force.
    async function spend(amount: number, date: string) {
      const entry = { id: randomUUID(), amount: 0 - amount, date, category: 'Salary', mode: 'CASH' };
      const { id } = await shop.post<Expense>('/accounts/expenses', entry);
      spent -= amount;
      return async () => {
        await shop.post(`/accounts/expenses/${id}/cancel`, { reason: 'Wrong amount' });
        spent += amount;
      };
    }

    async function enter(what: string, amount: number, date: string) {
      told.push(`${what} of ${date} entered`);
      const [from, to] = amount > 0 ? ['BANK', 'CASH'] : ['CASH', 'BANK'];
      if (amount > 0 || what.includes('deposit'))
        return shop.post('/accounts/transfer', { id: randomUUID(), amount: Math.abs(amount), date, from, to });
      // A wrong first try must leave no trace: for -300_00, an expense of 250_00 comes and goes
      // before the right one.
      if (chance(0.3)) {
        told.push('at second try');
        const cancel = await spend(amount + 50_00, date);
        await cancel();
      }
      return spend(amount, date);
    }

    async function move(movement: Movement) {
      const { what, amount, counted, late, mistaken = 0 } = movement;
      told.push(`${today}: ${what}`);
      drawer += amount;
      const [date, evening] = [today, counted ? today : addDays(today, 1)];
      const cancel = mistaken ? await spend(mistaken, date) : null;
      // A difference arises only if the entry comes after the evening that counts the movement.
      // Wages paid after Monday's count and entered on Tuesday are in time for Tuesday's count. A
      // deposit entered three days late is not, so Tuesday shows -900_00.
      const isMissed = late === undefined || addDays(date, late) > evening;
      if (isMissed) differ([shown, open], evening, amount - mistaken);
      if (late === undefined) return;
      const work = async () => {
        const steps = [async () => cancel?.(), () => enter(what, amount, date)];
        for (const step of chance(0.5) ? steps : steps.toReversed()) await step();
        // Only `open` is settled, as the closed day goes on reporting what its count showed. An
        // expense of 350_00 first entered as 300_00 shows -50_00, and 50_00 is added here.
        if (isMissed) differ([open], evening, mistaken - amount);
      };
      if (late === 0) await work();
      else tasks.push({ on: addDays(date, late), work });
    }

    /** Somebody types ₹100 too little, and puts it right the next morning, or when the next count has shown it again. */
    async function miscount() {
      // `counted` keeps this evening's cash, because `drawer` has moved on by the time the day is
      // counted again.
      const [date, next, counted, late] = [today, addDays(today, 1), drawer, pick([1, 2])];
      told.push(`${today}: miscounted`);
      await count(date, counted - 100_00);
      differ([shown, open], date, -100_00);
      // Left for two days, the missing ₹100 turns up in the next count: -100_00 one evening,
      // +100_00 the next.
      if (late > 1) differ([shown, open], next, 100_00);
      const work = async () => {
        told.push(`${date} counted again`);
        if (late === 1 && chance(0.5)) await shop.post(`/day-close/${date}/reopen`);
        await count(date, counted);
        differ([open], date, 100_00);
        // A new count is held against the book as it now stands, so whatever was entered since
        // drops out of the difference shown.
        shown.set(date, open.get(date) ?? 0);
        if (late > 1) differ([shown, open], next, -100_00);
      };
      tasks.push({ on: addDays(date, late), work });
    }

    async function enterOpening() {
      told.push('opening cash entered');
      await shop.put('/accounts/opening', { rows: [{ kind: 'CASH', amount: FLOAT, date: FIRST_DAY }] });
      opening = FLOAT;
      // Unlike a late entry, this also changes what the closed first day shows, so 5000_00 leaves
      // both maps.
      differ([shown, open], FIRST_DAY, -FLOAT);
    }

    async function check() {
      const period = { from: FIRST_DAY, to: today };
      const { rows } = await shop.get<ClosedDayList>('/day-close', period);
      let [cash, missing] = [opening, 0];
      // Goes from the oldest day on, so that each day's closing cash can be held against the next
      // day's opening.
      for (const { date, difference } of rows?.toReversed() ?? []) {
        const page = await shop.get<DayClose>(`/day-close/${date}`);
        const { summary, systemCash, countedCash } = page;
        const book = await shop.get<DayBook>('/accounts/daybook', { from: date, to: date });
        const flow = summary?.cash ?? { opening: 0, in: 0, out: 0 };
        const found = book.rows.filter(({ category }) => category === 'CASH_COUNT');
        expect(
          {
            differences: [page.difference, difference, countedCash - systemCash],
            books: [flow.opening + flow.in - flow.out, summary?.cash.expected, summary?.byMode.CASH?.closing],
            dayBook: [book.opening.CASH, netOf(found)],
          },
          `${date} in ${told.join(', ')}`,
        ).toEqual({
          differences: Array.from({ length: 3 }, () => shown.get(date) ?? 0),
          books: Array.from({ length: 3 }, () => systemCash),
          dayBook: [cash, open.get(date) ?? 0],
        });
        expect(await shop.get(`/day-close/${date}/print`)).toMatchObject(page);
        cash = book.closing.CASH;
        missing += netOf(found);
      }

      const { totals } = await shop.get<ReportResult>('/reports/net-profit', period);
      const xml = await (await shop.send('GET', `/gst/tally?from=${FIRST_DAY}&to=${today}`)).text();
      // The `<` after the name keeps "Cash" from matching "Cash short or extra". Rounding is
      // needed because rupees times 100 may miss the whole paise by a floating-point fraction.
      const ledger = (name: string) =>
        sumOf([...xml.matchAll(new RegExp(`<LEDGERNAME>${name}<.*?<AMOUNT>(.*?)<`, 'g'))], ([, amount]) =>
          Math.round(Number(amount) * 100),
        );
      expect([
        totals?.expenses,
        0 - ledger('Shop expenses'),
        ledger('Cash short or extra'),
        0 - ledger('Cash'),
      ]).toEqual([spent, spent, missing, cash - opening]);
    }

    while (today < addDays(FIRST_DAY, 14)) {
      if (today === addDays(FIRST_DAY, 4) && chance(0.5)) await enterOpening();
      for (const { work } of tasks.filter(({ on }) => on === today)) await work();
      await sell(shop, [shoe.pair()]);
      drawer += 1000_00;
      // Of a drawer that is short anyway, nobody can tell whether a payment came before its count or after.
      const isShort = Math.abs(open.get(today) ?? 0) >= 100_00;
      // On the first day the float alone leaves 5000_00 open, so only movements before the count
      // can be picked.
      const movement = pick(MOVEMENTS.filter(({ counted }) => counted || !isShort));
      if (movement.counted) await move(movement);
      if (movement.counted && chance(0.3)) await miscount();
      else await count(today, drawer);
      if (!movement.counted) await move(movement);
      await check();
      server.passMinutes(24 * 60);
      today = addDays(today, 1);
      // Assigned into the same object, because the helpers above hold on to `shop`.
      Object.assign(shop, await shop.signIn(shop.staff.id, OWNER_PIN));
    }
  },
);
