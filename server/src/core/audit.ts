import type { ActivityParams } from '@mirvo/domain/api/journals.ts';
import type { AuditEntry, StaffName } from '@mirvo/domain/api/staff.ts';
import { toIstDate } from '@mirvo/domain/dates.ts';
import type { DeviceKind } from '@mirvo/domain/permissions.ts';
import { collection } from './collection.ts';
import type { Scope } from './database.ts';
import { fingerprint } from './secrets.ts';

/** The sentences that the client can tell; their placeholders name the parameters to give. */
type AuditCode = keyof (typeof import('../../../locales/en/text.json'))['audit'];

interface StoredAuditEntry extends AuditEntry {
  date: string;
  staffId: string;
  entityId: string | null;
}

export const auditEntries = collection<StoredAuditEntry>('audit', { indexes: ['date'] });

/** A `ShopContext`, or as much of one as is known while signing in. */
interface Actor extends Scope {
  staff: StaffName;
  device?: { kind: DeviceKind };
  now: string;
}

type AuditDetails = Partial<Pick<StoredAuditEntry, 'action' | 'entity' | 'entityId' | 'before' | 'after'>>;

/** Writes one line of the activity log. The action is the code unless `details` name another. */
export function audit(shop: Actor, code: AuditCode, params: ActivityParams = {}, details: AuditDetails = {}): void {
  const words = code.toLowerCase().split('_');
  const names = Object.values(params).filter((value) => typeof value === 'string');
  auditEntries.add(shop, {
    at: shop.now,
    date: toIstDate(shop.now),
    staffId: shop.staff.id,
    staffName: shop.staff.name,
    deviceKind: shop.device?.kind ?? null,
    action: details.action ?? code,
    entity: details.entity ?? words[0] ?? '',
    entityId: details.entityId ?? null,
    summaryCode: code,
    summaryParams: params,
    summary: [...words, ...names].join(' '),
    before: details.before ?? null,
    after: details.after ?? null,
  });
}

/** The names of the members that differ, for the `keys` of a sentence. */
export function changedKeys(before: object, after: object): string[] {
  const old = new Map(Object.entries(before));
  return Object.entries(after)
    .filter(([key, value]) => fingerprint(value) !== fingerprint(old.get(key)))
    .map(([key]) => key);
}
