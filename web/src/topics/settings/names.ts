import { comparable, undotted } from '@mirvo/domain/text.ts';

/** Equal but for letter case, stray blanks and the dots below Indian letters, which many leave out. */
export const isSpeltAlike = (one: string, other: string) => undotted(comparable(one)) === undotted(comparable(other));

/** Whether every name is filled in and differs from the others. */
export function namesAreUnique(rows: readonly { name: string }[]): boolean {
  const names = new Set(rows.map(({ name }) => comparable(name)));
  return !names.has('') && names.size === rows.length;
}

/** A name in another script has no letters to make a code of, so it gets one from the clock. */
function codeFromName(name: string, taken: ReadonlySet<string>): string {
  const letters = name
    .toUpperCase()
    .replace(/[^A-Z\d]+/g, '_')
    .replace(/^_|_$/g, '');
  const base = letters.slice(0, 20) || `X${Date.now().toString(36).toUpperCase()}`;
  let code = base;
  for (let count = 2; taken.has(code); count++) code = `${base}_${count}`;
  return code;
}

/** Gives each new row its code. Records name a row by its code, so that renaming never changes one. */
export function fillCodesFromNames<Row extends { code: string; name: string }>(rows: readonly Row[]): Row[] {
  const taken = new Set(rows.map(({ code }) => code));
  return rows.map((row) => {
    const code = row.code || codeFromName(row.name, taken);
    taken.add(code);
    return { ...row, code, name: row.name.trim() };
  });
}
