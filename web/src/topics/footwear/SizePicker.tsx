/*
 * Lets the user choose a colour and then a size of one article, and hands the pair to `onPick`.
 * `SizePicker` mounts the dialog only when there is an article, and `OpenSizePicker` loads its run
 * and keeps the chosen colour. A picked pair is put together from three levels: article, colour
 * row and size cell. One rule, `canPick`, decides for the chips, the size buttons and the notice
 * alike what can be taken.
 */
import type { Article, StockCell, StockRow } from '@mirvo/domain/api/articles.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import Alert from '@mui/material/Alert';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import ButtonBase from '@mui/material/ButtonBase';
import Chip from '@mui/material/Chip';
import Typography from '@mui/material/Typography';
import { useQuery } from '@tanstack/react-query';
import { type ReactNode, useId, useState } from 'react';
import { useT } from '#platform/messages.ts';
import { AppDialog } from '#ui/AppDialog.tsx';
import { joinParts } from '#ui/format.ts';
import { Loaded } from '#ui/Loaded.tsx';
import { articleRunQuery } from './api.ts';
import { ColourDot } from './ColourDot.tsx';
import { colourLabel, sizeLabel } from './labels.ts';
import { STOCK_TONES } from './stockTones.ts';
import { usePairsForSale } from './usePairsForSale.ts';

/**
 * `qty` is the cell's count as loaded, not what can leave. `PairPicker` works that out from it
 * with `forSale`.
 */
export interface PickedPair
  extends
    Pick<StockCell, 'size' | 'qty' | 'mrp' | 'barcode' | 'oldMrp' | 'oldMrpQty'>,
    Pick<StockRow, 'colour' | 'hex'>,
    Pick<Article, 'taxKind' | 'gstRateBp'> {
  variantId: string;
  articleId: string;
  articleNo: string;
  name: string;
}

interface Props {
  open?: boolean;
  articleId: string | null | undefined;
  onClose: () => void;
  onPick: (pair: PickedPair) => unknown;
  /** Without one, a pair that leaves is looked for at the main location, and any other everywhere. */
  locationId?: string | null;
  /** For a pair that does not leave: sizes without stock can be picked too. */
  allowOut?: boolean;
  /** The colour to show first. */
  colour?: string | null;
}

export function SizePicker({ open = true, ...props }: Props) {
  // Another article or colour makes another key and so a fresh picker. Without it `chosenColour`
  // would keep the choice made for the article before.
  return open && props.articleId ? <OpenSizePicker key={`${props.articleId} ${props.colour}`} {...props} /> : null;
}

function OpenSizePicker({ articleId, onClose, onPick, locationId, allowOut = false, colour }: Props) {
  const t = useT();
  const [chosenColour, setChosenColour] = useState(colour);
  const sale = usePairsForSale();
  const place = locationId ?? (allowOut ? null : sale.locationId);
  // The place of a pair that leaves comes from `sale`, so the article is held back until that has
  // loaded. With `allowOut` the place does not depend on it and the query need not wait.
  const run = useQuery(articleRunQuery(allowOut || !sale.isLoading ? articleId : null, place));
  const canPick = (qty: number) => allowOut || sale.forSale(qty) > 0;
  const article = run.data?.article;

  function pick(row: StockRow, { variantId, size, qty, mrp, barcode, oldMrp, oldMrpQty }: StockCell) {
    // A cell without a variant cannot be picked: nothing is handed on and the dialog stays open.
    if (!article || !variantId) return;
    const { id, articleNo, name, taxKind, gstRateBp } = article;
    onPick({
      variantId,
      articleId: id,
      articleNo,
      name,
      colour: row.colour,
      hex: row.hex,
      size,
      qty,
      mrp,
      barcode,
      oldMrp,
      oldMrpQty,
      taxKind,
      gstRateBp,
    });
    // Comes after `onPick` but does not wait for a promise from it, so the dialog closes while the
    // caller may still be at work.
    onClose();
  }

  return (
    <AppDialog
      title={article ? joinParts(article.articleNo, article.name) : t('footwear.sizePicker.title')}
      subtitle={article && `${t('footwear.mrp')} ${formatRupees(article.mrp, 0)}`}
      onClose={onClose}
      actions={<Button onClick={onClose}>{t('common.cancel')}</Button>}
    >
      <Loaded query={run}>
        {({ rows }) => {
          // The chosen colour wins even when it is out. Otherwise the first row with stock is
          // shown: with Black at 0 and Tan at 5, that is Tan. If all are out it is the first row,
          // and with no rows `shown` is undefined and no sizes are drawn.
          const shown = rows.find((row) => row.colour === chosenColour) ?? rows.find((row) => row.total > 0) ?? rows[0];
          return (
            <>
              <Choices label={t('footwear.colour')}>
                <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: 1 }}>
                  {rows.map((row) => (
                    <ColourChip
                      key={row.colour}
                      row={row}
                      chosen={row === shown}
                      faded={!canPick(row.total)}
                      onClick={() => setChosenColour(row.colour)}
                    />
                  ))}
                </Box>
              </Choices>
              {shown && <Sizes row={shown} canPick={canPick} onPick={(cell) => pick(shown, cell)} />}
            </>
          );
        }}
      </Loaded>
    </AppDialog>
  );
}

