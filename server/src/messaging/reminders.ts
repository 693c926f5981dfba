/*
 * Picks the customers to remind today, either for unpaid udhaar or for a birthday, and writes to
 * them. The preview and the run build their list in the same place, so both follow the same rules
 * about who is due, already reached or skipped. The message log is the memory between runs: it is
 * read to leave people out, and sendMessage adds to it for the next run. The daily run goes
 * through the shops that have a plan, runs the kinds switched on there, and notes the day in the
 * plan.
 */
import type { MessageSendResult, ReminderItem, ReminderPreview, ReminderRun } from '@mirvo/domain/api/messages.ts';
import { addDays, monthEnd, toIstDate, toIstTime } from '@mirvo/domain/dates.ts';
import { REMINDER_KINDS, REMINDER_SWITCHES, type ReminderKind } from '@mirvo/domain/messaging.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import { audit } from '#core/audit.ts';
import { refusal } from '#core/refusal.ts';
import { ShopContext } from '#core/shopContext.ts';
import { devices, staffMembers } from '#core/shopRecords.ts';
import type { ShopServer } from '#core/shopServer.ts';
import { transact } from '#core/transact.ts';
import { customers, type StoredCustomer } from '#customers/records.ts';
import { udhaarRows, unpaidUdhaar } from '#customers/udhaar.ts';
import {
  type LoggedMessage,
  messageLog,
  sendMessage,
  skipReasonOf,
  whatsAppNumberOf,
  withdrawRequest,
} from './sendMessage.ts';
import { reminderPlans, reminderSettingsOf } from './settings.ts';

/**
 * Compared as text, so both sides need two-digit hours: '9:30' would sort after '10:00'.
 */
const DAILY_RUN_TIME = '10:00';

interface Due {
  customer: StoredCustomer;
  /**
   * Holds either a balance with its due date or a date of birth; remind tells them apart by the
   * 'balance' key.
   */
  detail: ReminderItem['detail'];
}

/** Udhaar without a due date is due at once, whatever else is owed until later. */
function udhaarDue(shop: ShopContext): Due[] {
  // One entry that is due brings the customer in. With today at 2025-03-10, entries for 2025-03-10
  // and 2025-04-01 match through the first.
  return udhaarRows(shop)
    .filter(({ customer }) => unpaidUdhaar(shop, customer.id).some(({ dueDate }) => !dueDate || dueDate <= shop.today))
    .map(({ customer, balance, dueDate }) => ({
      customer: customers.get(shop, customer.id),
      detail: { balance, dueDate },
    }));
}

/**
 * Only month and day are compared. Somebody born on 1992-02-29 is matched on 2025-02-28, along
 * with those born on the 28th, and in 2024 on the 29th itself.
 */
function birthdays(shop: ShopContext): Due[] {
  const today = shop.today.slice(5);
  // Somebody born on 29 February is wished on the last day of that month in every year.
  const isToday = (day: string) =>
    day === today || (day === '02-29' && shop.today === monthEnd(`${shop.today.slice(0, 4)}-02`));
  return customers
    .list(shop, { where: { dob: { not: null } }, orderBy: 'name' })
    .flatMap((customer) =>
      customer.dob && isToday(customer.dob.slice(5)) ? { customer, detail: { dob: customer.dob } } : [],
    );
}

/**
 * The last reminder of each customer, by customer. A message sent by hand from the customer's page counts too, but in the
 * free mode none that the test mode wrote, since it reached nobody.
 */
function lastReminders(shop: ShopContext, template: ReminderKind): Map<string | null, LoggedMessage> {
  // The first day of the window is left out. With 7 days and today at 10 March, a reminder of 4
  // March still counts, while one of 3 March does not and the customer is asked again. For
  // birthdays only today counts.
  const days = template === 'UDHAAR_DUE' ? reminderSettingsOf(shop).udhaarRepeatDays : 1;
  const date = { above: addDays(shop.today, -days), to: shop.today };
  // A link that was withdrawn has the status SKIPPED too, so it does not stop a new reminder.
  const reachedNobody = shop.settings.whatsappMode === 'SHARE' ? ['SKIPPED', 'MOCK_SENT'] : ['SKIPPED'];
  const logged = messageLog.list(shop, { where: { template, date } });
  const sent = logged.filter(({ status }) => !reachedNobody.includes(status));
  // A later entry replaces an earlier one of the same customer, so this depends on the list
  // running from oldest to newest.
  return new Map(sent.map((message) => [message.customerId, message]));
}

export function reminderKindOf(text: string): ReminderKind {
  const kind = REMINDER_KINDS.find((known) => known === text);
  if (!kind) throw refusal('REMINDER_KIND_UNKNOWN');
  return kind;
}

