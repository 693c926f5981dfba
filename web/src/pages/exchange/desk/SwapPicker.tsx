/*
 * Offers the pairs that a returned one can be swapped for, as a group of buttons. It loads the
 * stock of the item's article at one location, keeps the cells that suit the reason for the
 * return, and shows each with its count. The pick is the caller's to keep: swap tells which button
 * is pressed, and a press sends up the new pair.
 */
import type { ArticleStock } from '@mirvo/domain/api/articles.ts';
import Alert from '@mui/material/Alert';
import Box from '@mui/material/Box';
import ButtonBase from '@mui/material/ButtonBase';
import Typography from '@mui/material/Typography';
import { useQuery } from '@tanstack/react-query';
import { useT } from '#platform/messages.ts';
import { articleRunQuery } from '#topics/footwear/api.ts';
import { ColourDot } from '#topics/footwear/ColourDot.tsx';
import { describePair } from '#topics/footwear/describePair.ts';
import { colourLabel, pairsText, sizeLabel } from '#topics/footwear/labels.ts';
import { STOCK_TONES } from '#topics/footwear/stockTones.ts';
import { usePairsForSale } from '#topics/footwear/usePairsForSale.ts';
import { Hint } from '#ui/Hint.tsx';
import { LoadingBlock } from '#ui/LoadingBlock.tsx';
import { FOCUS_RING } from '#ui/theme.ts';
import { exchangeErrorText } from '../exchangeError.ts';
import type { ReturnItem, StockedPair, TakenPair } from './pendingExchange.ts';

export interface SwapProps {
  item: ReturnItem;
  /**
   * When undefined, the location from usePairsForSale is used for the stock query.
   */
  locationId: string | undefined;
  swap: TakenPair | undefined;
  /**
   * Null takes the swap back, which happens when the chosen button is pressed again.
   */
  onSwap: (swap: StockedPair | null) => void;
}

/** Every size of the item's colour, or, for a change of colour, its size in each other colour. */
function swapChoices({ rows }: ArticleStock, { articleId, articleNo, name, ...item }: ReturnItem) {
  return rows.flatMap(({ colour, hex, cells }) =>
    cells.flatMap(({ variantId, made, size, mrp, qty, status }) => {
      // For a black pair in size 8, the reason SIZE keeps each black cell, size 8 included. A
      // change of colour keeps size 8 in the colours other than black. The test knows just these
      // two cases, so the picker is to be shown for no other reason.
      const fits = item.reason === 'SIZE' ? colour === item.colour : colour !== item.colour && size === item.size;
      // A cell that is not made or has no variantId is dropped, since a swap is identified by its
      // variant. The article's fields are copied in from the item because the cells do not supply
      // them.
      return fits && made && variantId
        ? { variantId, articleId, articleNo, name, colour, hex, size, mrp, qty, status }
        : [];
    }),
  );
}

const CHOICE = {
  flexDirection: 'column',
  minHeight: 56,
  px: 1,
  borderRadius: 1,
  font: 'inherit',
  '&:focus-visible': FOCUS_RING,
};
/**
 * Placed last in the button's sx list, so that its colours win over the stock tone.
 */
const CHOSEN = { backgroundColor: 'primary.main', color: 'primary.contrastText' };

export function SwapPicker({ item, locationId, swap, onSwap }: SwapProps) {
  const t = useT();
  const sale = usePairsForSale();
  const run = useQuery(articleRunQuery(item.articleId, locationId ?? sale.locationId));
  // The error is tested before the data, so a failed refetch replaces choices that were loaded
  // earlier. Once past it, absent data means that the first load is still under way.
  if (run.error) return <Alert severity="warning">{exchangeErrorText(run.error)}</Alert>;
  if (!run.data) return <LoadingBlock />;

  const bySize = item.reason === 'SIZE';
  const choices = swapChoices(run.data, item);
  const title = bySize
    ? t('exchange.swap.size', { colour: colourLabel(item.colour) })
    : t('exchange.swap.colour', { size: sizeLabel(item.size) });
  return (
    <Box role="group" aria-label={title} sx={{ display: 'grid', gap: 0.75 }}>
      <Hint>{title}</Hint>
      <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: 1 }}>
        {choices.map((choice) => {
          // The returned variant stays among the sizes as a point of reference, but disabled, in
          // the OUT tone and with its own label in place of a count. Among the colours it does not
          // turn up, as its colour is filtered out.
          const isOwn = choice.variantId === item.variantId;
          const chosen = choice.variantId === swap?.variantId;
          // Two counts are in play. The result of forSale decides whether the button works and
          // goes along with the pick as its stock, while the label prints the plain qty. If
          // forSale gave 0 for a qty of 2, the button would be disabled and still read as 2 pairs.
          const stock = sale.forSale(choice.qty);
          const stockText = choice.qty > 0 ? pairsText(choice.qty) : t('footwear.status.OUT');
          return (
            <ButtonBase
              key={choice.variantId}
              aria-pressed={chosen}
              disabled={isOwn || stock <= 0}
              onClick={() => onSwap(chosen ? null : { ...choice, stock })}
              sx={[
                CHOICE,
                { minWidth: bySize ? 68 : 104 },
                STOCK_TONES[isOwn ? 'OUT' : choice.status],
                chosen && CHOSEN,
              ]}
            >
              <Box component="span" sx={{ display: 'flex', alignItems: 'center', gap: 0.75, fontWeight: 700 }}>
                {!bySize && <ColourDot hex={choice.hex} />}
                {bySize ? sizeLabel(choice.size) : colourLabel(choice.colour)}
              </Box>
              <Typography variant="caption">{isOwn ? t('exchange.swap.now') : stockText}</Typography>
            </ButtonBase>
          );
        })}
      </Box>
      {choices.length === 0 && <Typography variant="body2">{t('exchange.swap.none')}</Typography>}
      {swap && (
        <Typography variant="body2" sx={{ fontWeight: 700 }}>
          {t('exchange.swap.picked', { pair: describePair(swap) })}
        </Typography>
      )}
    </Box>
  );
}
