import type { Device, PinHolder } from '@mirvo/domain/api/auth.ts';
import Alert from '@mui/material/Alert';
import Avatar from '@mui/material/Avatar';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import ButtonBase from '@mui/material/ButtonBase';
import Divider from '@mui/material/Divider';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import { useQuery } from '@tanstack/react-query';
import { useEffect, useState } from 'react';
import { isApiErrorCode, isNetworkError } from '#platform/apiError.ts';
import { isDesktop } from '#platform/bridge.ts';
import { adoptLanguage, errorMessage, useT } from '#platform/messages.ts';
import { sessionStore, useSession } from '#platform/session.ts';
import { checkServerHealth } from '#topics/offline/serverHealth.ts';
import { initialOf } from '#ui/initial.ts';
import { Loaded } from '#ui/Loaded.tsx';
import { PinPad } from '#ui/PinPad.tsx';
import { usePosting } from '#ui/usePosting.ts';
import { CHOICE_BADGE, CHOICE_TILE } from '../ChoiceRow.tsx';
import { deviceStaffQuery, signInWithPin } from './api.ts';
import { AuthFrame, AuthHeading } from './AuthFrame.tsx';
import { ForgetDevice } from './ForgetDevice.tsx';
import { ServerAddressField } from './ServerAddressField.tsx';

function PeopleGrid({ people, onChoose }: { people: PinHolder[]; onChoose: (id: string) => void }) {
  const t = useT();
  return (
    <>
      <AuthHeading title={t('auth.whoIsWorking')} />
      {people.length === 0 && (
        <Alert severity="info" sx={{ textAlign: 'start' }}>
          {t('auth.noStaffWithPin')}
        </Alert>
      )}
      <Box sx={{ display: 'grid', gridTemplateColumns: 'repeat(auto-fit, minmax(120px, 1fr))', gap: 1 }}>
        {people.map(({ id, name, role }) => (
          <ButtonBase
            key={id}
            onClick={() => onChoose(id)}
            sx={{ ...CHOICE_TILE, flexDirection: 'column', justifyContent: 'flex-start', px: 1, py: 2 }}
          >
            <Avatar aria-hidden sx={{ ...CHOICE_BADGE, width: 48, height: 48, mb: 1 }}>
              {initialOf(name)}
            </Avatar>
            <Typography sx={{ fontWeight: 600, lineHeight: 1.3 }}>{name}</Typography>
            <Typography variant="body2" color="textSecondary">
              {t(`staff.roles.${role}`)}
            </Typography>
          </ButtonBase>
        ))}
      </Box>
    </>
  );
}

interface PinEntryProps {
  device: Device;
  staffId: string;
  /** Missing for a locked person who is no longer in the device's list. */
  person: PinHolder | undefined;
  /** The owner may have given this person a PIN of another length since the list was read. */
  onWrongPin: () => unknown;
}

function PinEntry({ device, staffId, person, onWrongPin }: PinEntryProps) {
  const t = useT();
  const locked = useSession((session) => session.locked);
  const lockedName = useSession((session) => session.staff?.name);
  async function enter(pin: string) {
    try {
      await signInWithPin(device, staffId, pin);
    } catch (error) {
      if (isApiErrorCode(error, 'LOGIN_FAILED')) void onWrongPin();
      throw error;
    }
  }
  const signIn = usePosting(enter, { inline: true });
  return (
    <>
      {locked && <AuthHeading title={t('auth.locked')} />}
      <PinPad
        title={t(locked ? 'auth.lockedSub' : 'auth.pinFor', { name: person?.name ?? lockedName })}
        exact={person?.pinLength}
        busy={signIn.busy}
        error={signIn.error ? errorMessage(signIn.error) : null}
        onSubmit={signIn.run}
      />
    </>
  );
}

const LOOK_MS = 3000;

/** Nobody has to press Retry once the server is back: no connection is open here that would tell. */
function useServersReturn(isGone: boolean, onReturn: () => unknown): void {
  useEffect(() => {
    if (!isGone) return;
    const timer = setInterval(() => void checkServerHealth().then((isBack) => isBack && onReturn()), LOOK_MS);
    return () => clearInterval(timer);
  }, [isGone, onReturn]);
}

/** The screen of a paired device with nobody signed in, and the lock screen. */
export function StaffPinLogin({ device }: { device: Device }) {
  const t = useT();
  const deviceStaff = useQuery(deviceStaffQuery(device));
  const lockedId = useSession((session) => (session.locked ? session.staff?.id : undefined));
  const [chosenId, setChosenId] = useState(lockedId);
  useServersReturn(isNetworkError(deviceStaff.error), deviceStaff.refetch);
  const language = deviceStaff.data?.shop.language;
  useEffect(() => {
    if (language) adoptLanguage(language);
  }, [language]);

  function switchUser() {
    setChosenId(undefined);
    if (lockedId) sessionStore.getState().logout();
    else void deviceStaff.refetch();
  }

  return (
    <AuthFrame>
      <Loaded query={deviceStaff}>
        {({ shop, staff }) => (
          <Stack spacing={1.5} sx={{ textAlign: 'center' }}>
            <Typography color="primary" sx={{ fontWeight: 700, overflowWrap: 'anywhere' }}>
              {shop.name}
            </Typography>
            {chosenId ? (
              <>
                <PinEntry
                  key={chosenId}
                  device={device}
                  staffId={chosenId}
                  person={staff.find(({ id }) => id === chosenId)}
                  onWrongPin={deviceStaff.refetch}
                />
                <Button fullWidth data-way-out onClick={switchUser}>
                  {t('auth.switchUser')}
                </Button>
              </>
            ) : (
              <PeopleGrid people={staff} onChoose={setChosenId} />
            )}
          </Stack>
        )}
      </Loaded>
      <Divider />
      {/* The server may have moved to another address since this counter was paired. */}
      {isDesktop() && !deviceStaff.isSuccess && <ServerAddressField onSaved={() => deviceStaff.refetch()} />}
      <ForgetDevice />
    </AuthFrame>
  );
}
