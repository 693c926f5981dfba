/*
 * Compares the before and after snapshots of an audit entry and turns the differences into
 * labelled, readable text. Hidden fields are dropped first, then fields whose values match. Those
 * left are shown if they have a label, and otherwise only raise the otherChange flag. The wording
 * of a value depends on its type and, for numbers, on the field's name.
 */
import { formatPercent, formatRupees } from '@mirvo/domain/money.ts';
import { t, tOr } from '#platform/messages.ts';
import { isRecord } from '#platform/record.ts';
import { formatDate, formatDateTime } from '#ui/format.ts';

/** Bookkeeping and secrets, which are neither listed nor counted as a change. */
const AUDIT_HIDDEN_FIELDS = new Set([
  'id',
  'shopId',
  'createdAt',
  'updatedAt',
  'deletedAt',
  'version',
  'pinHash',
  'secretHash',
  'pinFailed',
  'pinLength',
  'lockedUntil',
  'userAgent',
  'sizeSort',
  'setupStep',
  'googleSub',
  'lastSeenAt',
]);

/**
 * Matches a money word anywhere in the name, in any case, unless the name ends in "qty". So
 * creditLimit matches, while oldMrpQty is refused by the lookahead.
 */
const AUDIT_MONEY_FIELD_PATTERN =
  /^(?!.*qty$).*(mrp|wsp|cost|amount|price|paise|charge|total|creditLimit|difference|cash)/i;

const MAX_FIELDS = 30;

export interface FieldChange {
  label: string;
  before: string;
  after: string;
}

const isPlain = (item: unknown) => typeof item === 'string' || typeof item === 'number';

/**
 * Codes with a message, such as MANAGER, become words. Free text and numbers have none and come
 * back unchanged.
 */
const valueLabel = (value: string | number | boolean) => tOr(`audit.values.${value}`, String(value));

function valueText(field: string, value: unknown): string {
  if (value == null || value === '') return '—';
  if (typeof value === 'number') {
    // Basis points are tested before money, so costJumpAlertBp is a percentage although its name
    // contains "cost": 1500 gives 15%.
    if (field.endsWith('Bp')) return formatPercent(value);
    return AUDIT_MONEY_FIELD_PATTERN.test(field) ? formatRupees(value) : String(value);
  }
  if (typeof value === 'boolean') return valueLabel(value);
  // An empty array passes every() and joins to an empty string, which then becomes a dash.
  if (Array.isArray(value) && value.every(isPlain)) return value.map(valueLabel).join(', ') || '—';
  // Objects and arrays with nested values are not spelled out, only reported as changed.
  if (typeof value !== 'string') return t('audit.changed');
  // The pattern is anchored at both ends, so a string with a time part falls through to the
  // date-time test below.
  if (/^\d{4}-\d\d-\d\d$/.test(value)) return formatDate(value);
  return /^\d{4}-\d\d-\d\dT\d\d:\d\d/.test(value) ? formatDateTime(value) : valueLabel(value);
}

/** The changed fields that have a label, as they are shown, and whether any other field changed. */
export function auditDiff(snapshots: { before?: unknown; after?: unknown }): {
  changes: FieldChange[];
  otherChange: boolean;
} {
  // A null, missing or list snapshot counts as an empty record, so a creation shows each of its
  // fields as going from a dash to a value.
  const before = isRecord(snapshots.before) ? snapshots.before : {};
  const after = isRecord(snapshots.after) ? snapshots.after : {};
  // Takes the keys of both sides, so added and removed fields are found too. Values are compared
  // as JSON, with undefined read as null, so a missing note equals a null one.
  const changed = Object.keys({ ...before, ...after }).filter(
    (field) =>
      !AUDIT_HIDDEN_FIELDS.has(field) && JSON.stringify(before[field] ?? null) !== JSON.stringify(after[field] ?? null),
  );
  const changes = changed.flatMap((field) => {
    const label = tOr(`audit.fields.${field}`, '');
    return label ? [{ label, before: valueText(field, before[field]), after: valueText(field, after[field]) }] : [];
  });
  // The flag is worked out before the list is cut to MAX_FIELDS, so it speaks only of missing
  // labels: three changed fields with two labels give true.
  return { changes: changes.slice(0, MAX_FIELDS), otherChange: changes.length < changed.length };
}
