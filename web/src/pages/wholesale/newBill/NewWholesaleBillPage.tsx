import { formatRupees } from '@mirvo/domain/money.ts';
import Alert from '@mui/material/Alert';
import { useT } from '#platform/messages.ts';
import { PageHeader } from '#ui/PageHeader.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { WholesaleBillSavedDialog } from '../bills/WholesaleBillSavedDialog.tsx';
import { EntryLayout } from '../entry/EntryLayout.tsx';
import { perParty, type ChosenParty } from '../entry/perParty.tsx';
import { WholesaleFrame } from '../frame/WholesaleFrame.tsx';
import { TransportForm } from '../kit/TransportForm.tsx';
import { BillSummary, SaveBillButton } from './BillSummary.tsx';
import { PackedGoodsCard } from './PackedGoodsCard.tsx';
import { newBillDraft, useNewBill } from './useNewBill.ts';

function NewBillScreen(chosen: ChosenParty) {
  const t = useT();
  const bill = useNewBill(chosen);
  return (
    <WholesaleFrame>
      <PageHeader title={t('wholesale.bill.newTitle')} />
      <EntryLayout
        entry={bill.entry}
        summary={<BillSummary bill={bill} />}
        saveButton={<SaveBillButton bill={bill} />}
        onOtherCode={bill.packed.takeCarton}
      >
        <PackedGoodsCard packed={bill.packed} />
        <SectionCard dense title={t('wholesale.tr.title')}>
          <TransportForm eway={bill.ewayAbove !== null} {...bill.form.field('transport')} />
          {bill.ewayAbove !== null && (
            <Alert severity="info" sx={{ mt: 2 }}>
              {t('wholesale.eway.needed', { amount: formatRupees(bill.ewayAbove, 0) })}
            </Alert>
          )}
        </SectionCard>
      </EntryLayout>
      {bill.savedId && <WholesaleBillSavedDialog invoiceId={bill.savedId} onClose={bill.startAnother} />}
    </WholesaleFrame>
  );
}

export const NewWholesaleBillPage = perParty(newBillDraft, NewBillScreen);
