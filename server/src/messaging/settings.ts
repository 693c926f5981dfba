/*
 * Reads and saves how a shop sends messages and which reminders run by themselves. The two halves
 * are stored apart, the WhatsApp mode in the shop's profile and the reminders in a plan record,
 * and are joined here into one answer.
 */
import type { MessagingSettings, ReminderSettings, SaveMessagingSettingsRequest } from '@mirvo/domain/api/messages.ts';
import { audit, changedKeys } from '#core/audit.ts';
import { collection } from '#core/collection.ts';
import { ShopContext } from '#core/shopContext.ts';

const ALL_OFF: ReminderSettings = { udhaar: false, birthday: false, udhaarRepeatDays: 7 };

/** One record for each shop, under the shop's id. */
export const reminderPlans = collection<ReminderSettings & { id: string; lastDailyRun?: string }>('reminderPlans');

export function reminderSettingsOf(shop: ShopContext): ReminderSettings {
  // Picks the three settings by name, so lastDailyRun reaches neither the screen nor the audit
  // comparison.
  const { udhaar, birthday, udhaarRepeatDays } = reminderPlans.find(shop, shop.id) ?? ALL_OFF;
  return { udhaar, birthday, udhaarRepeatDays };
}

export function messagingSettings(shop: ShopContext): MessagingSettings {
  return { whatsappMode: shop.settings.whatsappMode, provider: 'MOCK', reminders: reminderSettingsOf(shop) };
}

export function saveMessagingSettings(
  shop: ShopContext,
  { whatsappMode, reminders }: SaveMessagingSettingsRequest,
): MessagingSettings {
  const before = messagingSettings(shop);
  if (whatsappMode) shop.saveProfile({ settings: { ...shop.settings, whatsappMode } });
  // The old record is spread first to keep lastDailyRun; without it, saving after ten would set
  // off a second daily run.
  if (reminders) reminderPlans.put(shop, { ...reminderPlans.find(shop, shop.id), ...reminders, id: shop.id });
  const after = messagingSettings(shop);
  // Saving the same values again leaves no audit entry.
  const keys = changedKeys(before, after);
  if (keys.length > 0) audit(shop, 'MSG_SETTINGS_EDIT', { keys }, { entity: 'settings', before, after });
  return after;
}