const willSend = (item: ReminderItem) => !item.alreadySent && item.skipReason === null;

export function previewReminders(shop: ShopContext, kind: ReminderKind): ReminderPreview {
  const reminders = lastReminders(shop, kind);
  // No earlier reminder is treated like a link still waiting: neither counts as already sent.
  // SHARED does, and so does MOCK_SENT where lastReminders lets it through.
  const items = (kind === 'UDHAAR_DUE' ? udhaarDue(shop) : birthdays(shop)).map(({ customer, detail }) => ({
    customerId: customer.id,
    kind,
    name: customer.name,
    phone: whatsAppNumberOf(customer),
    detail,
    alreadySent: (reminders.get(customer.id)?.status ?? 'SHARE_LINK') !== 'SHARE_LINK',
    skipReason: skipReasonOf(customer, whatsAppNumberOf(customer)),
  }));
  // Each item falls in one group, and already sent goes before a skip reason. Of 10 items with 3
  // already sent, one of them opted out, and 2 more without a valid number, 5 are to send, 3
  // already sent and 2 skipped.
  const toSend = items.filter(willSend).length;
  const alreadySent = items.filter((item) => item.alreadySent).length;
  return {
    mode: shop.settings.whatsappMode,
    counts: { toSend, alreadySent, skipped: items.length - toSend - alreadySent },
    items,
  };
}

function remind(
  shop: ShopContext,
  { customerId, kind, detail }: ReminderItem,
  waiting: LoggedMessage | undefined,
): MessageSendResult {
  // For udhaar, sendMessage replaces this amount with the balance owed at that moment; a birthday
  // text needs no values from here.
  const params: Record<string, string> = 'balance' in detail ? { amount: formatRupees(detail.balance) } : {};
  const request = { template: kind, params, customerId, refType: 'customer', refId: customerId };
  return sendMessage(shop, request, waiting);
}

/** Safe to repeat: whoever has been reminded is left out the next time, and a link that nobody opened is given again. */
export function runReminders(shop: ShopContext, kind: ReminderKind): ReminderRun {
  // Read before the first message goes out, because sending adds to the log and withdraws older
  // links. A waiting link found here lets sendMessage give it back without a second entry.
  const reminders = lastReminders(shop, kind);
  const results = previewReminders(shop, kind).items.map((item) => {
    const { mode, logId, waLink } = willSend(item)
      ? remind(shop, item, reminders.get(item.customerId))
      : ({ mode: 'SKIPPED', logId: null, waLink: null } as const);
    // Applies in a birthday run as well: whoever may not be written to keeps no open request for
    // money.
    if (item.skipReason) withdrawRequest(shop, item.customerId);
    return { mode, logId, waLink, customerId: item.customerId, name: item.name };
  });
  const count = (mode: MessageSendResult['mode']) => results.filter((result) => result.mode === mode).length;
  const counts = { api: count('API'), share: count('SHARE'), skipped: count('SKIPPED') };
  // A run that found nobody leaves no audit entry, but the event below is sent all the same.
  if (results.length > 0) audit(shop, 'REMINDERS_RUN', { kinds: [kind], ...counts }, { entity: 'customer' });
  shop.emit('messaging.reminders');
  return { ...counts, results };
}

/** Once a day for each shop, in the owner's name: at ten, or as soon after as the server is running. */
export function runDailyReminders(server: ShopServer): void {
  const { db } = server;
  const today = toIstDate(server.now());
  // There is no latest hour, so a server started at 15:00 still does that day's run.
  if (toIstTime(server.now()) < DAILY_RUN_TIME) return;
  for (const { shop: scope, record: plan } of db.transaction(() =>
    reminderPlans.acrossShops(db, { lastDailyRun: { not: today } }),
  )) {
    const kinds = REMINDER_KINDS.filter((kind) => plan[REMINDER_SWITCHES[kind]]);
    const [staff, device] = db.transaction(
      () => [staffMembers.first(scope, { where: { isOwner: true } }), devices.first(scope, {})] as const,
    );
    // The shop is not marked as done here, so a later call tries again: a first switch turned on
    // in the afternoon still takes effect the same day.
    if (kinds.length === 0 || !staff || !device) continue;
    // The day is written after all kinds have run and within the same transact call, so a kind
    // that throws leaves the day unmarked.
    transact(server, { shopId: scope.id, staff, device }, (shop) => {
      for (const kind of kinds) runReminders(shop, kind);
      reminderPlans.update(shop, plan.id, { lastDailyRun: today });
    });
  }
}
