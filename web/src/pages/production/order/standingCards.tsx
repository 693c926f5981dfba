/*
 * Shows where an order stands: its timeline, the pairs waiting at its stages, the counts once it
 * is finished, and its cost against the estimate. The cards hold no state and post nothing; they
 * work out what they show from the parts of the order view passed in. The stage strip and the
 * result share one count tile, with the tone telling them apart. The order page decides which
 * cards to show for a given status.
 */
import type {
  OrderWip,
  ProductionCost,
  ProductionOrder,
  ProductionOrderView,
} from '@mirvo/domain/api/production/orders.ts';
import { formatCount, formatRupees } from '@mirvo/domain/money.ts';
import { orderCells, type ProductionOrderStatus } from '@mirvo/domain/production.ts';
import Box from '@mui/material/Box';
import Stack from '@mui/material/Stack';
import { useT } from '#platform/messages.ts';
import { stageName } from '#topics/print/production/texts.ts';
import { DataTable } from '#ui/DataTable.tsx';
import { formatDate, formatDateOrBlank, joinParts } from '#ui/format.ts';
import { Hint } from '#ui/Hint.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { TABULAR, THEME_COLOURS } from '#ui/theme.ts';
import { type Tone, TONE_COLOURS } from '#ui/tones.ts';
import { TwoLines } from '#ui/TwoLines.tsx';
import { Verdict } from '#ui/Verdict.tsx';
import { cellsToGrid } from '../kit/grid.ts';
import { PairsGrid } from '../kit/PairsGrid.tsx';

export function OrderTimeline({ order }: { order: ProductionOrder }) {
  const t = useT();
  const { status, plannedStart, plannedEnd, cancelReason } = order;
  // A cancelled order gets a shorter line of its own, since the later steps no longer lie ahead of
  // it. Its second step has no date.
  const steps: [status: ProductionOrderStatus, date: string | null | undefined][] =
    status === 'CANCELLED'
      ? [
          ['PLANNED', order.date],
          ['CANCELLED', null],
        ]
      : [
          ['PLANNED', order.date],
          ['IN_PROGRESS', order.startedOn],
          ['DONE', order.finishedOn],
        ];
  // Steps up to and including this index are drawn as reached. For IN_PROGRESS it is 1, so the
  // first two are bold and coloured and DONE stays pale; for CANCELLED it is also 1, which marks
  // both steps.
  const reached = steps.findIndex(([step]) => step === status);
  // Parts that are not set are falsy and drop out; when nothing remains, the hint below is not
  // drawn.
  const plan = joinParts(
    plannedStart && t('production.orders.planFrom', { date: formatDate(plannedStart) }),
    plannedEnd && t('production.wip.due', { date: formatDate(plannedEnd) }),
    order.note,
    cancelReason && t('production.orders.cancelWhy', { reason: cancelReason }),
  );
  return (
    <SectionCard>
      <Stack spacing={1} sx={{ overflowWrap: 'anywhere' }}>
        <Box sx={{ display: 'flex', gap: 1 }}>
          {steps.map(([step, date], index) => {
            // Applies to a single step, so on a cancelled order PLANNED keeps the normal colour
            // and only the last step turns to the alert one.
            const colour = step === 'CANCELLED' ? THEME_COLOURS.alert : THEME_COLOURS.brown;
            return (
              <Box
                key={step}
                sx={{
                  flex: 1,
                  pt: 0.75,
                  fontSize: 14,
                  borderTop: 4,
                  borderColor: index <= reached ? colour : 'divider',
                  fontWeight: index <= reached ? 700 : 400,
                }}
              >
                <TwoLines main={`${index + 1}. ${t(`production.orderStatus.${step}`)}`} sub={formatDateOrBlank(date)} />
              </Box>
            );
          })}
        </Box>
        {plan && <Hint>{plan}</Hint>}
      </Stack>
    </SectionCard>
  );
}

/**
 * Tiles keep their width and the row scrolls sideways when they do not fit. The result card adds
 * wrapping on top of this.
 */
const TILES = { display: 'flex', gap: 1, overflowX: 'auto' };

/**
 * The group role and label let a screen reader announce the name, count and caption as one unit.
 */
function CountTile({ name, count, caption, tone }: { name: string; count: number; caption?: string; tone: Tone }) {
  const { bg, fg } = TONE_COLOURS[tone];
  return (
    <Box
      role="group"
      aria-label={name}
      sx={{
        flex: '1 0 auto',
        minWidth: 104,
        maxWidth: 180,
        p: 1.25,
        borderRadius: 1,
        bgcolor: bg,
        color: fg,
        fontSize: 13,
        overflowWrap: 'anywhere',
      }}
    >
      {name}
      <Box sx={{ ...TABULAR, fontSize: 22, fontWeight: 700 }}>{formatCount(count)}</Box>
      {caption}
    </Box>
  );
}

