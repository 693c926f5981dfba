import { formatPercent, formatRupees } from '@mirvo/domain/money.ts';
import { useT } from '#platform/messages.ts';
import type { BillPreviewLine } from '#topics/cart/pricing.ts';

/** Offers the small discount that takes a pair down into the low GST slab. */
export function SlabHint({ line, onApply }: { line: BillPreviewLine; onApply: () => void }) {
  const t = useT();
  const rate = formatPercent(line.slabLowBp);
  return (
    <div role="note" className="hint info">
      {line.gapEdge
        ? t('billing.hint.gap', { price: formatRupees(line.gapEdge, 0), rate })
        : t('billing.hint.nudge', { extra: formatRupees(line.slabNudge, 0), rate })}
      <button onClick={onApply}>{t('billing.hint.apply')}</button>
    </div>
  );
}
