import type { AuthConfig } from '@mirvo/domain/api/auth.ts';
import type { DesktopBridge } from '@mirvo/domain/bridge.ts';
import GoogleIcon from '@mui/icons-material/Google';
import Box from '@mui/material/Box';
import Button, { type ButtonProps } from '@mui/material/Button';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { getDesktopBridge } from '#platform/bridge.ts';
import { isIosHomeScreenApp } from '#platform/device.ts';
import { useT } from '#platform/messages.ts';
import { ErrorAlert } from '#ui/ErrorAlert.tsx';
import { usePosting } from '#ui/usePosting.ts';
import { signInWithGoogle } from '../api.ts';
import { useHandoff } from './handoff.ts';
import { loadGoogleIdentity } from './identityScript.ts';

const GoogleButton = (props: ButtonProps) => (
  <Button fullWidth variant="outlined" size="large" startIcon={<GoogleIcon />} {...props} />
);

function GoogleSignInByHandoff() {
  const t = useT();
  const { ready, waiting, error, start } = useHandoff();
  return (
    <>
      <GoogleButton disabled={!ready || waiting} onClick={start}>
        {t(waiting ? 'auth.googleWaiting' : 'auth.googleButton')}
      </GoogleButton>
      <ErrorAlert error={error} />
    </>
  );
}

function GoogleSignInOnDesktop({ bridge, clientId }: { bridge: DesktopBridge; clientId: string }) {
  const t = useT();
  const [error, setError] = useState<unknown>(null);

  // The button stays usable meanwhile: the person may have closed the browser's tab and want another.
  async function signIn() {
    setError(null);
    const proof = await bridge.googleSignIn(clientId);
    if (proof) await signInWithGoogle(proof);
  }

  return (
    <>
      <GoogleButton onClick={() => void signIn().catch(setError)}>{t('auth.googleButton')}</GoogleButton>
      <ErrorAlert error={error} />
    </>
  );
}

function GoogleSignInInBrowser({ clientId }: { clientId: string }) {
  const box = useRef<HTMLDivElement>(null);
  const [scriptError, setScriptError] = useState<unknown>(null);
  const signIn = usePosting((idToken: string) => signInWithGoogle({ idToken }), { inline: true });
  const onCredential = useEffectEvent(signIn.run);

  useEffect(() => {
    loadGoogleIdentity().then((identity) => {
      if (!box.current) return;
      identity.initialize({ client_id: clientId, callback: ({ credential }) => void onCredential(credential) });
      identity.renderButton(box.current, { theme: 'outline', size: 'large', width: 320, text: 'signin_with' });
    }, setScriptError);
  }, [clientId]);

  return (
    <>
      <Box ref={box} sx={{ display: 'flex', justifyContent: 'center', minHeight: 44 }} />
      <ErrorAlert error={signIn.error ?? scriptError} />
    </>
  );
}

export function GoogleSignInButton({ config }: { config: AuthConfig }) {
  const bridge = getDesktopBridge();
  if (isIosHomeScreenApp()) return <GoogleSignInByHandoff />;
  if (bridge)
    return <GoogleSignInOnDesktop bridge={bridge} clientId={config.googleDesktopClientId || config.googleClientId} />;
  return <GoogleSignInInBrowser clientId={config.googleClientId} />;
}
