/*
 * Draws what identifies a pair on the bill, with its tax rate and, where asked, its MRP. The
 * article, colour and size come from the variant. The rate comes from the priced line, and without
 * one the tag is left out and the variant's own MRP is shown.
 */
import type { Variant } from '@mirvo/domain/api/articles.ts';
import { formatPercent, formatRupees } from '@mirvo/domain/money.ts';
import { memo } from 'react';
import { useT } from '#platform/messages.ts';
import type { BillPreviewLine } from '#topics/cart/pricing.ts';
import { ColourDot } from '#topics/footwear/ColourDot.tsx';
import { colourLabel, sizeLabel } from '#topics/footwear/labels.ts';
import { joinParts } from '#ui/format.ts';

interface Props {
  variant: Variant;
  hex: string | null;
  line: BillPreviewLine | undefined;
  /** A phone has no column for the price. */
  showPrice: boolean;
}

export const LineItem = memo(function LineItem({ variant, hex, line, showPrice }: Props) {
  const t = useT();
  // A slabLowBp of 0 rules out the warning. With 500 there, a gstRateBp of 1800 gets the warning
  // tone and one of 500 the success tone.
  const highSlab = line && line.slabLowBp > 0 && line.gstRateBp > line.slabLowBp;
  return (
    <div className="item">
      <strong>{joinParts(variant.articleNo, variant.name)}</strong>
      <div className="detail">
        <ColourDot hex={hex} size={12} />
        <span>
          {colourLabel(variant.colour)}
          {variant.size !== 'FREE' && (
            <>
              {` · ${t('common.size')} `}
              <strong>{sizeLabel(variant.size)}</strong>
            </>
          )}
        </span>
        {line && line.gstRateBp > 0 && (
          <span className={highSlab ? 'tag warning' : 'tag success'}>
            {t('billing.line.gst', { rate: formatPercent(line.gstRateBp) })}
          </span>
        )}
        {showPrice && <span>{`${t('common.mrp')} ${formatRupees(line?.mrp ?? variant.mrp, 0)}`}</span>}
      </div>
    </div>
  );
});
