import type { Variant } from '@mirvo/domain/api/articles.ts';

/** At most one of these is open. */
export type CounterDialog =
  | { kind: 'search' | 'camera' | 'discount' | 'lost' | 'guide' | 'customer' | 'pay' }
  | { kind: 'size'; articleId: string }
  | { kind: 'offlineSize'; articleNo: string; name: string; variants: Variant[] };

export type ShowDialog = (dialog: CounterDialog | null) => void;
