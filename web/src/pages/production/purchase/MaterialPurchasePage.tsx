import type { RawMaterial, SavedMaterialPurchase } from '@mirvo/domain/api/production/materials.ts';
import { todayIst } from '@mirvo/domain/dates.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import Button from '@mui/material/Button';
import { useQuery, type UseQueryResult } from '@tanstack/react-query';
import { useState } from 'react';
import { Link, useSearchParams } from 'react-router';
import { useT } from '#platform/messages.ts';
import { useCurrentShop } from '#platform/shop.ts';
import { AppDialog } from '#ui/AppDialog.tsx';
import { DateField } from '#ui/DateField.tsx';
import { DefinitionList } from '#ui/DefinitionList.tsx';
import { FieldGrid } from '#ui/FieldGrid.tsx';
import { useKeepTyped } from '#ui/keptPage.ts';
import { PageHeader } from '#ui/PageHeader.tsx';
import { useIsNarrowScreen } from '#ui/screen.ts';
import { SectionCard } from '#ui/SectionCard.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import { type Form, useForm } from '#ui/useForm.ts';
import { usePosting } from '#ui/usePosting.ts';
import { PRODUCTION_QUERY_ROOT, productionMaterialsQuery, saveMaterialPurchase } from '../api.ts';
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
  return (
    <>
      <PageHeader
        back="/production/materials"
        title={t('production.purchase.title')}
        subtitle={canSeeProductionCost && t('production.purchase.subtitle')}
      />
      {canSeeProductionCost ? (
        <>
          <PurchaseEntry />
          <RecentPurchases />
        </>
      ) : (
        <NoCostNotice />
      )}
    </>
  );
}

/** Opened from a material's page, an empty bill starts with that material and its usual supplier. */
function useStartMaterial(
  { values, isBegun, reset }: Form<PurchaseForm>,
  materials: UseQueryResult<RawMaterial[]>,
): void {
  const [params] = useSearchParams();
  const shop = useCurrentShop().data;
  const [seenAt, setSeenAt] = useState(0);
  if (materials.dataUpdatedAt === seenAt) return;
  setSeenAt(materials.dataUpdatedAt);
  const material = materials.data?.find(({ id }) => id === params.get('material'));
  // Whoever has emptied the line wants another.
  if (material && !isBegun && values.lines === NEXT_BILL.lines)
    reset({
      ...values,
      lines: [withMaterial(NEW_PURCHASE_LINE, material, shop)],
      supplierId: values.supplierId ?? material.supplierId,
    });
}

function PurchaseEntry() {
  const t = useT();
  const narrow = useIsNarrowScreen();
  const isForMaterial = useSearchParams()[0].has('material');
  const form = useForm<PurchaseForm>({ supplierId: null, date: todayIst(), ...NEXT_BILL });
  const materials = useQuery(productionMaterialsQuery);
  useStartMaterial(form, materials);
  const [saved, setSaved] = useState<SavedMaterialPurchase | null>(null);
  const [bills, setBills] = useState(0);
  const isFilledIn = !isForMaterial || materials.isSuccess;
  const needsSupplier = form.values.supplierId === null;
  const request = purchaseRequest(form.values);
  const saving = usePosting((_: void, id) => request && saveMaterialPurchase({ id, ...request }), {
    inline: true,
    endsForm: true,
    refresh: [PRODUCTION_QUERY_ROOT, ['suppliers']],
    onSuccess: (answer) => {
      setSaved(answer);
      form.reset({ ...form.values, ...NEXT_BILL });
    },
  });
  useKeepTyped(form.isBegun && !saving.busy);

  function startNext() {
    setSaved(null);
    setBills(bills + 1);
  }

  return (
    <>
      <ProductionErrorAlert error={materials.error} />
      {/* The next bill, too, starts with the cursor in it. */}
      <SectionCard key={`${bills} ${isFilledIn}`} title={t('production.purchase.bill')}>
        <FieldGrid columns={4}>
          <MaterialSupplierPicker
            autoFocus={!narrow && isFilledIn && needsSupplier}
            value={form.values.supplierId}
            onChange={(supplier) => form.set({ supplierId: supplier?.id ?? null })}
          />
          <TextInput
            autoFocus={!narrow && isFilledIn && !needsSupplier}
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
      <SaveRow label={t('production.purchase.save')} posting={saving} canSave={request !== null} />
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
