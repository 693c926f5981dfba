import { sessionStore } from '#platform/session.ts';

/**
 * The shop and device that offline data belongs to. Each operation takes its scope when it starts and keeps it,
 * so that a change of shop half-way cannot put one shop's bills or numbers under another's keys.
 */
export type OfflineScope = `${string}.${string}.`;

interface Pairing {
  shop: { id: string } | null;
  device: { id: string } | null;
}

export function scopeOf({ shop, device }: Pairing): OfflineScope {
  return `${shop?.id ?? 'none'}.${device?.id ?? 'none'}.`;
}

export const currentScope = () => scopeOf(sessionStore.getState());

export const offlineKey = (name: string, scope: OfflineScope) => scope + name;

/** Without a series of its own a device can number nothing, so it keeps no offline data either. */
export const canWorkOffline = () => Boolean(sessionStore.getState().device?.seriesCode);
