/*
 * Finishes a production order: the user splits the pairs into good, seconds and rejected, and the
 * result is saved with a date, a note and, with the cost right, an overhead. The counts on screen
 * are worked out at each render from the ordered grid, the starting pairs and what was typed, and
 * the same counts feed the totals, the cost preview and the saved lines. A second dialog shows the
 * result from the finished order it is given.
 */
import type { ProductionCost, ProductionOrder, ProductionOrderView } from '@mirvo/domain/api/production/orders.ts';
import { todayIst } from '@mirvo/domain/dates.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import { FINISH_OUTCOMES, type FinishOutcome, orderCells } from '@mirvo/domain/production.ts';
import Alert from '@mui/material/Alert';
import Box from '@mui/material/Box';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { readAgain } from '#platform/readAgain.ts';
import type { GridValue } from '#topics/footwear/gridValue.ts';
import { pairsText } from '#topics/footwear/labels.ts';
import { stockKeys } from '#topics/footwear/refreshStock.ts';
import { DateField } from '#ui/DateField.tsx';
import { DefinitionList } from '#ui/DefinitionList.tsx';
import { DoneDialog } from '#ui/DoneDialog.tsx';
import { FieldGrid } from '#ui/FieldGrid.tsx';
import { joinParts } from '#ui/format.ts';
import { FormDialog } from '#ui/FormDialog.tsx';
import { Hint } from '#ui/Hint.tsx';
import { MoneyText } from '#ui/MoneyText.tsx';
import { toOptions } from '#ui/options.ts';
import { RupeeField } from '#ui/RupeeField.tsx';
import { THEME_COLOURS } from '#ui/theme.ts';
import { ToggleChoice } from '#ui/ToggleChoice.tsx';
import { useForm } from '#ui/useForm.ts';
import { finishOrder, orderQuery } from '../api.ts';
import { NotesField } from '../kit/fields.tsx';
import { gridTotal, pairsGrid } from '../kit/grid.ts';
import { PairsGrid } from '../kit/PairsGrid.tsx';
import { useProductionRights } from '../kit/rights.ts';
import { dateAndNote, SAVING } from '../kit/saving.tsx';
import {
  countsShown,
  type FinishCounts,
  finishLines,
  outcomeCaps,
  startingPairs,
  withEntered,
} from './finishCounts.ts';

interface FinishForm {
  /**
   * The proposed pairs, taken from the order view. They are kept apart from the typed counts, so a
   * new reading of the order can replace them without wiping what the user has entered.
   */
  starting: GridValue;
  /**
   * Only the user's own entries, one set for each outcome. The figures shown come from merging
   * them with the starting pairs.
   */
  typed: FinishCounts;
  /**
   * Null means not entered: the request then leaves the overhead out and the preview uses the
   * usual amount. A typed 0 is kept as 0 in both places.
   */
  overhead: number | null;
  date: string;
  note: string;
}

interface Props {
  view: ProductionOrderView;
  onFinished: (order: ProductionOrder) => void;
  onClose: () => void;
}

