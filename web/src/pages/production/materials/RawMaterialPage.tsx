/*
 * Shows a single raw material with its stock figures, its details and the ledger of its stock
 * moves. The page takes the material's id from the route and runs one query, whose answer carries
 * both the material and the moves; the parts below receive these as props and do not load the
 * material again. The action buttons open dialogs that are given the same material. What a user
 * may do or see is decided by the production rights: creating, editing and seeing costs are
 * separate flags, read in the part that needs them.
 */
import type { MaterialMove, MaterialView, RawMaterial } from '@mirvo/domain/api/production/materials.ts';
import { formatPercent, formatRupees } from '@mirvo/domain/money.ts';
import Button from '@mui/material/Button';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { useRouteId } from '#platform/routes.ts';
import {
  formatMilli,
  materialKindName,
  materialMoveName,
  milliQtyText,
  unitShortName,
} from '#topics/print/production/texts.ts';
import { useSupplierChoices } from '#topics/suppliers/supplierChoices.ts';
import { DataTable } from '#ui/DataTable.tsx';
import { DefinitionList } from '#ui/DefinitionList.tsx';
import { DetailColumns } from '#ui/DetailColumns.tsx';
import { EmptyState } from '#ui/EmptyState.tsx';
import { formatDate, joinParts } from '#ui/format.ts';
import { ListRow } from '#ui/ListRow.tsx';
import { PageHeader } from '#ui/PageHeader.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { StatCard } from '#ui/StatCard.tsx';
import { StatGrid } from '#ui/StatGrid.tsx';
import { ToneChip } from '#ui/ToneChip.tsx';
import { TwoLines } from '#ui/TwoLines.tsx';
import { materialQuery } from '../api.ts';
import { ProductionLoaded } from '../kit/failures.tsx';
import { useProductionRights } from '../kit/rights.ts';
import { BuyMaterialButton } from './BuyMaterialButton.tsx';
import { MaterialDialog, OpeningStockDialog } from './MaterialDialog.tsx';
import { StockCorrectionDialog } from './StockCorrectionDialog.tsx';

/**
 * Used by the error header as well as the loaded one, so the way back to the list is there even
 * when the material could not be read.
 */
const BACK = '/production/materials';

/**
 * The real header needs the material's name, so it is built inside the function that receives the
 * loaded data. The error header has no such data and falls back to a general title.
 */
export function RawMaterialPage() {
  const t = useT();
  const view = useQuery(materialQuery(useRouteId()));
  return (
    <ProductionLoaded query={view} errorHeader={<PageHeader back={BACK} title={t('production.material')} />}>
      {({ material, moves }) => (
        <>
          <PageHeader
            back={BACK}
            title={material.name}
            subtitle={joinParts(materialKindName(material.kind), material.code)}
            actions={<MaterialActions material={material} moves={moves} />}
          />
          <MaterialFigures material={material} />
          <DetailColumns aside={<MaterialDetails material={material} />}>
            <MaterialLedger moves={moves} />
          </DetailColumns>
        </>
      )}
    </ProductionLoaded>
  );
}

/**
 * The moves are needed here only to learn whether there are any. Opening stock is offered while
 * the ledger is empty; after the first move the button disappears and stock is changed by a
 * purchase or a correction. The buy button is rendered without a rights check at this level,
 * unlike the other three.
 */
function MaterialActions({ material, moves }: MaterialView) {
  const t = useT();
  const { canCreate, canEdit } = useProductionRights();
  // One value for three dialogs, so two of them can't be open together; null means none is.
  const [dialog, setDialog] = useState<'correct' | 'opening' | 'edit' | null>(null);
  // Closing sets the state to null, which unmounts the dialog. Its component state goes with it,
  // and the next opening starts from the material as the page then holds it.
  const shared = { material, onClose: () => setDialog(null) };
  return (
    <>
      <BuyMaterialButton materialId={material.id} />
      {canEdit && (
        <Button variant="outlined" onClick={() => setDialog('correct')}>
          {t('production.adjust.title')}
        </Button>
      )}
      {canCreate && moves.length === 0 && (
        <Button variant="outlined" onClick={() => setDialog('opening')}>
          {t('production.materials.openingTitle')}
        </Button>
      )}
      {canEdit && (
        <Button variant="outlined" onClick={() => setDialog('edit')}>
          {t('common.edit')}
        </Button>
      )}
      {dialog === 'correct' && <StockCorrectionDialog {...shared} />}
      {dialog === 'opening' && <OpeningStockDialog {...shared} />}
      {dialog === 'edit' && <MaterialDialog {...shared} />}
    </>
  );
}

/**
 * The low flag is taken from the material as it came, not worked out here from the quantity and
 * the low level. It drives both the red tone and the chip, so the two can't disagree. Average cost
 * is per unit, hence the unit in its label, and both cost cards need the cost right.
 */
