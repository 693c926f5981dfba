/*
 * Fills a colour's pairs from a number of whole sets: the person picks a ratio and a count, sees
 * the pairs of one set and the total, and the expanded sizes go to `onFill`. The caller decides
 * what they replace.
 */
import type { SetRatio } from '@mirvo/domain/api/masters.ts';
import { expandSetRatio, pairsPerSet } from '@mirvo/domain/footwear.ts';
import type { SizeQty } from '@mirvo/domain/purchasing.ts';
import Alert from '@mui/material/Alert';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { FormDialog } from '#ui/FormDialog.tsx';
import { IntegerField } from '#ui/IntegerField.tsx';
import { namedOptions } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { SizeRowsTable } from '../documents/ArticleGroups.tsx';

interface Props {
  ratios: readonly SetRatio[];
  /**
   * Gets the pairs of all sets together. With 1, 2 and 1 pairs in a set, 3 sets give 3, 6 and 3,
   * which is 12 pairs.
   */
  onFill: (pairs: SizeQty) => void;
  onClose: () => void;
}

export function SizeSetFillDialog({ ratios, onFill, onClose }: Props) {
  const t = useT();
  const [ratioId, setRatioId] = useState('');
  // Neither null nor 0 can be submitted.
  const [sets, setSets] = useState<number | null>(null);
  // Nothing is chosen at first, so the first ratio stands in. Without any ratio this is undefined,
  // and a notice takes the place of the fields.
  const ratio = ratios.find(({ id }) => id === ratioId) ?? ratios[0];
  return (
    <FormDialog
      compact
      maxWidth="xs"
      title={t('purchases.sets.title')}
      submitLabel={t('purchases.sets.fill')}
      canSubmit={Boolean(ratio && sets)}
      onSubmit={() => ratio && onFill(expandSetRatio(ratio, sets ?? 0))}
      onClose={onClose}
    >
      {ratio ? (
        <>
          <OptionSelect
            amountNext
            label={t('purchases.sets.ratio')}
            options={namedOptions(ratios)}
            value={ratio.id}
            onChange={setRatioId}
          />
          <SizeRowsTable sizes={ratio.sizes} rows={[{ label: t('common.pairs'), qty: expandSetRatio(ratio, 1) }]} />
          <IntegerField
            autoFocus
            label={t('purchases.sets.count')}
            max={9999}
            value={sets}
            onChange={setSets}
            helperText={sets ? t('purchases.sets.makes', { sets, count: sets * pairsPerSet(ratio) }) : ' '}
          />
        </>
      ) : (
        <Alert severity="info">{t('purchases.sets.none')}</Alert>
      )}
    </FormDialog>
  );
}
