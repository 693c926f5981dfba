import type { Variant } from '@mirvo/domain/api/articles.ts';

export type OnlineDialogState =
  | { kind: 'search' | 'customer' | 'lost' | 'guide' }
  | { kind: 'size'; articleId: string };

/** At most one of these is open. */
export type CounterDialog =
  | OnlineDialogState
  | { kind: 'camera' | 'discount' | 'pay' }
  | { kind: 'offlineSize'; articleNo: string; name: string; variants: Variant[] };

export type ShowDialog = (dialog: CounterDialog | null) => void;

export const isOnlineDialog = ({ kind }: CounterDialog) =>
  ['search', 'customer', 'lost', 'guide', 'size'].includes(kind);
