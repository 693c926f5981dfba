import { useState } from 'react';
import { useSession } from '#platform/session.ts';
import { CreateShopForm } from './CreateShopForm.tsx';
import './hiddenPage.ts';
import { ShopChooser } from './ShopChooser.tsx';
import { StaffPinLogin } from './StaffPinLogin.tsx';
import { WelcomeScreen } from './WelcomeScreen.tsx';

function GoogleUserScreens() {
  const [creating, setCreating] = useState(false);
  const [createdId, setCreatedId] = useState<string | null>(null);

  function onCreated(id: string) {
    setCreatedId(id);
    setCreating(false);
  }

  if (creating) return <CreateShopForm onBack={() => setCreating(false)} onCreated={onCreated} />;
  return <ShopChooser openId={createdId} onCreate={() => setCreating(true)} />;
}

export function SignInScreens() {
  const userToken = useSession((session) => session.userToken);
  const device = useSession((session) => session.device);
  if (userToken) return <GoogleUserScreens />;
  return device ? <StaffPinLogin device={device} /> : <WelcomeScreen />;
}
