import { spendApproval, type ApprovalClaim } from './approvals.ts';
import { ShopContext, type Caller, type UnitOfWork } from './shopContext.ts';
import { shops } from './shopRecords.ts';
import type { ShopServer } from './shopServer.ts';

/** Runs one person's work in one transaction, and announces its events once it is committed. */
export function transact<T>(
  server: ShopServer,
  caller: Caller,
  work: (shop: ShopContext) => T,
  claim: ApprovalClaim = { request: null },
): T {
  const events: UnitOfWork['events'] = new Map();
  const result = server.db.transaction(() => {
    const profile = shops.get({ db: server.db, id: caller.shopId }, caller.shopId);
    const unit: UnitOfWork = { profile, events, approvalNeeds: [] };
    const shop = new ShopContext(server, caller, unit, server.now());
    const answer = work(shop);
    spendApproval(shop, unit.approvalNeeds, claim);
    return answer;
  });
  for (const [event, payload] of events.values()) server.announce(caller.shopId, event, payload);
  return result;
}
