/*
 * Shows the lines of an invoice in the shared items card, adding what is particular to an invoice:
 * the salesman as a note and a row of marks under the item. The GST display follows the invoice's
 * tax mode.
 */
import type { InvoicePage, InvoiceLine } from '@mirvo/domain/api/invoices.ts';
import LocalOfferOutlinedIcon from '@mui/icons-material/LocalOfferOutlined';
import Box from '@mui/material/Box';
import Typography from '@mui/material/Typography';
import { useT } from '#platform/messages.ts';
import { formatDate } from '#ui/format.ts';
import { ToneChip } from '#ui/ToneChip.tsx';
import { ItemsCard } from '../documents/ItemsCard.tsx';

export function InvoiceItems({ invoice, lines }: { invoice: InvoicePage; lines: InvoiceLine[] }) {
  return (
    <ItemsCard
      lines={lines}
      pairs={invoice.pairs}
      withGst={invoice.taxMode === 'GST'}
      note={(line) => line.salesmanName}
      marks={(line) => <LineMarks line={line} />}
    />
  );
}

/**
 * The box collapses through :empty when no mark applies, so a plain line gets no stray margin.
 * This relies on conditions that render nothing: returnedQty is compared with 0 because a bare 0
 * would be printed as text and keep the box open.
 */
function LineMarks({ line }: { line: InvoiceLine }) {
  const t = useT();
  return (
    <Box
      sx={{
        display: 'flex',
        flexWrap: 'wrap',
        alignItems: 'center',
        gap: 0.5,
        mt: 0.5,
        '&:empty': { display: 'none' },
      }}
    >
      {line.offerName && <ToneChip tone="success" icon={<LocalOfferOutlinedIcon />} label={line.offerName} />}
      {line.bucket === 'SECONDS' && <ToneChip tone="warning" label={t('billing.line.seconds')} />}
      {line.returnedQty > 0 && (
        <ToneChip tone="info" label={t('billing.invoices.returned', { count: line.returnedQty })} />
      )}
      {line.warrantyTill && (
        <Typography variant="caption" color="textSecondary">
          {t('billing.invoices.warranty', { date: formatDate(line.warrantyTill) })}
        </Typography>
      )}
    </Box>
  );
}
