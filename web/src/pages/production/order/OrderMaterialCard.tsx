/*
 * Shows what material a production order needs, has used and still lacks, and lets material be
 * issued to it or returned from it. The table changes its columns once the order is done: open
 * questions such as stock and shortage give way to wastage. Issue and return share one dialog,
 * which copies the requirement into its own form when it opens and proposes quantities from it.
 * While the dialog is open, new figures replace that copy only if what the order has been given
 * has changed.
 */
import type { MaterialRequirement, ProductionOrderView } from '@mirvo/domain/api/production/orders.ts';
import { todayIst } from '@mirvo/domain/dates.ts';
import { formatPercent } from '@mirvo/domain/money.ts';
import { isOpenOrder } from '@mirvo/domain/production.ts';
import Alert from '@mui/material/Alert';
import Button from '@mui/material/Button';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { readAgain } from '#platform/readAgain.ts';
import { milliQtyText } from '#topics/print/production/texts.ts';
import { DataTable } from '#ui/DataTable.tsx';
import { DateField } from '#ui/DateField.tsx';
import { FieldGrid } from '#ui/FieldGrid.tsx';
import { FormDialog } from '#ui/FormDialog.tsx';
import { Hint } from '#ui/Hint.tsx';
import { isSame } from '#ui/merge.ts';
import { SectionCard } from '#ui/SectionCard.tsx';
import { useForm } from '#ui/useForm.ts';
import { issueMaterial, orderQuery, returnMaterial } from '../api.ts';
import { materialColumn, qtyColumn, shortColumn } from '../kit/columns.tsx';
import { MaterialQtyRow, NotesField } from '../kit/fields.tsx';
import { completeRows, type MaterialRow, MaterialRows, type TypedQuantities, typedRows } from '../kit/MaterialRows.tsx';
import { useProductionRights } from '../kit/rights.ts';
import { dateAndNote, SAVING } from '../kit/saving.tsx';
import { MakeBomButton } from '../orders/MaterialNeedCard.tsx';

function wasteText({ wasteMilli, wastageBp, unit }: MaterialRequirement): string {
  // Nothing wasted, or less used than the standard, is shown as a dash and not as a zero or
  // negative quantity.
  if (wasteMilli <= 0) return '—';
  // The percentage is added when there is one. The loose comparison catches both null and
  // undefined, while a rate of 0 is still printed.
  return milliQtyText(wasteMilli, unit) + (wastageBp == null ? '' : ` (${formatPercent(wastageBp)})`);
}

export function OrderMaterialCard({ view: { order, requirement, shortage } }: { view: ProductionOrderView }) {
  const t = useT();
  const { canCreate, canSeeProductionCost } = useProductionRights();
  // Holds which way the shared dialog works; null keeps it unmounted, so each opening builds a new
  // proposal.
  const [mode, setMode] = useState<'issue' | 'return' | null>(null);
  const open = isOpenOrder(order);
  const done = order.status === 'DONE';

  // Both buttons need an open order and the create right. Return also needs at least one material
  // with something used, as there is nothing to give back otherwise.
  const actions = open && canCreate && (
    <>
      <Button variant="outlined" onClick={() => setMode('issue')}>
        {t('production.issue.title')}
      </Button>
      {requirement.some((row) => row.consumedMilli > 0) && (
        <Button onClick={() => setMode('return')}>{t('production.issue.returnTitle')}</Button>
      )}
    </>
  );
  // Stands in for the table when the order has no requirement rows. Making a bill of materials is
  // offered only while the order is open.
  const noBom = (
    <Alert severity="info" sx={{ m: 2, mt: 0 }} action={open && <MakeBomButton articleId={order.articleId} />}>
      {t('production.orders.noBomOnOrder')}
    </Alert>
  );

  // A done order compares use with the standard quantity, an order not yet done with the required
  // one. The shortage alert depends on the order being open, whereas the columns depend on it
  // being done.
  return (
    <SectionCard flush title={t('production.orders.materialTitle')} actions={actions}>
      {open && shortage.length > 0 && (
        <Alert severity="error" sx={{ m: 2, mt: 0 }}>
          {t('production.orders.shortAlert', { count: shortage.length })}
        </Alert>
      )}
      <DataTable<MaterialRequirement>
        bare
        rows={requirement}
        empty={noBom}
        columns={[
          materialColumn(),
          qtyColumn(t('production.req.needed'), (row) => (done ? row.standardMilli : row.requiredMilli)),
          qtyColumn(t('production.req.used'), (row) => row.consumedMilli),
          done && { header: t('production.req.wastage'), align: 'right', noWrap: true, cell: wasteText },
          !done && qtyColumn(t('production.req.toIssue'), (row) => row.pendingMilli),
          !done && qtyColumn(t('production.req.inStore'), (row) => row.stockMilli),
          !done && shortColumn(),
          canSeeProductionCost && { header: t('production.ledgerCols.value'), money: (row) => row.value, decimals: 0 },
        ]}
      />
      {mode && (
        <MaterialIssueDialog
          orderId={order.id}
          requirement={requirement}
          returning={mode === 'return'}
          onClose={() => setMode(null)}
        />
      )}
    </SectionCard>
  );
}