function Choices({ label, children }: { label: string; children: ReactNode }) {
  // Two of these groups stand in the dialog at once, so each needs its own id for its label.
  const labelId = useId();
  return (
    <Box role="group" aria-labelledby={labelId}>
      <Typography id={labelId} variant="subtitle2" color="textSecondary" sx={{ mb: 1 }}>
        {label}
      </Typography>
      {children}
    </Box>
  );
}

function ColourChip({
  row,
  chosen,
  faded,
  onClick,
}: {
  row: StockRow;
  chosen: boolean;
  /**
   * Changes the look only. The chip can still be pressed, so the sizes of a colour that is out can
   * be seen.
   */
  faded: boolean;
  onClick: () => void;
}) {
  return (
    <Chip
      icon={<ColourDot hex={row.hex} size={18} />}
      label={
        <>
          {colourLabel(row.colour)} · <b>{row.total}</b>
        </>
      }
      aria-pressed={chosen}
      color={chosen ? 'primary' : 'default'}
      variant={chosen ? 'filled' : 'outlined'}
      onClick={onClick}
      sx={{ height: 44, px: 1, borderRadius: 22, fontSize: 15, opacity: faded ? 0.55 : 1 }}
    />
  );
}

/**
 * A size can have pairs and still be disabled, when `forSale` leaves none of them. The disabled
 * rule then gives it the tone of one that is out, over the tone of its own status.
 */
const SIZE_BUTTON = {
  flexDirection: 'column',
  minHeight: 60,
  p: 0.5,
  borderRadius: 1,
  font: 'inherit',
  fontSize: 12,
  '&:hover': { filter: 'brightness(0.95)' },
  '&.Mui-disabled': { ...STOCK_TONES.OUT, opacity: 0.7 },
};

interface SizesProps {
  row: StockRow;
  canPick: (qty: number) => boolean;
  onPick: (cell: StockCell) => void;
}

function Sizes({ row, canPick, onPick }: SizesProps) {
  const t = useT();
  // Sizes that are not made, or have no variant to hand on, are left out. A made size without
  // stock stays, disabled unless `canPick` allows it.
  const offered = row.cells.filter((cell) => cell.made && cell.variantId);
  // Goes through all cells of the row, not just the offered ones, and makes one text for each size
  // that still has pairs at an old price.
  const oldMrps = row.cells
    .filter((cell) => cell.oldMrpQty > 0)
    .map(({ size, oldMrpQty, oldMrp }) =>
      t('footwear.sizePicker.oldMrp', { size, count: oldMrpQty, mrp: formatRupees(oldMrp, 0) }),
    );
  return (
    <>
      <Choices label={t('footwear.size')}>
        <Box sx={{ display: 'grid', gridTemplateColumns: 'repeat(auto-fill, minmax(72px, 1fr))', gap: 1 }}>
          {offered.map((cell) => (
            <ButtonBase
              key={cell.size}
              disabled={!canPick(cell.qty)}
              onClick={() => onPick(cell)}
              sx={{ ...SIZE_BUTTON, ...STOCK_TONES[cell.status] }}
            >
              <b style={{ fontSize: 20, lineHeight: 1.2 }}>{sizeLabel(cell.size)}</b>{' '}
              {cell.qty > 0 ? t('footwear.pairs', { count: cell.qty }) : t('footwear.status.OUT')}
            </ButtonBase>
          ))}
        </Box>
      </Choices>
      {!canPick(row.total) && <Alert severity="info">{t('footwear.sizePicker.allOut')}</Alert>}
      {oldMrps.length > 0 && (
        <Typography variant="caption" color="textSecondary">
          {joinParts(...oldMrps)}
        </Typography>
      )}
    </>
  );
}
