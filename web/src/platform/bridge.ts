import type { DesktopBridge } from '@mirvo/domain/bridge.ts';

declare global {
  interface Window {
    mirvoDesktop?: DesktopBridge;
  }
}

/** The desktop shell's bridge, or nothing in a browser. */
export const getDesktopBridge = (): DesktopBridge | undefined => window.mirvoDesktop;

export const isDesktop = (): boolean => getDesktopBridge() !== undefined;
