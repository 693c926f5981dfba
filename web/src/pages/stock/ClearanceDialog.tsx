/*
 * Asks for a clearance price and, on submit, sets the article's status to CLEARANCE together with
 * that price. The form starts from the article passed in, while its source can read the article
 * again and supply the same two values. The checks and the discount shown are worked out from the
 * form's values, not from the article.
 */
import type { Article } from '@mirvo/domain/api/articles.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import Typography from '@mui/material/Typography';
import { useT } from '#platform/messages.ts';
import { readAgain } from '#platform/readAgain.ts';
import { articleRunQuery } from '#topics/footwear/api.ts';
import { stockKeys } from '#topics/footwear/refreshStock.ts';
import { joinParts } from '#ui/format.ts';
import { FormDialog } from '#ui/FormDialog.tsx';
import { RupeeField } from '#ui/RupeeField.tsx';
import { useForm } from '#ui/useForm.ts';
import { updateArticle } from './api.ts';

interface Props {
  /**
   * A clearance price that is null or left out means that there is none yet.
   */
  article: Pick<Article, 'id' | 'articleNo' | 'name' | 'mrp'> & { clearancePrice?: number | null };
  onClose: () => void;
}

export function ClearanceDialog({ article, onClose }: Props) {
  const t = useT();
  const { id } = article;
  // `mrp` has no field of its own; it is kept in the form so that a fresh reading brings the price
  // and its upper limit together.
  const form = useForm({ price: article.clearancePrice ?? null, mrp: article.mrp });
  const { price, mrp } = form.values;
  // A price equal to the MRP is still accepted.
  const tooHigh = price !== null && price > mrp;
  // Both an empty price and 0 keep the submit button off. With an MRP of 2000 and a price of 1499
  // the discount is 501 * 100 / 2000 = 25.05, shown as 25. The check for an MRP above 0 avoids a
  // division by zero.
  return (
    <FormDialog
      compact
      maxWidth="xs"
      title={t('stock.clearance.title')}
      submitLabel={t('stock.clearance.move')}
      canSubmit={Boolean(price) && !tooHigh}
      onSubmit={() => updateArticle(id, { status: 'CLEARANCE', clearancePrice: price })}
      source={form.record(async () => {
        const now = (await readAgain(articleRunQuery(id))).article;
        // Has the same shape as the starting values, with a missing price as null here too, so the
        // two can be compared field by field.
        return { price: now.clearancePrice ?? null, mrp: now.mrp };
      })}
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
        {...form.field('price')}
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
