import type { SetRatio } from '@mirvo/domain/api/masters.ts';
import MoreHorizIcon from '@mui/icons-material/MoreHoriz';
import Box from '@mui/material/Box';
import IconButton from '@mui/material/IconButton';
import Typography from '@mui/material/Typography';
import {
  type ClipboardEvent,
  type KeyboardEvent,
  type ReactNode,
  useEffect,
  useEffectEvent,
  useRef,
  useState,
} from 'react';
import { flushSync } from 'react-dom';
import { FIGURES_ONLY } from '#hands/digits.ts';
import { goToNextText } from '#hands/pressKey.ts';
import { isPuttingBack } from '#hands/scans.ts';
import { useT } from '#platform/messages.ts';
import { tellBeside } from '#platform/toast.ts';
import { atMost } from '#ui/atMost.ts';
import { GridRowTools } from './GridRowTools.tsx';
import { GridScroller, RowHead, TotalRow } from './GridTable.tsx';
import {
  type CellMap,
  type CellPlace,
  type CellWrite,
  type GridRow,
  type GridShape,
  gridTotals,
  type GridValue,
  isBlocked,
  keepFilledOpen,
  type Move,
  nextCell,
  parseCellPairs,
  pastedCells,
  writeCells,
} from './gridValue.ts';
import { sizeLabel } from './labels.ts';

interface Props extends GridShape {
  value: GridValue;
  /**
   * Gets the whole new value, and the cells that were entered, changed or not, or put back by an undo or after a scan.
   * Without it the grid is read-only.
   */
  onChange?: (value: GridValue, entered: GridValue, isPutBack: boolean) => void;
  readOnly?: boolean;
  /** Shown small under the cells (the stock, the pairs ordered), and explained by `hintLabel` under the grid. */
  hints?: CellMap<string | number | null>;
  hintLabel?: ReactNode;
  fillRow?: boolean;
  ratios?: readonly SetRatio[];
  noTotals?: boolean;
  dots?: boolean;
  /** The pair that was scanned has its size take the cursor, each time anew. Otherwise the first size does, once. */
  autoFocus?: boolean | { colour?: string; size?: string };
  /** The row that a press has just added, which takes the cursor. */
  newRow?: string | false;
  /** Where Enter leads after the last size, such as to the next article. Otherwise to the text that comes next. */
  onEnd?: () => void;
}

const ARROWS: Record<string, Move> = {
  ArrowRight: { down: 0, across: 1 },
  ArrowLeft: { down: 0, across: -1 },
  ArrowDown: { down: 1, across: 0 },
  ArrowUp: { down: -1, across: 0 },
};

const wasPutBack = ({ inputType }: InputEvent) => isPuttingBack() || inputType === 'historyUndo';

