/*
 * Takes down a new job work challan: who gets the work, which materials and pairs go out, and on
 * what terms. One form object holds everything, and the cards write to it by patches. On each
 * render the form is turned into a request or null, and that decides whether it can be saved.
 * Pairs are entered either against an open order or for a freely picked article. After saving, the
 * page gives way to the new job, which then offers to print the challan.
 */
import type { Article } from '@mirvo/domain/api/articles.ts';
import type { NewJobRequest } from '@mirvo/domain/api/production/jobWork.ts';
import type { Karigar } from '@mirvo/domain/api/production/karigars.ts';
import type { ProductionOrderView, Stage } from '@mirvo/domain/api/production/orders.ts';
import { todayIst } from '@mirvo/domain/dates.ts';
import { orderCells } from '@mirvo/domain/production.ts';
import AddIcon from '@mui/icons-material/Add';
import Stack from '@mui/material/Stack';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useNavigate, useSearchParams } from 'react-router';
import { useT } from '#platform/messages.ts';
import { ArticlePicker } from '#topics/footwear/ArticlePicker.tsx';
import type { GridValue } from '#topics/footwear/gridValue.ts';
import { articleTitle, stageOptions, useShopProductionStages } from '#topics/print/production/texts.ts';
import { DateField } from '#ui/DateField.tsx';
import { FieldGrid } from '#ui/FieldGrid.tsx';
import { joinParts } from '#ui/format.ts';
import { Hint } from '#ui/Hint.tsx';
import { IconAction } from '#ui/IconAction.tsx';
import { useKeepTyped } from '#ui/keptPage.ts';
import { withEmpty } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { PageHeader } from '#ui/PageHeader.tsx';
import { RupeeField } from '#ui/RupeeField.tsx';
import { useIsNarrowScreen } from '#ui/screen.ts';
import { SectionCard } from '#ui/SectionCard.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import { unlessBlank } from '#ui/typedText.ts';
import { useCursorAfterAdding } from '#ui/useCursorAfterAdding.ts';
import { type Form, useForm } from '#ui/useForm.ts';
import { usePosting } from '#ui/usePosting.ts';
import { createJob, orderQuery } from '../api.ts';
import { KarigarDialog } from '../karigars/KarigarDialog.tsx';
import { ProductionLoaded } from '../kit/failures.tsx';
import { FieldRow, NotesField } from '../kit/fields.tsx';
import { gridToCells, pairsGrid } from '../kit/grid.ts';
import { jobLink } from '../kit/links.ts';
import { completeRows, type MaterialRow, MaterialRows, NEW_MATERIAL_ROW } from '../kit/MaterialRows.tsx';
import { ArticleGrid, PairsGrid } from '../kit/PairsGrid.tsx';
import { KarigarPicker, OpenOrderPicker, usePickedArticle } from '../kit/pickers.tsx';
import { useProductionRights } from '../kit/rights.ts';
import { SaveRow, SAVING, unlessEmpty } from '../kit/saving.tsx';

interface JobForm {
  workerId: string | null;
  orderId: string | null;
  /**
   * Counts only while no order is chosen. It stays in the form when an order is picked, and the
   * request then ignores it.
   */
  article: Article | null;
  process: string;
  /**
   * Null leaves the rate out of the request, whereas a typed 0 is sent as 0.
   */
  ratePaise: number | null;
  expectedDate: string;
  description: string;
  materials: MaterialRow[];
  /**
   * Belongs to the order or article on show, so it is emptied whenever that changes.
   */
  pairs: GridValue;
  note: string;
}

/** Null while the form cannot be saved. */
function jobRequest(form: JobForm): Omit<NewJobRequest, 'id'> | null {
  const { workerId, orderId } = form;
  const materials = completeRows(form.materials);
  const pairs = gridToCells(form.pairs);
  // A row with a material but an empty or zero quantity blocks saving, so that it is not dropped
  // unnoticed. A row without a material does not block.
  const lacksQuantity = form.materials.some((row) => row.materialId && !row.qtyMilli);
  // Materials alone or pairs alone are enough, but not neither. One material row and no pairs
  // gives 1 + 0, which passes.
  if (!workerId || materials.length + pairs.length === 0 || lacksQuantity) return null;
  // Sends the order or the article, not both, with the order taking precedence. Blank texts, a
  // missing rate and empty lists are left out as undefined.
  return {
    workerId,
    ...(orderId ? { orderId } : { articleId: form.article?.id }),
    process: unlessBlank(form.process),
    description: unlessBlank(form.description),
    ratePaise: form.ratePaise ?? undefined,
    expectedDate: unlessBlank(form.expectedDate),
    materials: unlessEmpty(materials),
    pairs: unlessEmpty(pairs),
    note: unlessBlank(form.note),
  };
}

