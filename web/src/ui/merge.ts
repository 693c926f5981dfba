import { oneForm } from '@mirvo/domain/text.ts';
import { isRecord } from '#platform/record.ts';

type Members = Record<string, unknown>;

const trimmed = (value: unknown) => (typeof value === 'string' ? oneForm(value).trim() : value);

function membersOf(value: unknown): Members | null {
  if (typeof value === 'object' && value !== null) return { ...value };
  return value == null || value === '' ? {} : null;
}

const namesOf = (one: Members, other: Members) => new Set([...Object.keys(one), ...Object.keys(other)]);

/**
 * Whether a form shows the same with both: missing, null and empty are one, and neither the blank that a phone adds to a
 * word, nor how it writes a letter, nor a new key for a row is a change.
 */
export function isSame(one: unknown, other: unknown): boolean {
  if (Object.is(trimmed(one), trimmed(other))) return true;
  const first = membersOf(trimmed(one));
  const second = membersOf(trimmed(other));
  if (!first || !second) return false;
  return [...namesOf(first, second)].every((name) => name === 'key' || isSame(first[name], second[name]));
}

/** The members that say what a row is about, when it has no id. People change the others. */
const ABOUT = /^(code|name|scope|kind|basis|stage|size|colour)$|Id$/;

function nameOfRow(row: unknown): string {
  if (!isRecord(row)) return oneForm(JSON.stringify(Array.isArray(row) ? row[0] : row));
  if (row.id) return oneForm(JSON.stringify(row.id));
  // An empty member may be left out of one answer and not of the next.
  const about = Object.keys(row).filter((member) => ABOUT.test(member) && !isSame(row[member], null));
  return oneForm(JSON.stringify(about.toSorted().map((member) => [member, row[member]])));
}

/** The members of a record, or the rows of a list by what they are about. Figures in a list mean something only together. */
function partsOf(value: unknown): Members | null {
  if (!Array.isArray(value)) return isRecord(value) ? value : null;
  if (value.some((row) => typeof row === 'number')) return null;
  const parts: Members = {};
  for (const row of value) {
    let name = nameOfRow(row);
    while (name in parts) name += '+';
    parts[name] = row;
  }
  return parts;
}

/**
 * What two people made of one value that both knew in one of its `known` states, the first of them the one that the form
 * was filled in from. Rows that either has added stay. Where both have changed the same, the `newer` one holds, unless
 * `olderHolds`.
 */
export function merge(known: readonly unknown[], older: unknown, newer: unknown, olderHolds = false): unknown {
  if (known.some((state) => isSame(state, newer))) return older;
  if (isSame(known[0], older)) return newer;
  const olderParts = partsOf(older);
  const newerParts = partsOf(newer);
  if (!olderParts || !newerParts || Array.isArray(older) !== Array.isArray(newer)) return olderHolds ? older : newer;
  const states = known.map((state) => partsOf(state) ?? {});
  const merged: Members = {};
  for (const name of namesOf(olderParts, newerParts)) {
    const part = merge(
      states.map((state) => state[name]),
      olderParts[name],
      newerParts[name],
      olderHolds,
    );
    if (part !== undefined) merged[name] = part;
  }
  return Array.isArray(newer) ? Object.values(merged) : merged;
}