export function FinishOrderDialog({ view, onFinished, onClose }: Props) {
  const t = useT();
  const { canSeeProductionCost } = useProductionRights();
  const { order, sizes, cost } = view;
  // Decides which grid is visible and nothing more. The other two outcomes keep their counts and
  // are saved along with it.
  const [outcome, setOutcome] = useState<FinishOutcome>('good');
  const form = useForm<FinishForm>({
    starting: startingPairs(view),
    typed: { good: {}, seconds: {}, rejected: {} },
    overhead: null,
    date: todayIst(),
    note: '',
  });
  const { starting, typed, overhead } = form.values;

  const ordered = orderCells(order.grid);
  // Derived and not stored, so a change in one outcome shows up at once in the totals of the
  // others.
  const counts = countsShown(ordered, starting, typed);
  // Pairs of all three outcomes together: 60 good, 3 seconds and 2 rejected make 65.
  const made = sumOf(FINISH_OUTCOMES, (one) => gridTotal(counts[one]));
  // With 70 ordered and 65 made, 5 are short and the note turns into a warning. It does not stop
  // the saving, which needs only one pair made.
  const short = order.totalPairs - made;
  const goodPairs = gridTotal(counts.good);
  // Overhead is charged on every pair made, rejected ones included: 500 paise for 65 pairs is
  // 32500. An order without a bill of materials gives 0.
  const usualOverhead = (order.bom?.overheadPaise ?? 0) * made;

  // Finishing also changes the article's stock, so its stock keys are refreshed in addition to the
  // usual ones. The grid is keyed by outcome, which gives each outcome a freshly mounted grid, and
  // its upper limits are worked out from what is typed under the outcomes.
  return (
    <FormDialog
      {...SAVING}
      maxWidth="md"
      title={t('production.finish.title')}
      subtitle={t('production.finish.help')}
      submitLabel={t('production.finish.save')}
      canSubmit={made > 0}
      onSubmit={() =>
        finishOrder(order.id, {
          lines: finishLines(ordered, counts),
          overheadPaise: overhead ?? undefined,
          ...dateAndNote(form.values),
        })
      }
      source={form.figures(async () => ({ starting: startingPairs(await readAgain(orderQuery(order.id))) }))}
      refresh={[...SAVING.refresh, ...stockKeys(order.articleId)]}
      onSuccess={(answer) => onFinished(answer.order)}
      onClose={onClose}
    >
      <ToggleChoice
        options={toOptions(FINISH_OUTCOMES, (one) =>
          joinParts(t(`production.finish.${one}`), String(gridTotal(counts[one]))),
        )}
        value={outcome}
        onChange={setOutcome}
      />
      <Hint>{t(`production.finish.${outcome}Help`)}</Hint>
      <PairsGrid
        key={outcome}
        autoFocus={outcome !== 'good'}
        cells={ordered}
        sizes={sizes}
        value={counts[outcome]}
        onChange={(_, entered) => form.set({ typed: { ...typed, [outcome]: withEntered(typed[outcome], entered) } })}
        max={outcomeCaps(ordered, typed, outcome)}
        hints={pairsGrid(ordered)}
        hintLabel={t('production.finish.hint')}
      />
      <Alert severity={short > 0 ? 'warning' : 'success'}>
        {t(short > 0 ? 'production.finish.shortNote' : 'production.finish.allNote', {
          made,
          ordered: order.totalPairs,
          short,
        })}
      </Alert>
      <FieldGrid columns={3}>
        {canSeeProductionCost && (
          <RupeeField
            label={t('production.finish.overhead')}
            helperText={t('production.finish.overheadHelp', { amount: formatRupees(usualOverhead, 0) })}
            {...form.field('overhead')}
          />
        )}
        <DateField look="back" orToday label={t('production.finish.date')} max={todayIst()} {...form.field('date')} />
        <NotesField {...form.field('note')} />
      </FieldGrid>
      {canSeeProductionCost && goodPairs > 0 && (
        <CostPreview cost={cost ?? {}} overhead={overhead ?? usualOverhead} goodPairs={goodPairs} />
      )}
    </FormDialog>
  );
}

/**
 * Must be given at least one good pair, since the total is divided by that number; the caller
 * leaves the preview out when there are none.
 */
function CostPreview({ cost, overhead, goodPairs }: { cost: ProductionCost; overhead: number; goodPairs: number }) {
  const t = useT();
  // A missing material or labour cost counts as 0 here, so the preview can be shown before either
  // is known.
  const total = (cost.materialCost ?? 0) + (cost.labourCost ?? 0) + overhead;
  // The good pairs bear the whole cost, including that of seconds and rejects. A total of 1232500
  // paise over 60 good pairs is 20541.67, rounded to 20542; over all 65 it would be lower.
  const perGoodPair = <MoneyText bold size={18} value={Math.round(total / goodPairs)} />;
  return (
    <Box sx={{ p: 2, borderRadius: 1, bgcolor: THEME_COLOURS.tableHead }}>
      <DefinitionList
        figures
        rows={[
          [t('production.cost.material'), formatRupees(cost.materialCost)],
          [t('production.cost.labour'), formatRupees(cost.labourCost)],
          [t('production.cost.overhead'), formatRupees(overhead)],
          [t('production.finish.costPerGood'), perGoodPair],
          [t('production.cost.estPerPair'), formatRupees(cost.estCostPerPair)],
        ]}
      />
    </Box>
  );
}

/**
 * The figures come from the order as passed in, not from the preview, so the cost per pair is the
 * recorded one. Seconds and rejected get a row only when there are some, while pairs into stock
 * are listed even at 0.
 */
export function OrderFinishedDialog({ order, onClose }: { order: ProductionOrder; onClose: () => void }) {
  const t = useT();
  const { canSeeProductionCost } = useProductionRights();
  return (
    <DoneDialog title={t('production.finish.doneTitle')} onClose={onClose}>
      <DefinitionList
        figures
        rows={[
          [t('production.finish.intoStock'), pairsText(order.goodPairs)],
          order.secondsPairs > 0 && [t('production.finish.seconds'), pairsText(order.secondsPairs)],
          order.rejectedPairs > 0 && [t('production.finish.rejected'), pairsText(order.rejectedPairs)],
          canSeeProductionCost && [t('production.cost.perPair'), formatRupees(order.costPerPair)],
          canSeeProductionCost && [t('production.cost.estPerPair'), formatRupees(order.estCostPerPair)],
        ]}
      />
    </DoneDialog>
  );
}
