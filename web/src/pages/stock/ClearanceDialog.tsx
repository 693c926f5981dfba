import type { Article } from '@mirvo/domain/api/articles.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import Typography from '@mui/material/Typography';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { stockKeys } from '#topics/footwear/refreshStock.ts';
import { joinParts } from '#ui/format.ts';
import { FormDialog } from '#ui/FormDialog.tsx';
import { RupeeField } from '#ui/RupeeField.tsx';
import { updateArticle } from './api.ts';

interface Props {
  article: Pick<Article, 'id' | 'articleNo' | 'name' | 'mrp'> & { clearancePrice?: number | null };
  onClose: () => void;
}

export function ClearanceDialog({ article, onClose }: Props) {
  const t = useT();
  const { id, mrp } = article;
  const [price, setPrice] = useState(article.clearancePrice ?? null);
  const tooHigh = price !== null && price > mrp;
  return (
    <FormDialog
      compact
      maxWidth="xs"
      title={t('stock.clearance.title')}
      submitLabel={t('stock.clearance.move')}
      canSubmit={Boolean(price) && !tooHigh}
      onSubmit={() => updateArticle(id, { status: 'CLEARANCE', clearancePrice: price })}
      success={t('stock.clearance.done')}
      refresh={stockKeys(id)}
      onClose={onClose}
    >
      <Typography>
        <b>{article.articleNo}</b> · {joinParts(article.name, `${t('footwear.mrp')} ${formatRupees(mrp, 0)}`)}
      </Typography>
      <RupeeField
        autoFocus
        label={t('stock.clearance.price')}
        value={price}
        onChange={setPrice}
        error={tooHigh}
        helperText={t(tooHigh ? 'stock.clearance.tooHigh' : 'stock.clearance.help')}
      />
      {price !== null && !tooHigh && mrp > 0 && (
        <Typography color="success" sx={{ fontWeight: 700 }}>
          {t('stock.clearance.off', { pct: Math.round(((mrp - price) * 100) / mrp) })}
        </Typography>
      )}
    </FormDialog>
  );
}
