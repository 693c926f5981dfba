import type { ArticleStatus } from '@mirvo/domain/footwear.ts';
import { useT } from '#platform/messages.ts';
import { ToneChip } from '#ui/ToneChip.tsx';
import type { Tone } from '#ui/tones.ts';

const TONES: Record<ArticleStatus, Tone> = { ACTIVE: 'success', CLEARANCE: 'warning', DISCONTINUED: 'default' };

export function ArticleStatusChip({ status }: { status: ArticleStatus }) {
  const t = useT();
  return <ToneChip label={t(`stock.status.${status}`)} tone={TONES[status]} />;
}
