/*
 * Tells from the desktop bridge, the pointer, the screen and the user agent what kind of device
 * the app runs on, and makes up a name for it, such as `Counter (Windows)`.
 */
import type { DeviceKind } from '@mirvo/domain/permissions.ts';
import { isDesktop } from './bridge.ts';

const KIND_WORDS: Record<DeviceKind, string> = { DESKTOP: 'Counter', TABLET: 'Tablet', PHONE: 'Phone' };

/** In this order: an iPhone's user agent also says "Mac". */
const SYSTEMS: [RegExp, string][] = [
  [/android/i, 'Android'],
  [/ipad|iphone/i, 'iOS'],
  [/windows/i, 'Windows'],
  [/mac/i, 'Mac'],
];

/**
 * Where `matchMedia` does not exist, every condition counts as unmet.
 */
export const matchesMedia = (condition: string): boolean =>
  typeof matchMedia === 'function' && matchMedia(condition).matches;

export function detectDeviceKind(): DeviceKind {
  const hasMouse = matchesMedia('(pointer: fine)') && !matchesMedia('(pointer: coarse)');
  if (isDesktop() || (hasMouse && screen.width >= 1024)) return 'DESKTOP';
  // The shorter side decides, so turning the device changes nothing: 800 by 1280 is a tablet, 390
  // by 844 a phone.
  return Math.min(screen.width, screen.height) >= 600 ? 'TABLET' : 'PHONE';
}

export function defaultDeviceName(kind: DeviceKind): string {
  const system = SYSTEMS.find(([mark]) => mark.test(navigator.userAgent))?.[1] ?? 'Device';
  return `${KIND_WORDS[kind]} (${system})`;
}

/** An iPad presents itself as a Mac, but a Mac has no touch screen. */
export const isIos = (): boolean =>
  /iphone|ipad|ipod/i.test(navigator.userAgent) || (navigator.platform === 'MacIntel' && navigator.maxTouchPoints > 1);

export const isIosHomeScreenApp = (): boolean => 'standalone' in navigator && navigator.standalone === true;
