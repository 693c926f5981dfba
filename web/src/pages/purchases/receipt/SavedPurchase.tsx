import type { PurchaseDetailView } from '@mirvo/domain/api/purchases.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import Alert from '@mui/material/Alert';
import Button from '@mui/material/Button';
import { Link } from 'react-router';
import { useT } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { pairsText } from '#topics/footwear/labels.ts';
import { ButtonRow } from '#ui/ButtonRow.tsx';
import { joinParts } from '#ui/format.ts';
import { PageHeader } from '#ui/PageHeader.tsx';
import { PrintLabelsButton } from '../bills/PurchaseLabelsDialog.tsx';
import { UpdatePricesButton } from '../bills/PurchasePriceUpdateDialog.tsx';
import { StartButton } from '../documents/links.tsx';
import { useCanSeeCost } from '../purchasing.ts';

interface Props {
  view: PurchaseDetailView;
  onChange: (view: PurchaseDetailView) => void;
  onNew: () => void;
}

export function SavedPurchase({ view, onChange, onNew }: Props) {
  const t = useT();
  const seeCost = useCanSeeCost();
  const { id, number, supplierName, pairs, total } = view.purchase;
  return (
    <>
      <PageHeader title={t('purchases.form.savedTitle')} back="/purchases" />
      <Alert severity="success" sx={{ mb: 2 }}>
        {joinParts(
          t('purchases.form.saved', { number, supplier: supplierName }),
          pairsText(pairs),
          seeCost && total != null && formatRupees(total),
        )}
      </Alert>
      <ButtonRow>
        <PrintLabelsButton purchaseId={id} />
        <UpdatePricesButton view={view} onSaved={onChange} />
        <Button variant="outlined" component={Link} replace to={path`/purchases/${id}`}>
          {t('purchases.form.view')}
        </Button>
        <StartButton variant="outlined" to={onNew}>
          {t('purchases.new')}
        </StartButton>
      </ButtonRow>
    </>
  );
}
