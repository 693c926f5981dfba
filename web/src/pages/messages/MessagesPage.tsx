/*
 * Frames the messaging pages: a card for the sending mode and tabs for reminders, broadcasts,
 * templates and the log. Rights decide which tabs exist, and the address holds the one that is
 * open. Tabs report through `onBegun` when something has been started, and the page passes that on
 * to `useKeepTyped`. Socket events refresh the log and the broadcast list while the page is open.
 */
import type { WhatsAppMode } from '@mirvo/domain/api/messages.ts';
import { WHATSAPP_MODES } from '@mirvo/domain/shopSettings.ts';
import Alert from '@mui/material/Alert';
import Stack from '@mui/material/Stack';
import { useQuery } from '@tanstack/react-query';
import { type ComponentType, useState } from 'react';
import { useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { useInvalidateOnSocketEvents } from '#platform/socket.ts';
import { isTestMode, messagingSettingsQuery } from '#topics/whatsapp/api.ts';
import { useAddressChoice } from '#ui/address.ts';
import { ButtonRow } from '#ui/ButtonRow.tsx';
import { ChoiceChips } from '#ui/ChoiceChips.tsx';
import { ErrorAlert } from '#ui/ErrorAlert.tsx';
import { Hint } from '#ui/Hint.tsx';
import { useKeepTyped } from '#ui/keptPage.ts';
import { KeptTab } from '#ui/KeptTab.tsx';
import { toOptions } from '#ui/options.ts';
import { PageHeader } from '#ui/PageHeader.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { TabBar } from '#ui/TabBar.tsx';
import { ToneChip } from '#ui/ToneChip.tsx';
import { usePosting } from '#ui/usePosting.ts';
import { broadcastListQuery, MESSAGE_LOG, saveMessagingSettings } from './api.ts';
import { BroadcastsTab } from './broadcasts/BroadcastsTab.tsx';
import { MessageLogTab } from './MessageLogTab.tsx';
import { RemindersTab } from './reminders/RemindersTab.tsx';
import { TemplatesTab } from './templates/TemplatesTab.tsx';

/**
 * The props that a tab is given. A tab may ignore them, as `MessageLogTab` does.
 */
type TabContent = ComponentType<{ onBegun: (isBegun: boolean) => void }>;

const TABS: Record<'reminders' | 'broadcasts' | 'templates' | 'logs', TabContent> = {
  reminders: RemindersTab,
  broadcasts: BroadcastsTab,
  templates: TemplatesTab,
  logs: MessageLogTab,
};

export function MessagesPage() {
  const t = useT();
  const { can } = useCurrentStaffRights();
  // Reminders and logs are open to whoever reaches the page. Someone without the rights for
  // customers and settings gets just those two, and the false entries are filtered out so that the
  // rest keeps its exact tab names.
  const allowed = (
    ['reminders', can('customers', 'approve') && 'broadcasts', can('settings') && 'templates', 'logs'] as const
  ).filter((tab) => tab !== false);
  // Reminders are the fallback because that tab is in the list whatever the rights.
  const [tab, setTab] = useAddressChoice('tab', allowed, 'reminders');
  // One flag shared by the tabs, so the latest report counts, whichever tab it came from.
  const [offerBegun, setOfferBegun] = useState(false);
  useKeepTyped(offerBegun);
  // Maps a server event to the query keys it makes stale: reminders write to the message log, and
  // a finished broadcast changes the broadcast list.
  useInvalidateOnSocketEvents({
    'messaging.reminders': [MESSAGE_LOG],
    'broadcast.done': [broadcastListQuery.queryKey],
  });

  return (
    <>
      <PageHeader title={t('messages.title')} subtitle={t('messages.subtitle')} />
      {can('settings') && <SendModeCard />}
      <TabBar value={tab} onChange={setTab} options={toOptions(allowed, (each) => t(`messages.tabs.${each}`))} />
      {allowed.map((each) => {
        // The capital letter matters: JSX would take a lowercase name for an HTML element.
        const Tab = TABS[each];
        return (
          <KeptTab key={each} shown={each === tab}>
            <Tab onBegun={setOfferBegun} />
          </KeptTab>
        );
      })}
    </>
  );
}

/**
 * Seeing the card takes the `settings` right, which the page checks; changing the mode also takes
 * the right to edit, which is checked here.
 */
function SendModeCard() {
  const t = useT();
  const { can } = useCurrentStaffRights();
  const { data, error } = useQuery(messagingSettingsQuery);
  // Sends the mode alone, without the other messaging settings. The refreshed `messaging` and
  // `shop` queries bring the new mode back, and the chips follow that data rather than a local
  // copy.
  const save = usePosting((whatsappMode: WhatsAppMode) => saveMessagingSettings({ whatsappMode }), {
    inline: true,
    success: t('common.saved'),
    refresh: [['messaging'], ['shop']],
  });
  // There is no mode to show before the settings arrive, so until then the card is nothing but a
  // possible loading error.
  if (!data) return <ErrorAlert error={error} />;

  const mode = data.whatsappMode;
  // The provider counts as well as the mode, so the test notice can't be worked out from the
  // chosen chip alone.
  const isTest = isTestMode(mode, data.provider);
  // Choosing the current mode again saves nothing, and the chips are locked while a save is
  // running, so two changes can't overlap. A failed save shows its error at the top of the card.
  return (
    <SectionCard title={t('messages.mode.title')}>
      <ErrorAlert error={save.error} />
      <Stack spacing={1}>
        <ButtonRow>
          <ChoiceChips
            aria-label={t('messages.mode.title')}
            value={mode}
            options={toOptions(WHATSAPP_MODES, (each) => t(`messages.mode.${each}`))}
            disabled={!can('settings', 'edit') || save.busy}
            onChange={(chosen) => chosen !== mode && void save.run(chosen)}
          />
          {isTest && <ToneChip label={t('messages.mode.testMode')} tone="warning" />}
        </ButtonRow>
        <Hint>{t(`messages.mode.help${mode}`)}</Hint>
        {isTest && <Alert severity="warning">{t('messages.mode.mockNote')}</Alert>}
      </Stack>
    </SectionCard>
  );
}