function MaterialFigures({ material: { qtyMilli, unit, low, avgCost, stockValue } }: { material: RawMaterial }) {
  const t = useT();
  const { canSeeProductionCost } = useProductionRights();
  return (
    <StatGrid>
      <StatCard
        label={t('production.materials.inStore')}
        value={milliQtyText(qtyMilli, unit)}
        tone={low ? 'error' : 'default'}
        sub={low && <ToneChip tone="error" label={t('production.materials.low')} />}
      />
      {canSeeProductionCost && (
        <StatCard
          label={t('production.materials.avgCost', { unit: unitShortName(unit) })}
          value={formatRupees(avgCost)}
        />
      )}
      {canSeeProductionCost && (
        <StatCard label={t('production.materials.stockValue')} value={formatRupees(stockValue, 0)} tone="accent" />
      )}
    </StatGrid>
  );
}

/**
 * HSN and notes give a falsy entry instead of a row when they are empty, so their labels are not
 * shown without a value. The GST rate goes through "|| null", which makes a rate of 0 look the
 * same as a missing one.
 */
function MaterialDetails({ material }: { material: RawMaterial }) {
  const t = useT();
  // The material holds only the supplier's id, so the name is looked up among the supplier
  // choices. With no match, for instance while the choices are not there yet, this is undefined
  // and the row gets no name.
  const supplier = useSupplierChoices('SUPPLIER').find(({ id }) => id === material.supplierId);
  return (
    <SectionCard title={t('common.details')}>
      <DefinitionList
        rows={[
          [t('production.materials.kind'), materialKindName(material.kind)],
          [t('production.materials.unit'), t(`production.unitName.${material.unit}`)],
          [t('production.materials.lowLevel'), milliQtyText(material.lowQtyMilli, material.unit)],
          [t('production.materials.defaultSupplier'), supplier?.name],
          [t('production.gst'), formatPercent(material.gstRateBp || null)],
          material.hsn && [t('production.hsn'), material.hsn],
          material.notes && [t('common.notes'), material.notes],
        ]}
      />
    </SectionCard>
  );
}

/**
 * The sign is put in front by hand and the size is formatted without it, otherwise a negative
 * quantity could show two signs. So 2500 becomes "+" and the text for 2500, −2500 becomes "−" and
 * the same text, and 0 has no sign.
 */
const signedQty = (milli: number) => (milli > 0 ? '+' : milli < 0 ? '−' : '') + formatMilli(Math.abs(milli));

/**
 * The same moves are laid out twice: as list rows for narrow screens and as columns. A field added
 * to one layout has to be added to the other by hand, and so does the cost check, which guards
 * rate and value in both.
 */
function MaterialLedger({ moves }: { moves: MaterialMove[] }) {
  const t = useT();
  const { canSeeProductionCost } = useProductionRights();
  return (
    <SectionCard flush title={t('production.materials.ledger')}>
      <DataTable
        bare
        rows={moves}
        empty={<EmptyState title={t('production.materials.noMoves')} sub={t('production.materials.noMovesHelp')} />}
        narrowRow={(move) => (
          <ListRow
            title={materialMoveName(move.type)}
            sub={
              <TwoLines
                main={joinParts(formatDate(move.date), move.refNo, move.note)}
                sub={
                  canSeeProductionCost &&
                  joinParts(
                    `${t('production.ledgerCols.rate')} ${formatRupees(move.unitCost)}`,
                    `${t('production.ledgerCols.value')} ${formatRupees(Math.abs(move.value ?? 0))}`,
                  )
                }
              />
            }
            right={signedQty(move.qtyMilli)}
            rightSub={`${t('production.ledgerCols.balance')} ${formatMilli(move.balanceMilli)}`}
          />
        )}
        columns={[
          { header: t('common.date'), noWrap: true, cell: (move) => formatDate(move.date) },
          {
            header: t('production.ledgerCols.what'),
            // Reference and note share the second line here. The narrow row puts the date in that
            // line too, as it has no date column.
            cell: (move) => (
              <TwoLines main={<b>{materialMoveName(move.type)}</b>} sub={joinParts(move.refNo, move.note)} />
            ),
          },
          {
            header: t('production.ledgerCols.qty'),
            align: 'right',
            bold: true,
            noWrap: true,
            // This column carries the direction of the move: plus for stock coming in, minus for
            // stock going out.
            cell: (move) => signedQty(move.qtyMilli),
          },
          canSeeProductionCost && { header: t('production.ledgerCols.rate'), money: (move) => move.unitCost },
          canSeeProductionCost && {
            header: t('production.ledgerCols.value'),
            // The sign is dropped because the quantity already tells the direction: a value of
            // −45000 is shown as 45000. A move without a value counts as 0.
            money: (move) => Math.abs(move.value ?? 0),
          },
          {
            header: t('production.ledgerCols.balance'),
            align: 'right',
            noWrap: true,
            // The balance is read from the move itself and not added up from the rows, so it stays
            // right whatever part of the ledger is displayed.
            cell: (move) => formatMilli(move.balanceMilli),
          },
        ]}
      />
    </SectionCard>
  );
}
