import type { ArticleStock, StockCell, StockRow } from '@mirvo/domain/api/articles.ts';
import WarningAmberRoundedIcon from '@mui/icons-material/WarningAmberRounded';
import Box from '@mui/material/Box';
import Stack from '@mui/material/Stack';
import { Fragment } from 'react';
import { useT } from '#platform/messages.ts';
import { joinParts } from '#ui/format.ts';
import { withEmpty } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { THEME_COLOURS } from '#ui/theme.ts';
import { GridScroller, RowHead, TotalRow } from './GridTable.tsx';
import { colourLabel, sizeLabel } from './labels.ts';
import { StockCellBox } from './StockCellBox.tsx';
import { StockLegend } from './StockLegend.tsx';
import { MARK_COLOUR, MARK_FILL, STOCK_MARKS } from './stockTones.ts';

interface Props {
  run: ArticleStock;
  onCell?: (cell: StockCell, row: StockRow) => void;
  locationId?: string | null;
  onLocation?: (locationId: string | null) => void;
  legend?: boolean;
}

const BROKEN_RUN = {
  position: 'sticky',
  left: 0,
  display: 'flex',
  alignItems: 'center',
  gap: 0.5,
  width: 'fit-content',
  px: 1,
  py: 0.25,
  borderRadius: '6px',
  fontSize: 12,
  fontWeight: 700,
  color: MARK_COLOUR,
  bgcolor: MARK_FILL,
};

const hasMarks = (cell: StockCell) => cell.oldMrpQty > 0 || STOCK_MARKS.some(({ key }) => cell[key] > 0);

/** An article's stock by colour and size. */
export function StockGrid({ run, onCell, locationId, onLocation, legend = true }: Props) {
  const t = useT();
  const locations = run.byLocation.map(({ id, name, qty }) => ({ value: id, label: `${name} · ${qty}` }));
  return (
    <Stack spacing={1.5} sx={{ minWidth: 0 }}>
      {onLocation && locations.length > 1 && (
        <OptionSelect
          label={t('footwear.location')}
          value={locationId}
          onChange={(id) => onLocation(id || null)}
          options={withEmpty(t('footwear.allLocations'), locations)}
          sx={{ maxWidth: 280 }}
        />
      )}
      <GridScroller tabIndex={onCell ? undefined : 0}>
        <table>
          <thead>
            <tr>
              <th scope="col">{t('footwear.size')}</th>
              {run.sizes.map((size) => (
                <th
                  key={size}
                  scope="col"
                  style={run.coreSizes.includes(size) ? { color: THEME_COLOURS.text } : { fontWeight: 500 }}
                >
                  {sizeLabel(size)}
                </th>
              ))}
              <th scope="col">{t('footwear.total')}</th>
            </tr>
          </thead>
          <tbody>
            {run.rows.map((row) => (
              <Fragment key={row.colour}>
                <tr>
                  <RowHead label={colourLabel(row.colour)} hex={row.hex} />
                  {row.cells.map((cell) => (
                    <td key={cell.size}>
                      <StockCellBox
                        cell={cell}
                        label={`${colourLabel(row.colour)} ${cell.size}`}
                        onClick={onCell && cell.variantId ? () => onCell(cell, row) : undefined}
                      />
                    </td>
                  ))}
                  <td className="total">{row.total}</td>
                </tr>
                {row.broken && (
                  <tr>
                    <td colSpan={run.sizes.length + 2}>
                      <Box sx={BROKEN_RUN}>
                        <WarningAmberRoundedIcon sx={{ fontSize: 16 }} />
                        {joinParts(t('footwear.broken'), t('footwear.missing', { sizes: row.missing.join(', ') }))}
                      </Box>
                    </td>
                  </tr>
                )}
              </Fragment>
            ))}
          </tbody>
          {run.rows.length > 1 && <TotalRow bySize={run.sizeTotals.map(({ qty }) => qty)} all={run.total} />}
        </table>
      </GridScroller>
      {legend && <StockLegend marks={run.rows.some((row) => row.cells.some(hasMarks))} />}
    </Stack>
  );
}
