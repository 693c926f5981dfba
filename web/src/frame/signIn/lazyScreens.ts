import { lazy } from 'react';

export const loadSignIn = () => import('./SignInScreens.tsx');

export const SignInScreens = lazy(async () => ({ default: (await loadSignIn()).SignInScreens }));
export const OwnerPinSetup = lazy(async () => ({ default: (await import('./OwnerPinSetup.tsx')).OwnerPinSetup }));
