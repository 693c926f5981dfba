import type { Variant } from '@mirvo/domain/api/articles.ts';
import type { Shop } from '@mirvo/domain/api/shop.ts';
import { pairsForSale } from '@mirvo/domain/footwear.ts';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Typography from '@mui/material/Typography';
import { useT } from '#platform/messages.ts';
import { colourLabel, sizeLabel } from '#topics/footwear/labels.ts';
import { AppDialog } from '#ui/AppDialog.tsx';

interface Props {
  title: string;
  variants: Variant[];
  shop: Shop | null;
  onPick: (variant: Variant) => void;
  onClose: () => void;
}

/** Stands in for the size picker while the server is out of reach, with the stock as this device last saw it. */
export function VariantChooserDialog({ title, variants, shop, onPick, onClose }: Props) {
  const t = useT();
  const colours = [...new Set(variants.map(({ colour }) => colour))];
  return (
    <AppDialog title={title} onClose={onClose} actions={<Button onClick={onClose}>{t('common.cancel')}</Button>}>
      {colours.map((colour) => (
        <div key={colour} role="group" aria-label={colourLabel(colour)}>
          <Typography variant="subtitle2" gutterBottom>
            {colourLabel(colour)}
          </Typography>
          <Box sx={{ display: 'grid', gridTemplateColumns: 'repeat(auto-fill, minmax(72px, 1fr))', gap: 1 }}>
            {variants
              .filter((variant) => variant.colour === colour)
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
