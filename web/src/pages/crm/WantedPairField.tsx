import Typography from '@mui/material/Typography';
import { useState, type ReactNode } from 'react';
import { useLookupMasters } from '#platform/masters.ts';
import { ArticlePicker } from '#topics/footwear/ArticlePicker.tsx';
import { PairChip } from '#topics/footwear/PairChip.tsx';
import { SizePicker, type PickedPair } from '#topics/footwear/SizePicker.tsx';
import { ButtonRow } from '#ui/ButtonRow.tsx';

export type WantedPair = Pick<PickedPair, 'variantId' | 'articleId' | 'articleNo' | 'name' | 'colour' | 'size' | 'mrp'>;

interface Props {
  label: string;
  autoFocus?: boolean;
  value: WantedPair | null;
  onChange: (pair: WantedPair | null) => void;
  /** Whether those fields say what is wanted. */
  inWords: boolean;
  /** The fields that describe the pair in words, shown while none is chosen. */
  children: ReactNode;
}

/** A pair that a customer asks for: one of the catalogue, in stock or not, or else whatever is typed. */
export function WantedPairField({ label, autoFocus, value, onChange, inWords, children }: Props) {
  const { colourHex } = useLookupMasters();
  const [articleId, setArticleId] = useState<string | null>(null);
  if (value)
    return (
      <ButtonRow>
        <PairChip {...value} hex={colourHex(value.colour)} onDelete={() => onChange(null)} />
        <Typography>{value.name}</Typography>
      </ButtonRow>
    );

  function pick(pair: WantedPair) {
    setArticleId(null);
    onChange(pair);
  }

  return (
    <>
      <ArticlePicker
        label={label}
        autoFocus={autoFocus}
        inWords={inWords}
        onPick={(article, variant) => (variant ? pick(variant) : setArticleId(article.id))}
      />
      {children}
      {articleId && <SizePicker allowOut articleId={articleId} onPick={pick} onClose={() => setArticleId(null)} />}
    </>
  );
}
