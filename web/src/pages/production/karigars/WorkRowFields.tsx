/*
 * Edits one row of the work sheet: who worked, on which order and stage, how many pairs and, for
 * those who see costs, at what rate. The row itself belongs to the parent; each field sends up a
 * patch, and only the state of the size dialog is kept here. That dialog loads the order, lets the
 * pairs be split by size and hands back cells, from which the row's total is taken. Sizes and
 * total must agree, so a change that could part them clears the sizes.
 */
import type { Stage } from '@mirvo/domain/api/production/orders.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import type { PairCell } from '@mirvo/domain/production.ts';
import GridOnIcon from '@mui/icons-material/GridOn';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import { useQuery } from '@tanstack/react-query';
import { useRef, useState } from 'react';
import { useT } from '#platform/messages.ts';
import { stageOptions } from '#topics/print/production/texts.ts';
import { joinParts } from '#ui/format.ts';
import { FormDialog } from '#ui/FormDialog.tsx';
import { Hint } from '#ui/Hint.tsx';
import { IconAction } from '#ui/IconAction.tsx';
import { IntegerField } from '#ui/IntegerField.tsx';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { RupeeField } from '#ui/RupeeField.tsx';
import { orderQuery } from '../api.ts';
import { productionErrorText, ProductionLoaded } from '../kit/failures.tsx';
import { FieldRow } from '../kit/fields.tsx';
import { cellsToGrid, gridToCells, gridTotal, pairsGrid, stageCells } from '../kit/grid.ts';
import { PairsGrid } from '../kit/PairsGrid.tsx';
import { KarigarPicker, OpenOrderPicker } from '../kit/pickers.tsx';
import { useProductionRights } from '../kit/rights.ts';
import type { WorkEntryRow } from './workRows.ts';

interface Props {
  row: WorkEntryRow;
  stages: readonly Stage[];
  autoFocus: boolean;
  /**
   * A patch holds just the fields that change, so the parent has to merge it into the row and not
   * replace the row with it.
   */
  onChange: (patch: Partial<WorkEntryRow>) => void;
  onRemove: (() => void) | false;
}

/**
 * Order, stage and pairs each reset `sizes` to null when changed. The cells belong to one order
 * and stage, and workRequest sends sizes in place of pairs whenever they are set, so stale cells
 * would win over a newly typed number. Choosing another karigar or rate leaves them alone.
 */
export function WorkRowFields({ row, stages, autoFocus, onChange, onRemove }: Props) {
  const t = useT();
  // Without this right the rate field is missing and `ratePaise` stays as the row has it; when it
  // is null, workRequest sends no rate.
  const { canSeeProductionCost } = useProductionRights();
  const [sizing, setSizing] = useState(false);
  // The pickers get this as the place to go on to after a choice. The karigar picker passes it
  // just when an order is already set, since otherwise the order comes next.
  const pairsField = useRef<HTMLInputElement>(null);
  // At most one field takes the focus, the first still to be filled: the karigar, then the order,
  // then the pairs. A new row that keeps the earlier order but has no karigar starts at the
  // karigar. When sizes come back from the dialog, their sum becomes the pairs: cells of 4, 6 and
  // 2 give 12.
  return (
    <Stack
      role="group"
      aria-label={t('production.work.title')}
      spacing={1}
      sx={{ p: 1.5, pt: 2, border: 1, borderColor: row.error ? 'error.main' : 'divider', borderRadius: 1 }}
    >
      <FieldRow onRemove={onRemove}>
        <KarigarPicker
          autoFocus={autoFocus && !row.karigarId}
          goOnTo={row.orderId ? pairsField : undefined}
          value={row.karigarId}
          onChange={(karigar) => onChange({ karigarId: karigar?.id ?? null })}
        />
        <OpenOrderPicker
          autoFocus={autoFocus && row.karigarId !== null && !row.orderId}
          goOnTo={pairsField}
          value={row.orderId}
          onChange={(order) => onChange({ orderId: order?.id ?? null, sizes: null })}
        />
        <OptionSelect
          amountNext
          label={t('production.work.stage')}
          options={stageOptions(stages)}
          value={row.stage}
          onChange={(stage) => onChange({ stage, sizes: null })}
          sx={{ '&&': { flexBasis: 150 } }}
        />
        <IntegerField
          autoFocus={autoFocus && row.karigarId !== null && row.orderId !== null}
          inputRef={pairsField}
          label={t('common.pairs')}
          max={100_000}
          value={row.pairs}
          onChange={(pairs) => onChange({ pairs, sizes: null })}
        />
        {canSeeProductionCost && (
          <RupeeField
            label={t('production.work.rate')}
            placeholder={t('production.work.rateAuto')}
            value={row.ratePaise}
            onChange={(ratePaise) => onChange({ ratePaise })}
          />
        )}
        {row.orderId && (
          <IconAction
            label={t('production.work.bySize')}
            icon={GridOnIcon}
            color={row.sizes ? 'secondary' : 'default'}
            onClick={() => setSizing(true)}
          />
        )}
      </FieldRow>
      {row.sizes && <Hint>{t('production.work.sizesSet')}</Hint>}
      {Boolean(row.error) && (
        <Typography role="alert" variant="body2" color="error">
          {productionErrorText(row.error)}
        </Typography>
      )}
      {sizing && row.orderId && (
        <WorkSizesDialog
          orderId={row.orderId}
          row={row}
          onUse={(sizes) => onChange({ sizes, pairs: sumOf(sizes, (cell) => cell.qty) })}
          onClose={() => setSizing(false)}
        />
      )}
    </Stack>
  );
}

interface SizesProps {
  /**
   * Passed beside `row` because the row's own orderId may be null, while the dialog cannot load
   * without one.
   */
  orderId: string;
  row: WorkEntryRow;
  onUse: (sizes: PairCell[]) => void;
  onClose: () => void;
}

function WorkSizesDialog({ orderId, row, onUse, onClose }: SizesProps) {
  const t = useT();
  const query = useQuery(orderQuery(orderId));
  // Filled once, from the sizes the row has when the dialog opens. The edits stay in this copy
  // until they are submitted, so closing without that leaves the row as it was.
  const [grid, setGrid] = useState(() => pairsGrid(row.sizes ?? []));
  // Labels the submit button and blocks it at zero, so an empty grid cannot be handed back as the
  // row's sizes.
  const count = gridTotal(grid);
  return (
    <FormDialog
      maxWidth="md"
      title={t('production.work.sizesTitle')}
      subtitle={joinParts(query.data?.order.number, query.data?.order.articleNo)}
      submitLabel={t('production.work.useSizes', { count })}
      canSubmit={count > 0}
      onSubmit={() => onUse(gridToCells(grid))}
      onClose={onClose}
    >
      <ProductionLoaded query={query}>
        {(view) => {
          // Cut down to the row's stage, which is why a change of stage in the row has to drop
          // sizes entered before.
          const cells = stageCells(view, row.stage);
          // The pairs still open for this stage serve as both limit and hint: where a cell has 8
          // left, 8 is the hint and the most it is meant to take.
          const left = cellsToGrid(cells, (cell) => cell.left);
          return (
            <PairsGrid
              autoFocus
              cells={cells}
              sizes={view.sizes}
              value={grid}
              onChange={setGrid}
              max={left}
              hints={left}
              hintLabel={t('production.stageEntry.hintLeft')}
            />
          );
        }}
      </ProductionLoaded>
    </FormDialog>
  );
}
