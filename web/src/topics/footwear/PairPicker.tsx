import type { VariantRecord } from '@mirvo/domain/api/articles.ts';
import { useState } from 'react';
import { ArticlePicker } from './ArticlePicker.tsx';
import { SizePicker } from './SizePicker.tsx';
import { usePairsForSale } from './usePairsForSale.ts';

export interface ChosenPair extends Pick<
  VariantRecord,
  'variantId' | 'articleId' | 'articleNo' | 'name' | 'colour' | 'size' | 'mrp' | 'taxKind' | 'gstRateBp'
> {
  /** How many can leave. */
  stock: number;
}

interface Props {
  label: string;
  onPick: (pair: ChosenPair) => unknown;
  /** For a pair that does not leave: articles and sizes without stock are offered too. */
  allowOut?: boolean;
  locationId?: string | null;
  /** The colour to show first. */
  colour?: string | null;
  autoFocus?: boolean;
  /** See `ArticlePicker`. */
  inWords?: boolean;
}

/** One pair: at once from its barcode, or by its article and then its size. */
export function PairPicker({ label, onPick, autoFocus, inWords, ...sizes }: Props) {
  const [articleId, setArticleId] = useState<string | null>(null);
  const { forSale, needsStock } = usePairsForSale();
  return (
    <>
      <ArticlePicker
        label={label}
        autoFocus={autoFocus}
        inWords={inWords}
        inStockOnly={needsStock && !sizes.allowOut}
        onPick={(article, variant) =>
          variant ? onPick({ ...variant, stock: forSale(variant.stockQty ?? 0) }) : setArticleId(article.id)
        }
      />
      {articleId && (
        <SizePicker
          {...sizes}
          articleId={articleId}
          onClose={() => setArticleId(null)}
          onPick={({ qty, ...pair }) => onPick({ ...pair, stock: forSale(qty) })}
        />
      )}
    </>
  );
}