export function NewJobWorkPage() {
  const t = useT();
  const navigate = useNavigate();
  const [params] = useSearchParams();
  // The order may come from the address, so that a challan can be started from an order. Such a
  // value is only the starting point, and the picker can change or clear it.
  const form = useForm<JobForm>({
    workerId: null,
    orderId: params.get('order'),
    article: null,
    process: '',
    ratePaise: null,
    expectedDate: '',
    description: '',
    materials: [NEW_MATERIAL_ROW],
    pairs: {},
    note: '',
  });
  const { orderId } = form.values;
  // The query must be called on every render, as hooks require, so it is switched off while there
  // is no order. The empty id then only fills the argument and is not fetched.
  const order = useQuery({ ...orderQuery(orderId ?? ''), enabled: orderId !== null });
  const request = jobRequest(form.values);
  // The id comes from the posting hook and not from the form. With no valid request the function
  // returns null without calling the server, which is why the success handler checks the result
  // first.
  const saving = usePosting((_: void, id) => request && createJob({ id, ...request }), {
    ...SAVING,
    inline: true,
    endsForm: true,
    // Replaces this page in the history, so that going back does not lead to the filled form. The
    // print mark makes the job page show its notice once.
    onSuccess: (saved) => saved && navigate(`${jobLink(saved.job.id)}?print=1`, { replace: true }),
  });
  // Ties the typed form to whether it was begun and whether it has been saved away.
  useKeepTyped(form.isBegun, saving.savedAway);

  return (
    <>
      <PageHeader
        back="/production/jobwork"
        title={t('production.jobs.new')}
        subtitle={t('production.jobs.newSubtitle')}
      />
      <WorkerCard form={form} orderStages={order.data?.order.stages} />
      <SectionCard title={t('production.jobs.materialSent')}>
        <MaterialRows minRows={1} addLabel={t('production.addLine')} {...form.field('materials')} />
      </SectionCard>
      <SectionCard title={t('production.jobs.pairsSent')}>
        <Stack useFlexGap spacing={2}>
          <Hint>{t('production.jobs.pairsSentHelp')}</Hint>
          {orderId ? (
            <ProductionLoaded query={order}>{(view) => <PairsOfOrder view={view} form={form} />}</ProductionLoaded>
          ) : (
            <PairsOfArticle form={form} />
          )}
        </Stack>
      </SectionCard>
      <SectionCard>
        <NotesField {...form.field('note')} />
        <SaveRow label={t('production.jobs.save')} posting={saving} canSave={request !== null} />
      </SectionCard>
    </>
  );
}

/**
 * Chooses the worker, the order and the terms. Picking or clearing an order also empties the
 * pairs, because they were counted against another grid. The processes offered are those of the
 * order once it has loaded, and the shop's own until then or without an order.
 */
function WorkerCard({ form, orderStages }: { form: Form<JobForm>; orderStages: Stage[] | undefined }) {
  const t = useT();
  const narrow = useIsNarrowScreen();
  const { canSeeProductionCost } = useProductionRights();
  const { stages } = useShopProductionStages();
  // Null means that the dialog is closed. An empty string still opens it, just without a name to
  // start from, so the check below compares with null.
  const [newName, setNewName] = useState<string | null>(null);
  const [box, goOn] = useCursorAfterAdding();
  const choose = (worker: Karigar | null) => form.set({ workerId: worker?.id ?? null });
  return (
    <SectionCard title={t('production.jobs.toWhom')}>
      <FieldGrid columns={3} minWidth={270}>
        <div ref={box}>
          <FieldRow>
            <KarigarPicker
              autoFocus={!narrow}
              label={t('production.jobs.worker')}
              value={form.values.workerId}
              onChange={choose}
              adder={(name, tabIndex) => (
                <IconAction
                  tabIndex={tabIndex}
                  label={t('production.karigars.add')}
                  icon={AddIcon}
                  onClick={() => setNewName(name)}
                />
              )}
            />
          </FieldRow>
        </div>
        <OpenOrderPicker
          value={form.values.orderId}
          onChange={(order) => form.set({ orderId: order?.id ?? null, pairs: {} })}
        />
        <OptionSelect
          label={t('production.jobs.process')}
          options={withEmpty(t('production.jobs.processAny'), stageOptions(orderStages ?? stages))}
          {...form.field('process')}
        />
        {canSeeProductionCost && (
          <RupeeField
            label={t('production.jobs.ratePerPair')}
            placeholder={t('production.work.rateAuto')}
            {...form.field('ratePaise')}
          />
        )}
        <DateField
          look="around"
          clearable
          label={t('production.jobs.expected')}
          min={todayIst()}
          {...form.field('expectedDate')}
        />
        <TextInput label={t('production.jobs.description')} maxLength={300} {...form.field('description')} />
      </FieldGrid>
      {newName !== null && (
        <KarigarDialog
          startName={newName}
          defaultKind="JOBWORKER"
          onSaved={(worker) => {
            // The new worker is chosen first, and only then does the cursor move on, so the field
            // it leaves is already filled.
            choose(worker);
            goOn();
          }}
          onClose={() => setNewName(null)}
        />
      )}
    </SectionCard>
  );
}

function PairsOfOrder({ view: { order, sizes }, form }: { view: ProductionOrderView; form: Form<JobForm> }) {
  const t = useT();
  // The order's grid is flattened to cells, and these are folded back into a grid of quantities.
  // That grid serves as both the limit and the hint: where 10 pairs of a size are ordered, the
  // cell shows 10 and gets 10 as its maximum.
  const cells = orderCells(order.grid);
  const ordered = pairsGrid(cells);
  return (
    <>
      <b>{joinParts(order.number, articleTitle(order))}</b>
      <PairsGrid
        cells={cells}
        sizes={sizes}
        max={ordered}
        hints={ordered}
        hintLabel={t('production.jobs.hintOrdered')}
        {...form.field('pairs')}
      />
    </>
  );
}

function PairsOfArticle({ form }: { form: Form<JobForm> }) {
  // Everything below works from this result and not from the raw form value. Picking the article
  // already shown changes nothing, so pairs typed for it survive; another article empties them, as
  // its colours and sizes may differ. With no article there is no grid, and only materials can be
  // sent.
  const article = usePickedArticle(form.values.article);
  return (
    <>
      <ArticlePicker
        kind="FOOTWEAR"
        chosen={article !== null}
        onPick={(picked) => picked.id !== article?.id && form.set({ article: picked, pairs: {} })}
      />
      {article && <b>{joinParts(article.articleNo, article.name)}</b>}
      {article && <ArticleGrid autoFocus article={article} {...form.field('pairs')} />}
    </>
  );
}
