/*
 * Lets a person turn push alerts on or off for the browser in use and choose the topics. The state
 * is drawn from three queries: this browser's endpoint, the subscriptions the server lists and the
 * topics it offers. The device counts as on when its endpoint is found in the server's list.
 * Turning on and turning off share one posting, which reads the endpoint and the list again
 * afterwards, so the chip and the buttons follow what was really reached.
 */
import { isPushTopic, PUSH_TOPICS, type PushTopic } from '@mirvo/domain/push.ts';
import NotificationsActiveOutlinedIcon from '@mui/icons-material/NotificationsActiveOutlined';
import Alert from '@mui/material/Alert';
import Button from '@mui/material/Button';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { isDesktop } from '#platform/bridge.ts';
import type { MessageKey } from '#platform/messageKeys.ts';
import { useT } from '#platform/messages.ts';
import { ButtonRow } from '#ui/ButtonRow.tsx';
import { CheckField } from '#ui/CheckField.tsx';
import { ErrorAlert } from '#ui/ErrorAlert.tsx';
import { FieldGrid } from '#ui/FieldGrid.tsx';
import { Hint } from '#ui/Hint.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { ToneChip } from '#ui/ToneChip.tsx';
import { TwoLines } from '#ui/TwoLines.tsx';
import { usePosting } from '#ui/usePosting.ts';
import { deviceEndpointQuery, pushTopicsQuery, sendTestPush, subscriptionsQuery } from './api.ts';
import { disablePush, enablePush, isIosBrowserTab, isPushSupported } from './push.ts';

/**
 * The check comes before PushSettings mounts, because that component reads Notification.permission
 * while rendering and would throw in a browser without it.
 */
export function PushDeviceCard() {
  const t = useT();
  if (isPushSupported()) return <PushSettings />;
  const browserNote = isIosBrowserTab() ? 'messages.push.iosInstall' : 'messages.push.unsupported';
  return (
    <SectionCard title={t(isDesktop() ? 'messages.push.deviceTitleDesktop' : 'messages.push.deviceTitle')}>
      <Alert severity="info">{t(isDesktop() ? 'messages.push.desktopNote' : browserNote)}</Alert>
    </SectionCard>
  );
}

function PushSettings() {
  const t = useT();
  const device = useQuery(deviceEndpointQuery);
  const subscriptions = useQuery(subscriptionsQuery);
  const offered = useQuery(pushTopicsQuery).data ?? PUSH_TOPICS;
  // Null means that no box was touched, so the stored choice shows through. An empty array is
  // different: it is a choice of no topic.
  const [ticked, setTicked] = useState<readonly PushTopic[] | null>(null);

  // Both sides have to know the subscription. One that the browser holds but the server does not
  // list shows as off.
  const listed = subscriptions.data?.find(({ endpoint }) => endpoint === device.data);
  // A listed subscription without topics stands for all of them, since enablePush sends null for a
  // full choice. It falls through to PUSH_TOPICS, as does a device that is not listed.
  const chosen = ticked ?? listed?.topics?.filter(isPushTopic) ?? PUSH_TOPICS;
  // The fallback can contain topics that are not offered and so have no checkbox. With two topics
  // offered and all of PUSH_TOPICS chosen, two are left here, and enablePush still sees a full
  // choice.
  const wanted = offered.filter((topic) => chosen.includes(topic));
  const blocked = Notification.permission === 'denied';

  const change = usePosting(
    async ({ work, done }: { work: () => Promise<void>; done: MessageKey }) => {
      // The state is read again after a failure too, because half of the work may be done:
      // enablePush can subscribe the browser and then fail at the server.
      await work().finally(() => Promise.all([device.refetch(), subscriptions.refetch()]));
      return t(done);
    },
    { inline: true, success: (message) => message },
  );
  // A request that succeeds but reached no device is answered with a warning.
  const test = usePosting(sendTestPush, {
    success: ({ sent }) => (sent > 0 ? t('messages.push.testSent') : [t('messages.push.testNone'), 'warning']),
  });
  const busy = change.busy || test.busy;
  // Changing the topics is the same call as enabling, since a subscription with the current key is
  // reused.
  const turnOn = () =>
    change.run({ work: () => enablePush(wanted, offered), done: listed ? 'common.saved' : 'messages.push.enabled' });
  const turnOff = () => change.run({ work: disablePush, done: 'messages.push.disabled' });

  return (
    <SectionCard
      title={t('messages.push.deviceTitle')}
      actions={
        device.isSuccess && (
          <ToneChip
            label={t(listed ? 'messages.push.on' : 'messages.push.off')}
            tone={listed ? 'success' : 'default'}
          />
        )
      }
    >
      <Stack spacing={1.5}>
        <Hint>{t('messages.push.deviceSub')}</Hint>
        {blocked && <Alert severity="warning">{t('messages.push.blocked')}</Alert>}
        <Typography component="h3" sx={{ fontWeight: 600 }}>
          {t('messages.push.topicsTitle')}
        </Typography>
        <FieldGrid minWidth={280}>
          {offered.map((topic) => (
            <CheckField
              key={topic}
              label={<TwoLines main={t(`messages.push.topics.${topic}`)} sub={t(`messages.push.topicHelp.${topic}`)} />}
              value={chosen.includes(topic)}
              onChange={(on) => setTicked(on ? [...chosen, topic] : chosen.filter((other) => other !== topic))}
            />
          ))}
        </FieldGrid>
        <ErrorAlert error={change.error} />
        <ButtonRow>
          <Button
            variant="contained"
            startIcon={<NotificationsActiveOutlinedIcon />}
            disabled={busy || blocked || wanted.length === 0}
            onClick={() => void turnOn()}
          >
            {t(listed ? 'messages.push.update' : 'messages.push.enable')}
          </Button>
          {listed && (
            <>
              <Button variant="outlined" disabled={busy} onClick={() => void test.run()}>
                {t('messages.push.test')}
              </Button>
              <Button color="error" disabled={busy} onClick={() => void turnOff()}>
                {t('messages.push.disable')}
              </Button>
            </>
          )}
        </ButtonRow>
      </Stack>
    </SectionCard>
  );
}
