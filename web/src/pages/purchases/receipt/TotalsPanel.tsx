import type { PurchasePreview } from '@mirvo/domain/api/purchases.ts';
import { formatCount } from '@mirvo/domain/money.ts';
import Divider from '@mui/material/Divider';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import { useT } from '#platform/messages.ts';
import { DefinitionList } from '#ui/DefinitionList.tsx';
import { ErrorAlert } from '#ui/ErrorAlert.tsx';
import { LoadingBlock } from '#ui/LoadingBlock.tsx';
import { Outdated } from '#ui/Outdated.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { billRows, slabRows } from '../documents/amountRows.tsx';
import { Caption } from '../documents/Caption.tsx';
import { useCanSeeCost } from '../purchasing.ts';
import type { Receipt } from './useReceipt.ts';

export function TotalsPanel({ receipt }: { receipt: Receipt }) {
  const t = useT();
  const freePairs = receipt.preview.shown?.totals.freePairs;
  const free = freePairs ? ` (${t('purchases.form.freeIn', { count: freePairs })})` : '';
  return (
    <SectionCard title={t('purchases.form.totals')}>
      <Stack spacing={1}>
        <DefinitionList figures rows={[[t('common.pairs'), formatCount(receipt.pairs) + free]]} />
        <Figures receipt={receipt} />
      </Stack>
    </SectionCard>
  );
}

function Figures({ receipt: { supplier, pairs, rateMissing, preview } }: { receipt: Receipt }) {
  const t = useT();
  if (pairs === 0) return <Caption>{t('purchases.form.typePairs')}</Caption>;
  if (!supplier.value) return <Caption>{t('purchases.form.pickSupplier')}</Caption>;
  if (rateMissing)
    return (
      <Typography variant="body2" color="error">
        {t('purchases.entry.rateNeeded')}
      </Typography>
    );
  return (
    <div>
      <ErrorAlert error={preview.error} onRetry={preview.retry} />
      {preview.shown ? (
        <Amounts preview={preview.shown} hasGstin={Boolean(supplier.value.gstin)} dimmed={preview.outdated} />
      ) : (
        !preview.error && <LoadingBlock />
      )}
    </div>
  );
}

interface AmountsProps {
  preview: PurchasePreview;
  hasGstin: boolean;
  dimmed: boolean;
}

function Amounts({ preview: { totals, taxMode, gstInCost }, hasGstin, dimmed }: AmountsProps) {
  const t = useT();
  const seeCost = useCanSeeCost();
  if (!seeCost || totals.total == null) return null;
  return (
    <Outdated when={dimmed}>
      <DefinitionList figures rows={billRows(totals)} />
      {taxMode === 'NONE' && <Caption>{t('purchases.form.noGst')}</Caption>}
      {taxMode === 'GST' && gstInCost && <Caption>{t('purchases.form.gstInCost')}</Caption>}
      {taxMode === 'GST' && totals.slabs && totals.slabs.length > 0 && (
        <>
          <Divider sx={{ mt: 1 }} />
          <Caption>{t('purchases.inputGst')}</Caption>
          <DefinitionList figures rows={slabRows(totals.slabs)} />
          {!gstInCost && !hasGstin && totals.slabs.some(({ gst }) => gst > 0) && (
            <Caption>{t('purchases.detail.creditNeedsGstin')}</Caption>
          )}
        </>
      )}
    </Outdated>
  );
}
