import type { RawMaterial, SavedMaterialPurchase } from '@mirvo/domain/api/production/materials.ts';
import { todayIst } from '@mirvo/domain/dates.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import Button from '@mui/material/Button';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { Link, useSearchParams } from 'react-router';
import { useT } from '#platform/messages.ts';
import { useCurrentShop } from '#platform/shop.ts';
import { enteredBill, type EnteredBill, EnteredBillDialog } from '#topics/suppliers/EnteredBill.tsx';
import { AppDialog } from '#ui/AppDialog.tsx';
import { DateField } from '#ui/DateField.tsx';
import { DefinitionList } from '#ui/DefinitionList.tsx';
import { FieldGrid } from '#ui/FieldGrid.tsx';
import { useKeepTyped } from '#ui/keptPage.ts';
import { LoadingBlock } from '#ui/LoadingBlock.tsx';
import { PageHeader } from '#ui/PageHeader.tsx';
import { useIsNarrowScreen } from '#ui/screen.ts';
import { SectionCard } from '#ui/SectionCard.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import { useForm } from '#ui/useForm.ts';
import { usePosting } from '#ui/usePosting.ts';
import { materialQuery, PRODUCTION_QUERY_ROOT, productionMaterialsQuery, saveMaterialPurchase } from '../api.ts';
import { NoCostNotice, ProductionErrorAlert } from '../kit/failures.tsx';
import { MaterialSupplierPicker } from '../kit/pickers.tsx';
import { useProductionRights } from '../kit/rights.ts';
import { SaveRow } from '../kit/saving.tsx';
import { PurchaseLinesCard, PurchasePaymentCard } from './purchaseCards.tsx';
import { NEW_PURCHASE_LINE, NEXT_BILL, type PurchaseForm, purchaseRequest, withMaterial } from './purchaseForm.ts';
import { RecentPurchases } from './RecentPurchases.tsx';

export function MaterialPurchasePage() {
  const t = useT();
  const { canSeeProductionCost } = useProductionRights();
  const [materialId] = useState(useSearchParams()[0].get('material'));
  const asked = useQuery({ ...materialQuery(materialId ?? ''), enabled: canSeeProductionCost && materialId !== null });
  return (
    <>
      <PageHeader
        back="/production/materials"
        title={t('production.purchase.title')}
        subtitle={canSeeProductionCost && t('production.purchase.subtitle')}
      />
      {canSeeProductionCost ? (
        <>
          {asked.isLoading ? <LoadingBlock /> : <PurchaseEntry material={asked.data?.material ?? null} />}
          <RecentPurchases />
        </>
      ) : (
        <NoCostNotice />
      )}
    </>
  );
}

/** Each bill starts with the material from whose page it was asked for, the first also with its usual supplier. */
function PurchaseEntry({ material }: { material: RawMaterial | null }) {
  const t = useT();
  const narrow = useIsNarrowScreen();
  const shop = useCurrentShop().data;
  const nextBill = { ...NEXT_BILL, lines: [withMaterial(NEW_PURCHASE_LINE, material, shop)] };
  const form = useForm<PurchaseForm>({ supplierId: material?.supplierId ?? null, date: todayIst(), ...nextBill });
  const materials = useQuery(productionMaterialsQuery);
  const [saved, setSaved] = useState<SavedMaterialPurchase | null>(null);
  const [bills, setBills] = useState(0);
  const [entered, setEntered] = useState<EnteredBill | null>(null);
  const needsSupplier = form.values.supplierId === null;
  const request = purchaseRequest(form.values);
  async function save(allowDuplicateBill: true | void, id: string) {
    if (!request) return null;
    return saveMaterialPurchase({ id, ...request, allowDuplicateBill: allowDuplicateBill ?? undefined }).catch(
      (error: unknown) => {
        setEntered(enteredBill(error));
        throw error;
      },
    );
  }
  const saving = usePosting(save, {
    inline: true,
    endsForm: true,
    refresh: [PRODUCTION_QUERY_ROOT, ['suppliers']],
    onSuccess: (answer) => {
      setSaved(answer);
      form.reset({ ...form.values, ...NEXT_BILL });
    },
  });
  useKeepTyped(form.isBegun, saving.savedAway);

  function startNext() {
    // By now, the material's cost is that of the last bill.
    form.reset({ ...form.values, ...nextBill });
    setSaved(null);
    setBills(bills + 1);
  }

  return (
    <>
      <ProductionErrorAlert error={materials.error} />
      {/* The next bill, too, starts with the cursor in it. */}
      <SectionCard key={bills} title={t('production.purchase.bill')}>
        <FieldGrid columns={4}>
          <MaterialSupplierPicker
            autoFocus={!narrow && needsSupplier}
            value={form.values.supplierId}
            onChange={(supplier) => form.set({ supplierId: supplier?.id ?? null })}
          />
          <TextInput
            autoFocus={!narrow && !needsSupplier}
            code="keep"
            label={t('production.purchase.billNo')}
            maxLength={40}
            {...form.field('billNo')}
          />
          <DateField
            look="back"
            clearable
            label={t('production.purchase.billDate')}
            max={todayIst()}
            {...form.field('billDate')}
          />
          <DateField
            look="back"
            orToday
            label={t('production.purchase.receivedOn')}
            max={todayIst()}
            {...form.field('date')}
          />
        </FieldGrid>
      </SectionCard>
      <PurchaseLinesCard {...form.field('lines')} />
      <PurchasePaymentCard form={form} busy={saving.busy} />
      <SaveRow
        label={t('production.purchase.save')}
        posting={{ ...saving, error: enteredBill(saving.error) ? null : saving.error }}
        canSave={request !== null}
      />
      {entered && (
        <EnteredBillDialog
          entered={entered}
          billNo={form.values.billNo}
          onSave={() => saving.run(true)}
          onClose={() => setEntered(null)}
        />
      )}
      {saved && <PurchaseSavedDialog {...saved} onClose={startNext} />}
    </>
  );
}

function PurchaseSavedDialog({ purchase, supplierBalance, onClose }: SavedMaterialPurchase & { onClose: () => void }) {
  const t = useT();
  const actions = (
    <>
      <Button component={Link} to="/production/materials">
        {t('production.materials.title')}
      </Button>
      <Button variant="contained" onClick={onClose}>
        {t('production.purchase.another')}
      </Button>
    </>
  );
  return (
    <AppDialog compact maxWidth="xs" title={t('production.purchase.savedTitle')} actions={actions} onClose={onClose}>
      <DefinitionList
        figures
        rows={[
          [t('production.purchase.entryNo'), purchase.number],
          [t('production.purchase.billTotal'), formatRupees(purchase.total)],
          [t('production.purchase.paidNow'), formatRupees(purchase.paid)],
          [t('production.purchase.supplierBalance'), formatRupees(supplierBalance)],
        ]}
      />
    </AppDialog>
  );
}