/** The editor of pair counts by colour and size, made for the keyboard: arrows and Enter move, and blocks paste. */
export function SizeColourGrid({
  value,
  onChange,
  readOnly,
  hints,
  hintLabel,
  fillRow = true,
  ratios = [],
  noTotals,
  dots,
  autoFocus,
  newRow,
  onEnd = goToNextText,
  ...given
}: Props) {
  const t = useT();
  const shape = keepFilledOpen(given, value);
  const { rows, sizes } = shape;
  const table = useRef<HTMLTableElement>(null);
  const [tools, setTools] = useState<{ row: number; anchor: HTMLElement } | null>(null);
  const editable = !readOnly && onChange !== undefined;
  const hasTools = editable && (fillRow || ratios.length > 0);
  const totals = gridTotals(shape, value);
  function write(writes: CellWrite[], isPutBack = false) {
    const entered = writeCells(shape, {}, writes);
    for (const { row, column, pairs } of writes)
      atMost(entered[rows[row]?.key ?? '']?.[sizes[column] ?? ''] ?? pairs, pairs);
    onChange?.(writeCells(shape, value, writes), entered, isPutBack);
  }

  const hasCells = rows.length > 0 && sizes.length > 0;
  const takeCursor = useEffectEvent(() => {
    const { colour, size = '' } = typeof autoFocus === 'object' ? autoFocus : {};
    const row = Math.max(
      0,
      rows.findIndex(({ key }) => key === colour),
    );
    const scanned = table.current?.querySelector<HTMLInputElement>(`[data-place="${row}:${sizes.indexOf(size)}"]`);
    scanned?.focus();
    // What is typed for one that was scanned again takes the place of its figure.
    if (scanned) scanned.select();
    else if (!table.current?.contains(document.activeElement)) table.current?.querySelector('input')?.focus();
  });
  useEffect(() => {
    if (autoFocus && hasCells) takeCursor();
  }, [autoFocus, hasCells]);

  function moveFrom(place: CellPlace, event: KeyboardEvent) {
    const { key, shiftKey } = event;
    // With Shift, an arrow selects a digit.
    const arrow = shiftKey ? undefined : ARROWS[key];
    const move = key === 'Enter' ? { down: 0, across: shiftKey ? -1 : 1, wraps: true } : arrow;
    if (!move) return FIGURES_ONLY.onKeyDown(event);
    event.preventDefault();
    const next = nextCell(shape, place, move);
    if (next) table.current?.querySelector<HTMLElement>(`[data-place="${next.row}:${next.column}"]`)?.focus();
    // A figure that is typed after the last size is not for that one.
    else if (key === 'Enter' && !shiftKey) onEnd();
  }

  function pasteAt(place: CellPlace, event: ClipboardEvent<HTMLInputElement>) {
    const writes = pastedCells(event.clipboardData.getData('text/plain'), place);
    // Words would wipe the cell.
    event.preventDefault();
    if (writes.length === 0) return tellBeside(t('common.typingDropped'));
    flushSync(() => write(writes));
    // As in a spreadsheet, a figure that is typed now takes its place.
    event.currentTarget.select();
  }

  function renderCell({ key, label }: GridRow, size: string, place: CellPlace) {
    if (isBlocked(shape, key, size)) return <div className="cell absent">–</div>;
    const pairs = value[key]?.[size] ?? 0;
    const hint = hints?.[key]?.[size];
    return (
      <>
        {editable ? (
          <input
            className={isBlocked(given, key, size) ? 'cell wrong' : 'cell'}
            autoFocus={key === newRow && place.column === 0}
            data-place={`${place.row}:${place.column}`}
            aria-label={`${label} ${size}`}
            inputMode="numeric"
            autoComplete="off"
            placeholder="0"
            value={pairs || ''}
            // Unlike a change, it also tells of a figure that is typed over the same one.
            onInput={({ currentTarget, nativeEvent }) =>
              write([{ ...place, pairs: parseCellPairs(currentTarget.value) }], wasPutBack(nativeEvent))
            }
            {...FIGURES_ONLY}
            onKeyDown={(event) => moveFrom(place, event)}
            onPaste={(event) => pasteAt(place, event)}
          />
        ) : (
          <div className={pairs ? 'cell' : 'cell zero'}>{pairs || '·'}</div>
        )}
        {hint != null && <div className="hint">{hint}</div>}
      </>
    );
  }

  return (
    <Box sx={{ minWidth: 0 }}>
      <GridScroller tabIndex={editable ? undefined : 0}>
        <table ref={table}>
          <thead>
            <tr>
              <th scope="col">{t('footwear.size')}</th>
              {sizes.map((size) => (
                <th key={size} scope="col">
                  {sizeLabel(size)}
                </th>
              ))}
              {!noTotals && <th scope="col">{t('footwear.total')}</th>}
              {hasTools && <td className="tools" />}
            </tr>
          </thead>
          <tbody>
            {rows.map((gridRow, row) => (
              <tr key={gridRow.key}>
                <RowHead label={gridRow.label} hex={gridRow.hex} dot={dots} />
                {sizes.map((size, column) => (
                  <td key={size}>{renderCell(gridRow, size, { row, column })}</td>
                ))}
                {!noTotals && <td className="total">{totals.byRow[row]}</td>}
                {hasTools && (
                  <td className="tools">
                    <IconButton
                      tabIndex={-1}
                      aria-label={t('footwear.grid.rowTools')}
                      onClick={(event) => setTools({ row, anchor: event.currentTarget })}
                      sx={{ width: 44, height: 44 }}
                    >
                      <MoreHorizIcon />
                    </IconButton>
                  </td>
                )}
              </tr>
            ))}
          </tbody>
          {!noTotals && rows.length > 1 && <TotalRow bySize={totals.bySize} all={totals.all} hasTools={hasTools} />}
        </table>
      </GridScroller>
      {hints && hintLabel && (
        <Typography variant="caption" component="p" color="textSecondary" sx={{ px: 0.5 }}>
          {hintLabel}
        </Typography>
      )}
      {hasTools && (
        <GridRowTools
          anchor={tools?.anchor}
          title={tools && rows[tools.row]?.label}
          fillRow={fillRow}
          ratios={ratios}
          onFill={(pairsOf) =>
            tools && write(sizes.map((size, column) => ({ row: tools.row, column, pairs: pairsOf(size) })))
          }
          onClose={() => setTools(null)}
        />
      )}
    </Box>
  );
}
