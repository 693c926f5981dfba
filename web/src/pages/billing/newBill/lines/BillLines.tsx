/*
 * Draws the lines of the bill, or a placeholder while the cart is empty. The outer component
 * follows only whether there are lines and whether a bill is leaving, while Rows follows the whole
 * cart and its prices. A scan therefore redraws Rows, and below it the memoised lines whose props
 * have changed.
 */
import QrCodeScannerIcon from '@mui/icons-material/QrCodeScanner';
import Box from '@mui/material/Box';
import Paper from '@mui/material/Paper';
import Typography from '@mui/material/Typography';
import { memo } from 'react';
import { useStore } from 'zustand';
import { useDebounceValue } from '#platform/debounce.ts';
import { useLookupMasters } from '#platform/masters.ts';
import { useT } from '#platform/messages.ts';
import { ToneChip } from '#ui/ToneChip.tsx';
import { useCart } from '../state/cartStore.ts';
import { BillLineRow, type LineContext } from './BillLineRow.tsx';
import { LINE_COLUMNS, LineList } from './LineList.ts';

export const BillLines = memo(function BillLines(props: LineContext) {
  const t = useT();
  const { colourHex } = useLookupMasters();
  // Selecting a boolean instead of the items redraws this component only when the first line comes
  // or the last one goes.
  const empty = useCart(props.store, (cart) => cart.items.length === 0);
  // What is typed by then is for the next bill, and mostly this one has left before anybody looks.
  const leaving = useStore(props.store.state, ({ next }) => next.length > 0);
  // The debounced value holds the notice back when a bill starts to leave. The plain value beside
  // it takes the notice away at once when the bill has left, without waiting for the debounce
  // again.
  const waiting = useDebounceValue(leaving) && leaving && !empty;
  return (
    <Box sx={{ position: 'relative' }}>
      {empty && <NoLines />}
      {waiting && (
        <Box
          role="status"
          sx={{ position: 'absolute', inset: '32px 0 auto', zIndex: 1, textAlign: 'center', pointerEvents: 'none' }}
        >
          <ToneChip label={t('billing.pay.saving')} />
        </Box>
      )}
      {/* The list is there from the start, so that the first scan does not have to set up its styles. */}
      <div hidden={empty}>
        {props.wide && <ColumnHeads />}
        <LineList aria-label={t('billing.totals.pairs')} aria-busy={waiting}>
          <Rows colourHex={colourHex} {...props} />
        </LineList>
      </div>
    </Box>
  );
});

/**
 * A component of its own, so that its subscriptions to the cart and the prices do not redraw the
 * headings and the notice.
 */
function Rows({ colourHex, ...context }: LineContext & { colourHex: (colour: string) => string | null }) {
  const { cart, selected } = useStore(context.store.state);
  // Prices are matched to items by position, so these lines must stand in the order of the cart.
  // An item beyond the end gets undefined, which the row can draw.
  const lines = useStore(context.pricing.state, ({ bill }) => bill.lines);
  // The server is asked about a line only when the selection has come to rest on it.
  const restingOn = useDebounceValue(cart.items[selected]?.key);
  // The hint needs a line that is both selected and rested on. When the selection moves from one
  // line to another, the first loses it at once and the second gets it only after the debounce.
  return cart.items.map((item, index) => (
    <BillLineRow
      key={item.key}
      item={item}
      hex={colourHex(item.v.colour)}
      line={lines[index]}
      selected={index === selected}
      showOldest={index === selected && item.key === restingOn}
      {...context}
    />
  ));
}

/**
 * The padding lines the headings up with the cells below: 15px on the left is a line's 1px border
 * and 14px padding, and 5px on the right is 1px and 4px. The sixth column, with the remove button,
 * has no heading.
 */
const ColumnHeads = memo(function ColumnHeads() {
  const t = useT();
  return (
    <Box
      aria-hidden
      sx={{
        display: 'grid',
        gridTemplateColumns: LINE_COLUMNS,
        padding: '0 5px 6px 15px',
        color: 'text.secondary',
        fontSize: 12,
        fontWeight: 600,
        textAlign: 'right',
      }}
    >
      <Box sx={{ textAlign: 'left' }}>{t('billing.col.item')}</Box>
      <span>{t('common.mrp')}</span>
      <Box sx={{ textAlign: 'center' }}>{t('billing.col.qty')}</Box>
      <span>{t('billing.col.discount')}</span>
      <span>{t('common.amount')}</span>
    </Box>
  );
});

function NoLines() {
  const t = useT();
  return (
    <Paper variant="outlined" sx={{ borderStyle: 'dashed', px: 3, py: { xs: 4, md: 10 }, textAlign: 'center' }}>
      <QrCodeScannerIcon color="secondary" sx={{ fontSize: 56, mb: 1 }} />
      <Typography variant="h6" component="p">
        {t('billing.empty.title')}
      </Typography>
      <Typography color="textSecondary">{t('billing.empty.help')}</Typography>
    </Paper>
  );
}
