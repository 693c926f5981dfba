import { scriptPart } from '#platform/scriptPart.ts';

const signIn = scriptPart(async () => (await import('./SignInScreens.tsx')).SignInScreens);
const ownerPin = scriptPart(async () => (await import('./OwnerPinSetup.tsx')).OwnerPinSetup);

export const loadSignIn = signIn.load;
export const SignInScreens = signIn.Part;
export const OwnerPinSetup = ownerPin.Part;
