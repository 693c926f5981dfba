/*
 * Lists the barcodes linked to a size and lets those with the edit right remove one after
 * confirming. It loads its own data from the variant id, and a removal refreshes that same query,
 * so the list follows without help from the parent.
 */
import type { VariantBarcode } from '@mirvo/domain/api/stock.ts';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Typography from '@mui/material/Typography';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { ConfirmDialog } from '#ui/ConfirmDialog.tsx';
import { ErrorAlert } from '#ui/ErrorAlert.tsx';
import { removeVariantBarcode, variantBarcodesQuery } from '../api.ts';

/** The supplier barcodes of a size, as a section of its dialog. */
export function VariantBarcodesDialog({ variantId }: { variantId: string }) {
  const t = useT();
  const mayEdit = useCurrentStaffRights().can('stock', 'edit');
  const query = variantBarcodesQuery(variantId);
  const { data: barcodes = [], error, refetch } = useQuery(query);
  // Keeps the whole record, because the confirmation shows the barcode's text while the request
  // needs its id. Null means that nothing is being asked.
  const [removing, setRemoving] = useState<VariantBarcode | null>(null);
  // Draws nothing while loading or when the size has no barcodes, so no heading stands over an
  // empty list. A failed load does get through, to show the error and its retry. The hooks must
  // stay above this return.
  if (barcodes.length === 0 && !error) return null;

  return (
    <div>
      <Typography component="h3" variant="subtitle2">
        {t('stock.cell.supplierBarcodes')}
      </Typography>
      <ErrorAlert error={error} onRetry={refetch} />
      {barcodes.map((linked) => (
        <Box key={linked.id} sx={{ display: 'flex', alignItems: 'center', gap: 1 }}>
          <Typography variant="body2" sx={{ flex: 1, overflowWrap: 'anywhere' }}>
            {linked.barcode}
          </Typography>
          {mayEdit && (
            <Button size="small" color="error" onClick={() => setRemoving(linked)}>
              {t('stock.cell.removeBarcode')}
            </Button>
          )}
        </Box>
      ))}
      {removing && (
        <ConfirmDialog
          danger
          title={t('stock.cell.removeBarcodeTitle')}
          body={t('stock.cell.removeBarcodeBody', { barcode: removing.barcode })}
          confirmLabel={t('stock.cell.removeBarcode')}
          onConfirm={() => removeVariantBarcode(removing.id)}
          success={t('stock.cell.barcodeRemoved')}
          refresh={[query.queryKey]}
          onClose={() => setRemoving(null)}
        />
      )}
    </div>
  );
}