interface DialogProps {
  orderId: string;
  requirement: MaterialRequirement[];
  returning: boolean;
  onClose: () => void;
}

/**
 * Declared with its type so that the form knows what kind of rows the list will hold; a bare empty
 * array would not tell it.
 */
const NO_ROWS: MaterialRow[] = [];
/**
 * The part of a requirement that decides whether an open dialog is out of date. Stock and pending
 * quantities are left out on purpose of the comparison below.
 */
const givenOf = ({ materialId, consumedMilli }: MaterialRequirement) => ({ materialId, consumedMilli });

/**
 * Has the same keys as the return texts, so one lookup by name serves both directions. A key added
 * here is needed there too.
 */
const ISSUE_TEXTS = { title: 'title', help: 'help', empty: 'noBom', save: 'save', done: 'done' } as const;
const RETURN_TEXTS = {
  title: 'returnTitle',
  help: 'returnHelp',
  empty: 'nothingOnFloor',
  save: 'returnSave',
  done: 'returned',
} as const;

function MaterialIssueDialog({ orderId, requirement, returning, onClose }: DialogProps) {
  const t = useT();
  const text = (name: keyof typeof ISSUE_TEXTS) =>
    t(`production.issue.${(returning ? RETURN_TEXTS : ISSUE_TEXTS)[name]}`);
  // The rows stay as they were at the opening: a reload must not change a request that may have to be sent again.
  const proposal = (needs: MaterialRequirement[]): { rows: MaterialRequirement[]; typed: TypedQuantities } => {
    // A return lists only materials the order has been given; an issue lists them all, even those
    // with nothing pending.
    const rows = needs.filter((row) => !returning || row.consumedMilli > 0);
    // Proposes what is still pending, but no more than the store holds: 5000 pending with 3000 in
    // store gives 3000. A result of 0 becomes null, so the field starts empty. Returns start empty
    // too, because the quantity left over has to be counted by the user.
    const typed = rows.map((row) => [
      row.materialId,
      (!returning && Math.min(row.pendingMilli, row.stockMilli)) || null,
    ]);
    return { rows, typed: Object.fromEntries(typed) };
  };
  const form = useForm(() => ({ ...proposal(requirement), others: NO_ROWS, date: todayIst(), note: '' }));
  const { rows, typed, others } = form.values;
  // Planned rows and extra materials end up in one list, and saving needs at least one complete
  // line in it. Materials that already have a row are excluded from the extra ones, so the same
  // material is not entered in both places.
  const lines = completeRows([...typedRows(typed), ...others]);

  // Uses the rows held in the form, so the hint matches the figures the proposal was made from.
  const hintOf = ({ consumedMilli, pendingMilli, stockMilli, unit }: MaterialRequirement) =>
    returning
      ? t('production.issue.onFloor', { qty: milliQtyText(consumedMilli, unit) })
      : t('production.issue.hint', {
          pending: milliQtyText(pendingMilli, unit),
          store: milliQtyText(stockMilli, unit),
        });

  return (
    <FormDialog
      {...SAVING}
      title={text('title')}
      subtitle={text('help')}
      submitLabel={text('save')}
      canSubmit={lines.length > 0}
      onSubmit={(id) =>
        (returning ? returnMaterial : issueMaterial)(orderId, { id, lines, ...dateAndNote(form.values) })
      }
      source={form.figures(async (known) => {
        // The store moves all day. Only what this order has been given matters to it.
        const now = proposal((await readAgain(orderQuery(orderId))).requirement);
        // An empty object changes nothing in the form. If stock fell from 9000 to 8000, the typed
        // quantities stay; if the used quantity went from 2000 to 3000, somebody has issued in the
        // meantime, and rows and quantities are both replaced by the new proposal.
        return isSame(now.rows.map(givenOf), known.rows.map(givenOf)) ? {} : now;
      })}
      success={text('done')}
      onClose={onClose}
    >
      {rows.length + others.length === 0 && <Hint>{text('empty')}</Hint>}
      {rows.map((row) => (
        <MaterialQtyRow
          key={row.materialId}
          autoFocus={row === rows[0]}
          name={row.name}
          hint={hintOf(row)}
          unit={row.unit}
          value={typed[row.materialId]}
          onChange={(qty) => form.set({ typed: { ...typed, [row.materialId]: qty } })}
        />
      ))}
      {!returning && (
        <MaterialRows addLabel={t('production.issue.other')} exclude={Object.keys(typed)} {...form.field('others')} />
      )}
      <FieldGrid>
        <DateField look="back" orToday label={t('common.date')} max={todayIst()} {...form.field('date')} />
        <NotesField maxLength={200} {...form.field('note')} />
      </FieldGrid>
    </FormDialog>
  );
}
