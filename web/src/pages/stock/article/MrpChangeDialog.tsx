import type { Article } from '@mirvo/domain/api/articles.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import Alert from '@mui/material/Alert';
import Typography from '@mui/material/Typography';
import { useT } from '#platform/messages.ts';
import { stockKeys } from '#topics/footwear/refreshStock.ts';
import { FormDialog } from '#ui/FormDialog.tsx';
import { RadioField } from '#ui/RadioField.tsx';
import { RupeeField } from '#ui/RupeeField.tsx';
import { SwitchField } from '#ui/SwitchField.tsx';
import { TwoLines } from '#ui/TwoLines.tsx';
import { useForm } from '#ui/useForm.ts';
import { changeMrp } from '../api.ts';
import { mrpBelowCost, ownSizeMrps, type TypedPrices } from '../prices.ts';
import { useSeesCost } from '../rights.ts';
import { SizeMrpFields } from '../SizeMrpFields.tsx';

const STICKER_CHOICES = ['keep', 'relabel'] as const;

export function MrpChangeDialog({ article, onClose }: { article: Article; onClose: () => void }) {
  const t = useT();
  const { id, sizes, stockQty, cost } = article;
  const form = useForm<TypedPrices & { stickers: (typeof STICKER_CHOICES)[number] }>({
    mrp: null,
    stickers: 'keep',
    sizeMrp: article.sizeMrp ?? {},
    sizeWise: Object.keys(article.sizeMrp ?? {}).length > 0,
  });
  const { mrp, stickers, sizeWise } = form.values;
  const belowCost = mrpBelowCost({ mrp, cost }, useSeesCost());

  return (
    <FormDialog
      title={t('stock.mrp.title')}
      subtitle={t('stock.mrp.now', { mrp: formatRupees(article.mrp, 0) })}
      canSubmit={Boolean(mrp) && !belowCost}
      onSubmit={() =>
        changeMrp(id, { mrp: mrp ?? 0, keepOldSticker: stickers === 'keep', sizeMrp: ownSizeMrps(form.values, sizes) })
      }
      success={t('stock.mrp.done')}
      refresh={stockKeys(id)}
      onClose={onClose}
    >
      <RupeeField autoFocus label={t('stock.mrp.new')} {...form.field('mrp')} />
      {belowCost && <Alert severity="warning">{t('stock.wizard.belowCost')}</Alert>}
      {stockQty > 0 && (
        <>
          <Typography variant="subtitle2">{t('stock.mrp.inHand', { count: stockQty })}</Typography>
          <RadioField
            {...form.field('stickers')}
            options={STICKER_CHOICES.map((value) => ({
              value,
              label: <TwoLines main={t(`stock.mrp.${value}`)} sub={t(`stock.mrp.${value}Help`)} />,
            }))}
          />
        </>
      )}
      {sizes.length > 1 && <SwitchField label={t('stock.wizard.sizeWise')} {...form.field('sizeWise')} />}
      {sizes.length > 1 && sizeWise && <SizeMrpFields sizes={sizes} mrp={mrp} {...form.field('sizeMrp')} />}
    </FormDialog>
  );
}
