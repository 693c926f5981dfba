/*
 * Draws a read-only table with one column for each size and one line for each given row. Rows do
 * not carry their cells; each has a function that is asked for every size in turn, so header and
 * cells follow the same order of sizes. A cell's tone then decides its colours.
 */
import type { StockLevel } from '@mirvo/domain/footwear.ts';
import { styled } from '@mui/material/styles';
import type { ReactNode } from 'react';
import { sizeLabel } from '#topics/footwear/labels.ts';
import { MARK_COLOUR, MARK_FILL, STOCK_TONES } from '#topics/footwear/stockTones.ts';
import { TABULAR, THEME_COLOURS } from '#ui/theme.ts';

/**
 * Adds two tones to the stock levels: ALERT for marked cells and PLAIN for cells without a fill.
 */
type CellTone = StockLevel | 'ALERT' | 'PLAIN';

export interface SizeCell {
  text: ReactNode;
  bold?: boolean;
  tone?: CellTone;
}

interface SizeCellsRow {
  label: string;
  /**
   * May return undefined for a size the row has nothing for; the cell is then drawn empty and
   * plain, which keeps the columns aligned.
   */
  cell: (size: string) => SizeCell | undefined;
}

/**
 * PLAIN and ALERT are handled before the lookup because STOCK_TONES is indexed here by stock level
 * only.
 */
function cellToneStyle(tone: CellTone = 'PLAIN') {
  if (tone === 'PLAIN') return { backgroundColor: 'transparent', color: THEME_COLOURS.text };
  return tone === 'ALERT' ? { backgroundColor: MARK_FILL, color: MARK_COLOUR } : STOCK_TONES[tone];
}

/**
 * The label column stays in place while the sizes scroll sideways. It needs its opaque background
 * and the zIndex, or the moving cells would show through it or over it.
 */
const Scroller = styled('div')({
  ...TABULAR,
  maxWidth: '100%',
  marginTop: 8,
  overflowX: 'auto',
  '& table': { borderCollapse: 'separate', borderSpacing: 2 },
  '& th': { color: THEME_COLOURS.muted, fontSize: 12, whiteSpace: 'nowrap' },
  '& td': { height: 30, padding: '0 2px', borderRadius: 6, fontSize: 13, textAlign: 'center', whiteSpace: 'nowrap' },
  '& tr > :first-of-type.label': {
    position: 'sticky',
    left: 0,
    zIndex: 1,
    maxWidth: 150,
    paddingRight: 8,
    overflow: 'hidden',
    textOverflow: 'ellipsis',
    textAlign: 'left',
    fontWeight: 400,
    backgroundColor: THEME_COLOURS.white,
  },
});

interface Props {
  sizes: readonly string[];
  /** A row that does not apply may be given as `false`. */
  rows: readonly (SizeCellsRow | false)[];
  cellWidth?: number;
}

/**
 * The tabIndex lets keyboard users focus the scroller and move it with the arrow keys. Sizes and
 * row labels serve as React keys, so each must be unique within its list.
 */
export function SizeCellsTable({ sizes, rows, cellWidth = 44 }: Props) {
  return (
    <Scroller tabIndex={0}>
      <table>
        <thead>
          <tr>
            <td className="label" />
            {sizes.map((size) => (
              <th key={size} scope="col" style={{ minWidth: cellWidth }}>
                {sizeLabel(size)}
              </th>
            ))}
          </tr>
        </thead>
        <tbody>
          {rows
            .filter((row) => row !== false)
            .map((row) => (
              <tr key={row.label}>
                <th scope="row" className="label">
                  {row.label}
                </th>
                {sizes.map((size) => {
                  const cell = row.cell(size);
                  return (
                    <td key={size} style={{ ...cellToneStyle(cell?.tone), fontWeight: cell?.bold ? 700 : 500 }}>
                      {cell?.text}
                    </td>
                  );
                })}
              </tr>
            ))}
        </tbody>
      </table>
    </Scroller>
  );
}
