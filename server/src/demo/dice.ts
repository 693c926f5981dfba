/** The sample names only what it has made itself, so a miss is a fault of its own. */
export function made<T>(found: T | null | undefined): T {
  if (found === undefined || found === null) throw new Error('The sample data names something that it has not made');
  return found;
}

/** Chance that falls the same way every time. */
export function loadedDice(seed = 2580) {
  let state = seed;
  /** From 0 to just below 1. */
  const roll = () => (state = (state * 48_271) % 2_147_483_647) / 2_147_483_647;
  return {
    roll,
    chance: (share: number) => roll() < share,
    pick: <T>(choices: readonly T[]) => made(choices[Math.floor(roll() * choices.length)]),
  };
}
