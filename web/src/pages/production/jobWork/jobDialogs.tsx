import type { JobMaterial, JobWork, JobWorkView } from '@mirvo/domain/api/production/jobWork.ts';
import { todayIst } from '@mirvo/domain/dates.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import { jobWorkSizes } from '@mirvo/domain/production.ts';
import Alert from '@mui/material/Alert';
import { type ReactNode, useState } from 'react';
import { useT } from '#platform/messages.ts';
import type { GridValue } from '#topics/footwear/gridValue.ts';
import { milliQtyText } from '#topics/print/production/texts.ts';
import { DateField } from '#ui/DateField.tsx';
import { FieldGrid } from '#ui/FieldGrid.tsx';
import { joinParts } from '#ui/format.ts';
import { FormDialog } from '#ui/FormDialog.tsx';
import { toOptions } from '#ui/options.ts';
import { RupeeField } from '#ui/RupeeField.tsx';
import { useShownFigures } from '#ui/shownFigures.ts';
import { ToggleChoice } from '#ui/ToggleChoice.tsx';
import { type Form, useForm } from '#ui/useForm.ts';
import { closeJob, jobQuery, receiveJob, sendMore } from '../api.ts';
import { MaterialQtyRow, NotesField } from '../kit/fields.tsx';
import { cellsToGrid, gridToCells, gridTotal, pairsAt } from '../kit/grid.ts';
import {
  completeRows,
  MaterialRowFields,
  NEW_MATERIAL_ROW,
  type TypedQuantities,
  typedRows,
} from '../kit/MaterialRows.tsx';
import { PairsGrid } from '../kit/PairsGrid.tsx';
import { useProductionRights } from '../kit/rights.ts';
import { dateAndNote, SAVING, unlessEmpty } from '../kit/saving.tsx';

interface Props {
  view: JobWorkView;
  onClose: () => void;
}

interface StepForm {
  typed: TypedQuantities;
  amount: number | null;
  date: string;
  note: string;
}

const useStepForm = () => useForm<StepForm>({ typed: {}, amount: null, date: todayIst(), note: '' });

interface StepProps extends Props {
  kind: 'receive' | 'issue' | 'close';
  form: Form<StepForm>;
  canSubmit?: boolean;
  onSubmit: (id: string) => Promise<unknown>;
  children: ReactNode;
}

function JobWorkActionDialog({ view: { job }, kind, form, children, ...dialog }: StepProps) {
  const t = useT();
  const source = useShownFigures(jobQuery(job.id), (now) => [now.job.pairs, now.job.materials]);
  return (
    <FormDialog
      {...SAVING}
      {...dialog}
      source={source}
      danger={kind === 'close'}
      maxWidth={kind === 'close' ? 'sm' : 'md'}
      title={t(`production.jobs.${kind}Title`)}
      subtitle={joinParts(job.number, job.workerName)}
      submitLabel={t(`production.jobs.${kind}Save`)}
      success={t(`production.jobs.${kind}Done`)}
    >
      {children}
      <FieldGrid>
        <DateField look="back" orToday label={t('common.date')} max={todayIst()} {...form.field('date')} />
        <NotesField maxLength={200} {...form.field('note')} />
      </FieldGrid>
    </FormDialog>
  );
}

function JobMaterialFields({
  autoFocus,
  title,
  materials,
  form,
}: {
  autoFocus?: boolean;
  title: string;
  materials: JobMaterial[];
  form: Form<StepForm>;
}) {
  const t = useT();
  const { typed } = form.values;
  if (materials.length === 0) return null;
  return (
    <>
      <b>{title}</b>
      {materials.map(({ materialId, name, unit, outsideMilli }, index) => (
        <MaterialQtyRow
          key={materialId}
          autoFocus={autoFocus && index === 0}
          name={name}
          hint={t('production.jobs.withWorker', { qty: milliQtyText(outsideMilli, unit) })}
          unit={unit}
          value={typed[materialId]}
          onChange={(qty) => form.set({ typed: { ...typed, [materialId]: qty } })}
        />
      ))}
    </>
  );
}

const stillOutside = (job: JobWork) => job.materials.filter((material) => material.outsideMilli > 0);

