import QrCodeScannerIcon from '@mui/icons-material/QrCodeScanner';
import Box from '@mui/material/Box';
import Paper from '@mui/material/Paper';
import Typography from '@mui/material/Typography';
import { memo } from 'react';
import type { BillCartItem } from '#cart/cart.ts';
import type { BillPreviewLine } from '#cart/pricing.ts';
import { useDebounceValue } from '#platform/debounce.ts';
import { useLookupMasters } from '#platform/masters.ts';
import { useT } from '#platform/messages.ts';
import { BillLineRow, type LineContext } from './BillLineRow.tsx';
import { LINE_COLUMNS, LineList } from './LineList.ts';

type Props = LineContext & { items: BillCartItem[]; lines: BillPreviewLine[]; selected: number };

export const BillLines = memo(function BillLines({ items, lines, selected, ...context }: Props) {
  const t = useT();
  const { colourHex } = useLookupMasters();
  // The server is asked about a line only when the selection has come to rest on it.
  const restingOn = useDebounceValue(items[selected]?.key);
  if (items.length === 0) return <NoLines />;
  return (
    <div>
      {context.wide && <ColumnHeads />}
      <LineList aria-label={t('billing.totals.pairs')}>
        {items.map((item, index) => (
          <BillLineRow
            key={item.key}
            item={item}
            hex={colourHex(item.v.colour)}
            line={lines[index]}
            index={index}
            selected={index === selected}
            showOldest={index === selected && item.key === restingOn}
            {...context}
          />
        ))}
      </LineList>
    </div>
  );
});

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
