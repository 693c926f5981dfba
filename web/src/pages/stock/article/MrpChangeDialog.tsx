/*
 * Asks for an article's new MRP, what to do with the stickers on pairs in hand, and optionally a
 * separate MRP for some sizes. One form holds both what is typed and the prices as last read, and
 * the subtitle, the check for a cut and the request are all worked out from it.
 */
import type { Article } from '@mirvo/domain/api/articles.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import Alert from '@mui/material/Alert';
import Typography from '@mui/material/Typography';
import { useT } from '#platform/messages.ts';
import { readAgain } from '#platform/readAgain.ts';
import { articleRunQuery } from '#topics/footwear/api.ts';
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

/**
 * Used for the starting values and again for every fresh reading, so both have the same shape. The
 * current price is called mrpNow because the form's mrp is the typed one, and spreading these
 * values must not overwrite it. A null sizeMrp becomes an empty object, which leaves sizeWise off;
 * one size with its own price turns it on.
 */
const pricesNow = ({ mrp, sizeMrp }: Article) => ({
  mrpNow: mrp,
  sizeMrp: sizeMrp ?? {},
  sizeWise: Object.keys(sizeMrp ?? {}).length > 0,
});
type PricesNow = ReturnType<typeof pricesNow>;

export function MrpChangeDialog({ article, onClose }: { article: Article; onClose: () => void }) {
  const t = useT();
  const { id, sizes, stockQty, cost } = article;
  const form = useForm<TypedPrices & PricesNow & { stickers: (typeof STICKER_CHOICES)[number] }>({
    mrp: null,
    stickers: 'keep',
    ...pricesNow(article),
  });
  const { mrp, mrpNow, stickers, sizeWise } = form.values;
  // Nobody is asked for more than today's MRP, whatever the sticker says.
  const isCut = mrp !== null && mrp < mrpNow;
  // For a cut, both sticker choices show the same help text. With an MRP of 1000 now, typing 900
  // is a cut, while 1000 or an empty field is not.
  const belowCost = mrpBelowCost({ mrp, cost }, useSeesCost());

  // An empty price and 0 both keep canSubmit false. The sticker question appears only with pairs
  // in stock; without them the choice stays at 'keep', so keepOldSticker goes out as true.
  return (
    <FormDialog
      title={t('stock.mrp.title')}
      subtitle={t('stock.mrp.now', { mrp: formatRupees(mrpNow, 0) })}
      canSubmit={Boolean(mrp) && !belowCost}
      onSubmit={() =>
        changeMrp(id, { mrp: mrp ?? 0, keepOldSticker: stickers === 'keep', sizeMrp: ownSizeMrps(form.values, sizes) })
      }
      source={form.record(async () => pricesNow((await readAgain(articleRunQuery(id))).article))}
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
              label: <TwoLines main={t(`stock.mrp.${value}`)} sub={t(`stock.mrp.${isCut ? 'relabel' : value}Help`)} />,
            }))}
          />
        </>
      )}
      {sizes.length > 1 && <SwitchField label={t('stock.wizard.sizeWise')} {...form.field('sizeWise')} />}
      {sizes.length > 1 && sizeWise && <SizeMrpFields sizes={sizes} mrp={mrp} {...form.field('sizeMrp')} />}
    </FormDialog>
  );
}
