/*
 * Lists variants as buttons in headed groups, each showing a size and the pairs in stock, and
 * hands the one pressed to the caller. It fetches nothing itself: the stock comes with the
 * variants, and the shop's settings help decide which buttons can be pressed.
 */
import type { Variant } from '@mirvo/domain/api/articles.ts';
import type { Shop } from '@mirvo/domain/api/shop.ts';
import { pairsForSale } from '@mirvo/domain/footwear.ts';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Typography from '@mui/material/Typography';
import { useT } from '#platform/messages.ts';
import { colourLabel, sizeLabel } from '#topics/footwear/labels.ts';
import { AppDialog } from '#ui/AppDialog.tsx';
import { joinParts } from '#ui/format.ts';

interface Props {
  title: string;
  /**
   * A variant without a stock figure counts as 0 pairs. The label goes by that count alone, while
   * pairsForSale decides whether the button can be pressed.
   */
  variants: Variant[];
  shop: Shop | null;
  /**
   * A pick calls this and then onClose, so onClose alone does not mean that the cashier cancelled.
   */
  onPick: (variant: Variant) => void;
  onClose: () => void;
}

/** Stands in for the size picker while the server is out of reach, with the stock as this device last saw it. */
export function VariantChooserDialog({ title, variants, shop, onPick, onClose }: Props) {
  const t = useT();
  // Within one article the colour is enough of a heading. Two articles that both come in black
  // need their number and name in it, or their sizes would fall into one group.
  const isOneArticle = new Set(variants.map(({ articleId }) => articleId)).size === 1;
  // A Map keeps the order in which its keys first appear, so the groups follow the order of the
  // variants.
  const groups = Map.groupBy(variants, ({ articleNo, name, colour }) =>
    isOneArticle ? colourLabel(colour) : joinParts(articleNo, name, colourLabel(colour)),
  );
  return (
    <AppDialog title={title} onClose={onClose} actions={<Button onClick={onClose}>{t('common.cancel')}</Button>}>
      {[...groups].map(([heading, pairs]) => (
        <div key={heading} role="group" aria-label={heading}>
          <Typography variant="subtitle2" gutterBottom>
            {heading}
          </Typography>
          <Box sx={{ display: 'grid', gridTemplateColumns: 'repeat(auto-fill, minmax(72px, 1fr))', gap: 1 }}>
            {pairs
              .map((variant) => ({ variant, stock: variant.stock ?? 0 }))
              .map(({ variant, stock }) => (
                <Button
                  key={variant.variantId}
                  variant="outlined"
                  disabled={pairsForSale(stock, shop?.settings) <= 0}
                  onClick={() => {
                    onPick(variant);
                    onClose();
                  }}
                  sx={{
                    flexDirection: 'column',
                    px: 0.5,
                    py: 1,
                    fontSize: 20,
                    '& small': { fontSize: 11, fontWeight: 500 },
                  }}
                >
                  {sizeLabel(variant.size)}{' '}
                  <small>{stock > 0 ? t('footwear.pairs', { count: stock }) : t('footwear.status.OUT')}</small>
                </Button>
              ))}
          </Box>
        </div>
      ))}
    </AppDialog>
  );
}
