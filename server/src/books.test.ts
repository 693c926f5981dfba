import { expect, it } from 'vitest';
import { ApiFailure } from '#testing/apiClient.ts';
import { testServer } from '#testing/testServer.ts';
import { checkBooks } from '#testing/walk/books.ts';
import { STEPS } from '#testing/walk/steps.ts';
import { NothingYet, openWorld } from '#testing/walk/world.ts';

const { MIRVO_WALK_STEPS = '60', MIRVO_WALK_SEED = '7' } = process.env;
const server = testServer();

/** The walk asks for nothing impossible on purpose, so these would be a fault of its own or of the server. */
const UNEXPECTED = ['VALIDATION', 'NOT_FOUND', 'SERVER_ERROR', 'ID_CONFLICT', 'FORBIDDEN', 'APPROVAL_REQUIRED'];

it('keeps all books in agreement, whatever happens in the shop', { timeout: 3_600_000 }, async () => {
  const world = await openWorld(server, Number(MIRVO_WALK_SEED));
  const names = Object.entries(STEPS).flatMap(([name, { weight = 1 }]) =>
    Array.from({ length: weight * 2 }, () => name),
  );
  const walked: string[] = [];
  const outcomes: Record<string, number> = {};
  let open = await checkBooks(world);
  while (walked.length < Number(MIRVO_WALK_STEPS)) {
    const name = world.pick(names);
    const step = STEPS[name];
    const outcome = await step?.take(world).catch((error: unknown) => error);
    if (outcome instanceof NothingYet) continue;
    if (typeof outcome === 'number') world.pairs += outcome;
    else if (!(outcome instanceof ApiFailure) || UNEXPECTED.includes(outcome.code)) throw outcome;
    const result = `${name} ${outcome instanceof ApiFailure ? outcome.code : 'booked'}`;
    outcomes[result] = (outcomes[result] ?? 0) + 1;
    walked.push(result);

    const told = `seed ${MIRVO_WALK_SEED}, step ${walked.length}: ${walked.slice(-12).join(', ')}`;
    const before = open;
    open = await checkBooks(world).catch((error: unknown) => {
      throw new Error(told, { cause: error });
    });
    if (!step?.undoes)
      for (const [id, owed] of before) expect(open.get(id) ?? 0, `${told} opened bill ${id}`).toBeLessThanOrEqual(owed);
  }
  if (MIRVO_WALK_STEPS !== '60') console.log(outcomes);
});
