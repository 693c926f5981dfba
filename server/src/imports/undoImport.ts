import type { ImportKind } from '@mirvo/domain/imports.ts';
import { articles, barcodes, variants } from '#articles/records.ts';
import { audit, auditEntries } from '#core/audit.ts';
import { linesOf } from '#core/journal.ts';
import { customerLedger, supplierLedger } from '#core/ledgers.ts';
import { postings } from '#core/once.ts';
import { refusal } from '#core/refusal.ts';
import { additions } from '#core/repeats.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { mentionedIds } from '#core/shopDump.ts';
import { reverseStock, stockLevels, stockMoves } from '#core/stockJournal.ts';
import { customers } from '#customers/records.ts';
import { brands, categories } from '#masters/records.ts';
import { messageLog, withdrawRequest } from '#messaging/sendMessage.ts';
import { suppliers } from '#suppliers/records.ts';
import { partyTerms } from '#wholesale/records.ts';
import { isLatestOfKind, jobOf } from './jobs.ts';
import { IMPORT_REF, importAdditions, importJobs, importSource, type StoredImportJob } from './records.ts';

/** These only tell of what once was, and nothing follows an id in them. */
const HISTORY = [auditEntries, postings, additions, importAdditions];

/** Removes what the import itself wrote, and answers the ids that must then stand nowhere. */
type Remover = (shop: ShopContext, job: StoredImportJob, ids: string[]) => string[];

const removeArticles: Remover = (shop, job, ids) => {
  const source = importSource(job);
  const ofAdded = { articleId: { in: ids } };
  const variantIds = variants.list(shop, { where: ofAdded }).map(({ id }) => id);
  barcodes.removeWhere(shop, { variantId: { in: variantIds } });
  variants.removeWhere(shop, ofAdded);
  stockLevels.removeWhere(shop, ofAdded);
  stockMoves.removeWhere(shop, { ...ofAdded, refType: IMPORT_REF });
  articles.removeWhere(shop, { id: { in: ids } });

  const restocked = stockMoves.list(shop, linesOf(source)).map(({ variantId }) => variantId);
  const takenOut = stockMoves.count(shop, {
    where: {
      variantId: { in: restocked },
      refType: { not: IMPORT_REF },
      createdAt: { from: job.committedAt ?? undefined },
      qty: { below: 0 },
    },
  });
  if (takenOut > 0) throw refusal('IMPORT_UNDO_USED');
  const undone = { ...source, noteCode: 'IMPORT_UNDONE', noteParams: { fileName: job.fileName } } as const;
  reverseStock(shop, undone, 'OPENING', { allowNegative: true });
  shop.emit('article.changed');
  shop.emit('stock.changed');
  return [...ids, ...variantIds];
};

/** Answers whose balances they were. What was bought or paid since may rest on the balance that the import gave. */
function removeBalances(
  shop: ShopContext,
  { entries }: Pick<typeof customerLedger, 'entries'> | Pick<typeof supplierLedger, 'entries'>,
  job: StoredImportJob,
): Set<string> {
  const { where } = linesOf(importSource(job));
  const partyIds = new Set(entries.list(shop, { where }).map((entry) => entry.partyId));
  for (const partyId of partyIds)
    if (entries.first(shop, { where: { partyId }, newestFirst: true })?.refId !== job.id)
      throw refusal('IMPORT_UNDO_USED');
  entries.removeWhere(shop, where);
  return partyIds;
}

const REMOVERS: Record<ImportKind, Remover> = {
  ARTICLES: removeArticles,
  CUSTOMERS(shop, job, ids) {
    for (const partyId of removeBalances(shop, customerLedger, job)) withdrawRequest(shop, partyId);
    partyTerms.removeWhere(shop, { id: { in: ids } });
    customers.removeWhere(shop, { id: { in: ids } });
    // Nobody has had these.
    messageLog.removeWhere(shop, { customerId: { in: ids }, status: { in: ['SHARE_LINK', 'SKIPPED'] } });
    return ids;
  },
  SUPPLIERS(shop, job, ids) {
    removeBalances(shop, supplierLedger, job);
    suppliers.removeWhere(shop, { id: { in: ids } });
    return ids;
  },
};

function removeUnusedMasters(shop: ShopContext, ids: string[]): void {
  const used = mentionedIds(shop, ids, [...HISTORY, brands, categories]);
  const unused = { id: { in: ids.filter((id) => !used.has(id)) } };
  brands.removeWhere(shop, unused);
  categories.removeWhere(shop, unused);
}

/**
 * Removes the records, then looks through the whole shop for anything that still names one. If there is, the refusal
 * brings them back with the transaction. So a new kind of document is respected without being listed here.
 */
export function undoImport(shop: ShopContext, id: string): void {
  const job = jobOf(shop, id);
  if (job.status !== 'COMMITTED') throw refusal('IMPORT_NOT_COMMITTED');
  if (!isLatestOfKind(shop, job)) throw refusal('IMPORT_UNDO_NOT_LAST');
  const { ids, masterIds } = importAdditions.get(shop, id);
  if (mentionedIds(shop, REMOVERS[job.kind](shop, job, ids), HISTORY).size > 0) throw refusal('IMPORT_UNDO_USED');
  removeUnusedMasters(shop, masterIds);
  importAdditions.remove(shop, id);
  importJobs.update(shop, id, { status: 'UNDONE', undoneAt: shop.now });
  audit(shop, 'IMPORT_UNDO', { fileName: job.fileName, kind: job.kind }, { entityId: id });
}
