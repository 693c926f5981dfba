import type { RestoreResult } from '@mirvo/domain/api/backup.ts';
import { toIstDate } from '@mirvo/domain/dates.ts';
import { renewSeries } from '#auth/devices.ts';
import { afterCommit, refuseAfterCommit, type AfterCommit } from '#core/answers.ts';
import { audit } from '#core/audit.ts';
import { logFailure } from '#core/chores.ts';
import { counters, noteMove } from '#core/numbering.ts';
import { Refusal, refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { countShopRecords, replaceShopRecords, type ShopRecord } from '#core/shopDump.ts';
import { shops, staffMembers } from '#core/shopRecords.ts';
import { atOnce } from '#core/steps.ts';
import { accessTokens, refreshTokens } from '#core/tokens.ts';
import { checkBackup, readRecords, type BackupSummary } from './fileFormat.ts';
import { OUTSIDE_BACKUPS } from './records.ts';
import { backupKey, makeRoom, readParts } from './shelf.ts';
import { requireNoneUnderWay, takeSafetyCopy } from './takeBackup.ts';

/**
 * The copy may be of a shop that was lost with its database; this shop then takes its place. What a shop has only one
 * of (its profile, its reminder plan) stands under the shop's own id, and moves to the new one.
 */
function* underShopId(records: Iterable<ShopRecord>, oldId: string, id: string): Generator<ShopRecord> {
  for (const [table, record] of records) yield [table, record.id === oldId ? { ...record, id } : record];
}

function replaceRecords(shop: ShopContext, summary: BackupSummary, records: Iterable<ShopRecord>): void {
  const counted = counters.list(shop);
  const left = staffMembers.list(shop, { where: { active: false } });
  const leftOut = replaceShopRecords(shop, underShopId(records, summary.shopId, shop.id), OUTSIDE_BACKUPS);
  if (countShopRecords(shop, OUTSIDE_BACKUPS) + leftOut !== summary.rows) throw refusal('RESTORE_VERIFY_FAILED');
  shops.update(shop, shop.id, { code: shop.profile.code });

  // Bills and stickers made since the backup are in people's hands, so their numbers are never given out again.
  for (const counter of counted)
    if (counter.last > (counters.find(shop, counter.id)?.last ?? 0)) counters.put(shop, counter);
  // Their PINs of that day would else open the shop to them again.
  for (const { id } of left) if (staffMembers.find(shop, id)) staffMembers.update(shop, id, { active: false });
  if (summary.shopId !== shop.id) {
    const { formerIds = [] } = shops.get(shop, shop.id);
    shops.update(shop, shop.id, { formerIds: [...formerIds, summary.shopId] });
    noteMove(shop);
    renewSeries(shop);
  }
}

/** The restoring device may still show the outcome; it then signs itself out, and could not renew its token anyway. */
function signEveryoneOut({ server, id, device }: ShopContext): void {
  refreshTokens.revokeWhere(server, ({ shopId }) => shopId === id);
  accessTokens.revokeWhere(server, ({ shopId, deviceId }) => shopId === id && deviceId !== device.id);
}

/** All or nothing, and only after a safety copy, which stays even when the restore fails. */
export function restoreBackup(shop: ShopContext, path: string): AfterCommit {
  requireNoneUnderWay();
  const file = () => readParts(path);
  const key = backupKey(shop.server);
  const summary = atOnce(checkBackup(key, file));
  if (summary.shopId !== shop.id && shops.find({ db: shop.db, id: summary.shopId }, summary.shopId))
    throw refusal('RESTORE_ID_CONFLICT');

  const preRestoreBackup = takeSafetyCopy(shop, path);
  if (!preRestoreBackup) return refuseAfterCommit(refusal('PRE_RESTORE_BACKUP_FAILED'));
  function* whileThereIsRoom() {
    for (const part of file()) {
      makeRoom(shop.server, part.length, path);
      yield part;
    }
  }
  return afterCommit((transact): RestoreResult => {
    try {
      // Emptied now, it needs no room itself to be emptied on a full disk.
      shop.db.shrinkLog();
      return transact((current) => {
        replaceRecords(current, summary, readRecords(key, whileThereIsRoom));
        makeRoom(shop.server, shop.db.bytesToWrite, path);
        const { rows, files } = summary;
        const date = toIstDate(summary.createdAt);
        audit(current, 'BACKUP_RESTORE', { date, rows, files });
        signEveryoneOut(current);
        // Whoever is no longer on the staff would be sent to the sign-in screen before reading how it went.
        if (staffMembers.find(current, current.staff.id)?.active) current.emit('shop.updated');
        return { rows, from: { date }, preRestoreBackup };
      });
    } catch (error) {
      logFailure('A restore', error);
      throw error instanceof Refusal ? error : refusal('RESTORE_FAILED');
    } finally {
      shop.db.shrinkLog();
    }
  });
}