export function StageStrip({ wip }: { wip: OrderWip }) {
  const t = useT();
  // Gives both the number and its tone, ready to spread into a tile: 5 pairs make it a warning,
  // none leaves it default. The const assertion keeps the tone as a literal type; widened to
  // string it would not fit the tile's prop.
  const holding = (count: number) => ({ count, tone: count > 0 ? 'warning' : 'default' }) as const;
  // The big number is the pairs at a stage now, while those already done there go in the caption.
  // The strip can scroll sideways, and the tab index makes it reachable by keyboard for that.
  return (
    <Box tabIndex={0} sx={{ ...TILES, mb: 2 }}>
      <CountTile
        name={t('production.wip.notStarted')}
        caption={t('production.wip.waiting')}
        {...holding(wip.notStarted)}
      />
      {wip.stages.map(({ code, name, at, done }) => (
        <CountTile
          key={code}
          name={stageName(code, name)}
          caption={t('production.wip.doneN', { count: done })}
          {...holding(at)}
        />
      ))}
    </Box>
  );
}

export function OrderResultCard({ view: { order, sizes } }: { view: ProductionOrderView }) {
  const t = useT();
  const { totalPairs, goodPairs, secondsPairs, rejectedPairs, result } = order;
  // Short is what remains of the ordered pairs after the three outcomes: of 100 ordered with 90
  // good, 4 seconds and 3 rejected, 3 are short. The grid takes its cells from the order and its
  // numbers from the result, and is left out when the result has no lines.
  return (
    <SectionCard title={t('production.finish.resultTitle')}>
      <Stack spacing={1.5}>
        <Box sx={{ ...TILES, flexWrap: 'wrap' }}>
          <CountTile name={t('production.finish.good')} count={goodPairs} tone="success" />
          <CountTile name={t('production.finish.seconds')} count={secondsPairs} tone="warning" />
          <CountTile name={t('production.finish.rejected')} count={rejectedPairs} tone="default" />
          <CountTile
            name={t('production.finish.short')}
            count={totalPairs - goodPairs - secondsPairs - rejectedPairs}
            tone="default"
          />
        </Box>
        {result.length > 0 && (
          <div>
            <Hint>{t('production.finish.goodGrid')}</Hint>
            <PairsGrid
              cells={orderCells(order.grid)}
              sizes={sizes}
              value={cellsToGrid(result, (count) => count.good)}
            />
          </div>
        )}
      </Stack>
    </SectionCard>
  );
}

/** An order has no overhead and no cost per pair of its own before its pairs are counted. */
export function OrderCostCard({ cost, finished }: { cost: ProductionCost; finished: boolean }) {
  // Every field of the cost may be missing, as the page passes an empty object when the view has
  // none. The estimates are shown in either state; finished decides how the actual column is
  // filled and named.
  const t = useT();
  const { materialCost, labourCost, variancePerPair } = cost;
  // A missing part counts as zero, so 5000 of material with no labour yet gives 5000.
  const soFar = (materialCost ?? 0) + (labourCost ?? 0);
  // Until the order is finished, overhead and cost per pair stay null and the total is material
  // plus labour so far. Afterwards the total is the recorded actual cost and is not added up here.
  const rows = [
    { name: t('production.cost.material'), estimated: cost.estMaterial, actual: materialCost },
    { name: t('production.cost.labour'), estimated: cost.estLabour, actual: labourCost },
    { name: t('production.cost.overhead'), estimated: cost.estOverhead, actual: finished ? cost.overheadCost : null },
    { name: t('common.total'), estimated: cost.estTotal, actual: finished ? cost.actualCost : soFar },
    { name: t('production.cost.perPair'), estimated: cost.estCostPerPair, actual: finished ? cost.costPerPair : null },
  ];
  // The verdict needs a finished order and a variance other than zero. Above zero means over the
  // estimate; -3 is shown as under by 3, because the words carry the direction and the amount
  // loses its sign.
  return (
    <SectionCard flush title={t('production.cost.title')}>
      <DataTable
        bare
        rows={rows}
        columns={[
          { header: '', bold: true, cell: (row) => row.name },
          { header: t('production.cost.estimated'), money: (row) => row.estimated },
          {
            header: t(finished ? 'production.cost.actual' : 'production.cost.soFar'),
            bold: true,
            money: (row) => row.actual,
          },
        ]}
      />
      {finished && variancePerPair ? (
        <Box sx={{ p: 1.5 }}>
          <Verdict bad={variancePerPair > 0}>
            {t(variancePerPair > 0 ? 'production.cost.over' : 'production.cost.under', {
              amount: formatRupees(Math.abs(variancePerPair)),
            })}
          </Verdict>
        </Box>
      ) : null}
    </SectionCard>
  );
}