export function ReceiveDialog(props: Props) {
  const t = useT();
  const { canSeeProductionCost } = useProductionRights();
  const { job } = props.view;
  const form = useStepForm();
  const [tab, setTab] = useState<'received' | 'rejected'>('received');
  const grids = useForm<Record<typeof tab, GridValue>>({ received: {}, rejected: {} });
  const { received, rejected } = grids.values;
  const otherTab = tab === 'received' ? rejected : received;
  const pairsAreBack = job.pairs.every((cell) => cell.outside === 0);

  const materials = completeRows(typedRows(form.values.typed));
  const pairs = job.pairs
    .map(({ colour, size }) => ({
      colour,
      size,
      received: pairsAt(received, { colour, size }),
      rejected: pairsAt(rejected, { colour, size }),
    }))
    .filter((cell) => cell.received + cell.rejected > 0);
  const save = (id: string) =>
    receiveJob(job.id, {
      id,
      pairs: unlessEmpty(pairs),
      materialsReturned: unlessEmpty(materials),
      charges: form.values.amount ?? undefined,
      ...dateAndNote(form.values),
    });

  return (
    <JobWorkActionDialog
      {...props}
      kind="receive"
      form={form}
      canSubmit={pairs.length + materials.length > 0}
      onSubmit={save}
    >
      {job.pairs.length > 0 && (
        <>
          <ToggleChoice
            options={toOptions(['received', 'rejected'] as const, (one) =>
              joinParts(t(`production.jobs.${one}Tab`), String(gridTotal(grids.values[one]))),
            )}
            value={tab}
            onChange={setTab}
          />
          <PairsGrid
            key={tab}
            autoFocus={!pairsAreBack}
            cells={job.pairs}
            sizes={jobWorkSizes(job)}
            max={cellsToGrid(job.pairs, (cell) => cell.outside - pairsAt(otherTab, cell))}
            hints={cellsToGrid(job.pairs, (cell) => cell.outside)}
            hintLabel={t('production.jobs.hintOutside')}
            {...grids.field(tab)}
          />
        </>
      )}
      <JobMaterialFields
        autoFocus={pairsAreBack}
        title={t('production.jobs.materialBack')}
        materials={stillOutside(job)}
        form={form}
      />
      {canSeeProductionCost && (
        <RupeeField
          label={t('production.jobs.charges')}
          helperText={t('production.jobs.chargesHelp', {
            amount: formatRupees(gridTotal(received) * (job.ratePaise ?? 0)),
          })}
          {...form.field('amount')}
        />
      )}
    </JobWorkActionDialog>
  );
}

export function SendMoreDialog(props: Props) {
  const t = useT();
  // The challan as it was at the opening: a reload must not change a request that may have to be sent again.
  const [job] = useState(props.view.job);
  const form = useStepForm();
  const [grid, setGrid] = useState<GridValue>({});
  const [other, setOther] = useState(NEW_MATERIAL_ROW);
  const materials = completeRows([...typedRows(form.values.typed), other]);
  const pairs = gridToCells(grid);
  const save = (id: string) =>
    sendMore(job.id, { id, materials: unlessEmpty(materials), pairs: unlessEmpty(pairs), ...dateAndNote(form.values) });

  return (
    <JobWorkActionDialog
      {...props}
      kind="issue"
      form={form}
      canSubmit={pairs.length + materials.length > 0}
      onSubmit={save}
    >
      {job.pairs.length > 0 && (
        <>
          <b>{t('production.jobs.morePairs')}</b>
          <PairsGrid autoFocus cells={job.pairs} sizes={jobWorkSizes(job)} value={grid} onChange={setGrid} />
        </>
      )}
      <JobMaterialFields
        autoFocus={job.pairs.length === 0}
        title={t('production.jobs.moreMaterial')}
        materials={job.materials}
        form={form}
      />
      <MaterialRowFields
        label={t('production.jobs.otherMaterial')}
        exclude={job.materials.map((material) => material.materialId)}
        value={other}
        onChange={setOther}
      />
    </JobWorkActionDialog>
  );
}

export function CloseJobDialog(props: Props) {
  const t = useT();
  const { canSeeProductionCost } = useProductionRights();
  const { job, pairsOutside: count } = props.view;
  const form = useStepForm();
  const { typed, amount } = form.values;
  const materials = stillOutside(job);
  const save = () =>
    closeJob(job.id, {
      deductPaise: amount || undefined,
      materialShort: unlessEmpty(completeRows(typedRows(typed))),
      ...dateAndNote(form.values),
    });

  return (
    <JobWorkActionDialog {...props} kind="close" form={form} onSubmit={save}>
      {count > 0 && <Alert severity="warning">{t('production.jobs.closeWarn', { count })}</Alert>}
      {count === 0 && materials.length === 0 && <Alert severity="info">{t('production.jobs.closeInfo')}</Alert>}
      <JobMaterialFields title={t('production.jobs.materialShort')} materials={materials} form={form} />
      {canSeeProductionCost && (
        <RupeeField
          label={t('production.jobs.deduct')}
          helperText={t('production.jobs.deductHelp')}
          {...form.field('amount')}
        />
      )}
    </JobWorkActionDialog>
  );
}
