import type { Shop, ShopSettings } from '@mirvo/domain/api/shop.ts';
import type { Staff } from '@mirvo/domain/api/staff.ts';
import type { ApprovalKind } from '@mirvo/domain/approvals.ts';
import { toIstDate } from '@mirvo/domain/dates.ts';
import type { SocketEventName } from '@mirvo/domain/events.ts';
import {
  hasModuleRight,
  hasSpecialRight,
  type PermissionAction,
  type PermissionModule,
  type SpecialRight,
} from '@mirvo/domain/permissions.ts';
import type { Database, Scope } from './database.ts';
import { shops, type StoredDevice } from './shopRecords.ts';
import type { ShopServer } from './shopServer.ts';

/** Who is acting, in which shop, from which device. */
export interface Caller {
  shopId: string;
  staff: Staff;
  device: StoredDevice;
  /** Which of the person's sign-ins it is; none for work that the server does by itself. */
  signIn?: string | undefined;
}

export interface ApprovalNeed extends Record<string, unknown> {
  kind: ApprovalKind;
}

/** What one transaction gathers, shared by every context made from its first. */
export interface UnitOfWork {
  profile: Shop;
  events: Map<string, [SocketEventName, object]>;
  approvalNeeds: ApprovalNeed[];
  afterTheFact?: boolean;
}

/** One person at work in one shop at one moment: the first argument of everything that reads or writes its books. */
export class ShopContext implements Scope {
  readonly server: ShopServer;
  readonly db: Database;
  readonly id: string;
  readonly staff: Staff;
  readonly device: StoredDevice;
  readonly signIn: string | undefined;
  /** The ISO instant and the India-time date of this work. Use these, never the machine's clock. */
  readonly now: string;
  readonly today: string;
  readonly #work: UnitOfWork;

  constructor(server: ShopServer, caller: Caller, work: UnitOfWork, now: Date) {
    this.server = server;
    this.db = server.db;
    this.id = caller.shopId;
    this.staff = caller.staff;
    this.device = caller.device;
    this.signIn = caller.signIn;
    this.now = now.toISOString();
    this.today = toIstDate(now);
    this.#work = work;
  }

  get profile(): Shop {
    return this.#work.profile;
  }

  get settings(): ShopSettings {
    return this.#work.profile.settings;
  }

  saveProfile(changes: Partial<Shop>): Shop {
    this.#work.profile = shops.update(this, this.id, changes);
    this.emit('shop.updated');
    return this.profile;
  }

  can(module: PermissionModule, action: PermissionAction = 'view'): boolean {
    return hasModuleRight(this.staff.permissions, module, action);
  }

  special(right: SpecialRight): boolean {
    return hasSpecialRight(this.staff.permissions, right);
  }

  /** Tells the shop's devices, once, after the commit. */
  emit(event: SocketEventName, payload: object = {}): void {
    this.#work.events.set(event + JSON.stringify(payload), [event, payload]);
  }

  /**
   * Marks this work as the late news of something that is done: a bill made offline, whose customer has paid and gone.
   * What the shop has changed since, such as a bank account or a day that it closed, no longer refuses it.
   */
  bookAfterTheFact(): void {
    this.#work.afterTheFact = true;
  }

  get afterTheFact(): boolean {
    return this.#work.afterTheFact === true;
  }

  /**
   * Marks this work as needing an approval, and carries on. Without one it is undone at its end, so the
   * owner is asked once, and only for work that would otherwise go through. The approver is shown `amount`,
   * `pairs`, `articleNo`, `number` and `customer` of the details.
   */
  requireApproval(kind: ApprovalKind, details: Record<string, unknown> = {}): void {
    if (!this.staff.isOwner) this.#work.approvalNeeds.push({ ...details, kind });
  }

  /** For work that is done and cannot wait for an answer: what it would have been asked about, which is now forgotten. */
  waiveApprovals(): ApprovalNeed[] {
    return this.#work.approvalNeeds.splice(0);
  }

  /** The same work on another day (India time) and perhaps by another person, for sample data and imports. */
  at(date: string, time = '12:00', staff = this.staff): ShopContext {
    return this.as(staff, new Date(`${date}T${time}+05:30`));
  }

  /** The same work by another person. */
  as(staff: Staff, now = new Date(this.now)): ShopContext {
    const caller = { shopId: this.id, staff, device: this.device, signIn: this.signIn };
    return new ShopContext(this.server, caller, this.#work, now);
  }
}
