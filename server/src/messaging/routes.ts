/*
 * Registers the messaging endpoints and the daily reminder chore as a side effect of being
 * imported. Each route names the right it needs and, where it takes input, the schema for it, then
 * hands the shop and the values to a function of a neighbouring module. Hardly any rules live
 * here; the exceptions are marking a link as shared and deciding what the message log shows to
 * whom.
 */
import { broadcastRequest, sendBroadcastRequest } from '@mirvo/domain/api/broadcasts.ts';
import {
  messageLogQuery,
  messageSendRequest,
  saveMessagingSettingsRequest,
  saveTemplateRequest,
  type MessageLogPage,
} from '@mirvo/domain/api/messages.ts';
import { chore } from '#core/chores.ts';
import type { Right } from '#core/rights.ts';
import { del, get, post, put } from '#core/route.ts';
import { broadcastDetail, broadcasts, previewBroadcast, sendBroadcast } from './broadcasts.ts';
import { FESTIVAL_TEXTS } from './festivalTexts.ts';
import { previewReminders, reminderKindOf, runDailyReminders, runReminders } from './reminders.ts';
import { messageLog, sendMessage } from './sendMessage.ts';
import { messagingSettings, saveMessagingSettings } from './settings.ts';
import { listTemplates, setTemplate } from './templates.ts';

/** Whoever deals with customers may write to them. */
const WRITES_TO_CUSTOMERS: Right = {
  any: (['billing', 'estimates', 'returns', 'wholesale', 'customers', 'udhaar', 'claims', 'repair'] as const).map(
    (module) => [module, 'view'],
  ),
};

// No waiting link is passed on, so each call that gets through logs a new message, even with the
// same text.
post('/messaging/send', { right: WRITES_TO_CUSTOMERS, body: messageSendRequest, once: true }, ({ shop, body }) =>
  sendMessage(shop, body),
);

/** Whatever has a link can have been opened, from a list that was shown before it was withdrawn. */
post('/messaging/logs/:id/shared', { right: WRITES_TO_CUSTOMERS }, ({ shop, params }) => {
  // Withdrawing changes the status but keeps the link, so a SKIPPED entry can still become SHARED
  // and then counts as a reminder. Entries without a link stay as they are.
  if (messageLog.get(shop, params.id).waLink) messageLog.update(shop, params.id, { status: 'SHARED' });
});

const SEES_MESSAGES = ['customers', 'view'] as const;
const SEES_SETTINGS = ['settings', 'view'] as const;
const EDITS_SETTINGS = ['settings', 'edit'] as const;
/**
 * Offers go to many customers at once and ask for more than the right to view them.
 */
const SENDS_OFFERS = ['customers', 'approve'] as const;

get('/messaging/logs', { right: SEES_MESSAGES, query: messageLogQuery }, ({ shop, query }): MessageLogPage => {
  const { from, to, template, status, q, page, limit } = query;
  // Both template conditions hold together: somebody without 'seeTotals' who filters by DAY_CLOSE
  // gets no rows instead of a refusal.
  const { rows, total } = messageLog.page(shop, {
    where: {
      date: { from, to },
      // The day's summary is for those who may see its totals.
      template: { in: template && [template], not: shop.special('seeTotals') ? undefined : 'DAY_CLOSE' },
      status: { in: status },
    },
    search: { text: q ?? undefined, in: ['phone', 'customerName'] },
    newestFirst: true,
    page,
    limit,
  });
  // Drops the fields that LoggedMessage adds to the entry of the API, so customer and reference
  // ids stay on the server.
  return { rows: rows.map(({ date, customerId, refType, refId, ...entry }) => entry), total };
});

get('/messaging/settings', { right: SEES_SETTINGS }, ({ shop }) => messagingSettings(shop));
put('/messaging/settings', { right: EDITS_SETTINGS, body: saveMessagingSettingsRequest }, ({ shop, body }) =>
  saveMessagingSettings(shop, body),
);

get('/messaging/templates', { right: SEES_SETTINGS }, ({ shop }) => listTemplates(shop));
put(
  '/messaging/templates/:kind/:lang',
  { right: EDITS_SETTINGS, body: saveTemplateRequest },
  ({ shop, params, body }) => setTemplate(shop, params.kind, params.lang, body.text),
);
// Null makes setTemplate remove the shop's own text, after which the standard one is used again.
del('/messaging/templates/:kind/:lang', { right: EDITS_SETTINGS }, ({ shop, params }) =>
  setTemplate(shop, params.kind, params.lang, null),
);

// Looking needs only the right to view, since a preview writes nothing.
get('/messaging/reminders/:kind/preview', { right: SEES_MESSAGES }, ({ shop, params }) =>
  previewReminders(shop, reminderKindOf(params.kind)),
);
// Takes no list from the screen: who is due is worked out afresh, so the result can differ from an
// earlier preview.
post('/messaging/reminders/:kind/run', { right: ['customers', 'create'] }, ({ shop, params }) =>
  runReminders(shop, reminderKindOf(params.kind)),
);
// May be called often, as it returns at once before ten and passes over shops already done today.
chore(runDailyReminders);

get('/messaging/festivals', { right: SENDS_OFFERS }, () => FESTIVAL_TEXTS);
// Only the newest hundred are given, without paging.
get('/messaging/broadcasts', { right: SENDS_OFFERS }, ({ shop }) =>
  broadcasts.list(shop, { newestFirst: true, limit: 100 }),
);
get('/messaging/broadcasts/:id', { right: SENDS_OFFERS }, ({ shop, params }) => broadcastDetail(shop, params.id));
post('/messaging/broadcasts/preview', { right: SENDS_OFFERS, body: broadcastRequest }, ({ shop, body }) =>
  previewBroadcast(shop, body),
);
post('/messaging/broadcasts', { right: SENDS_OFFERS, body: sendBroadcastRequest, once: true }, ({ shop, body }) => ({
  broadcast: sendBroadcast(shop, body),
}));
