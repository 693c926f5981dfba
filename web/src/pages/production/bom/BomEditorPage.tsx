/*
 * Edits the bill of materials of one article: its lines, the labour rate per stage, the overhead
 * and the notes. The page loads the record, and the editor shows a draft made from it until the
 * first change, after which the edits take over. The draft becomes a request on each render, and
 * saving is possible only while that request is not null. After a save the section is invalidated
 * and the edits are cleared, so the page shows the record again. Costs and the estimate are shown
 * only to users with the right to see them.
 */
import type { BomEditorRecord } from '@mirvo/domain/api/production/boms.ts';
import Alert from '@mui/material/Alert';
import Button from '@mui/material/Button';
import Stack from '@mui/material/Stack';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useNavigate, useParams } from 'react-router';
import { useT } from '#platform/messages.ts';
import { readAgain } from '#platform/readAgain.ts';
import { stageName } from '#topics/print/production/texts.ts';
import { ConfirmDialog } from '#ui/ConfirmDialog.tsx';
import { FieldGrid } from '#ui/FieldGrid.tsx';
import { joinParts } from '#ui/format.ts';
import { Hint } from '#ui/Hint.tsx';
import { useKeepTyped } from '#ui/keptPage.ts';
import { PageHeader } from '#ui/PageHeader.tsx';
import { RupeeField } from '#ui/RupeeField.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { useForm } from '#ui/useForm.ts';
import { usePosting } from '#ui/usePosting.ts';
import { bomQuery, deleteBom, saveBom } from '../api.ts';
import { ProductionLoaded } from '../kit/failures.tsx';
import { NotesField } from '../kit/fields.tsx';
import { useProductionRights } from '../kit/rights.ts';
import { SaveRow, SAVING, useInvalidateProduction } from '../kit/saving.tsx';
import { bomDraft, type BomDraft, bomRequest } from './bomDraft.ts';
import { BomEstimateCard } from './BomEstimateCard.tsx';
import { BomLinesCard } from './BomLinesCard.tsx';

const BACK = '/production/bom';

export function BomEditorPage() {
  const t = useT();
  // The router types a parameter as possibly undefined; the default keeps articleId a string for
  // the query and the calls below.
  const { articleId = '' } = useParams();
  const { canDelete } = useProductionRights();
  const query = useQuery(bomQuery(articleId));
  // The error state gets its own header, because the normal one needs the article's number and
  // name from the record. The delete button needs both the right and an existing BOM.
  return (
    <ProductionLoaded query={query} errorHeader={<PageHeader back={BACK} title={t('production.bom.title')} />}>
      {(record) => (
        <>
          <PageHeader
            back={BACK}
            title={joinParts(record.article.articleNo, record.article.name)}
            subtitle={t('production.bom.editSubtitle')}
            actions={canDelete && record.bom && <DeleteBomButton articleId={articleId} />}
          />
          <BomEditor articleId={articleId} record={record} />
        </>
      )}
    </ProductionLoaded>
  );
}

function DeleteBomButton({ articleId }: { articleId: string }) {
  const t = useT();
  const navigate = useNavigate();
  const [asking, setAsking] = useState(false);
  // SAVING is spread first, so the props written after it win. Success leads back to the list,
  // since the BOM this page was editing is gone.
  return (
    <>
      <Button color="error" onClick={() => setAsking(true)}>
        {t('production.bom.remove')}
      </Button>
      <ConfirmDialog
        {...SAVING}
        danger
        open={asking}
        title={t('production.bom.removeTitle')}
        body={t('production.bom.removeBody')}
        confirmLabel={t('production.bom.remove')}
        onConfirm={() => deleteBom(articleId)}
        onSuccess={() => navigate(BACK)}
        onClose={() => setAsking(false)}
      />
    </>
  );
}

function BomEditor({ articleId, record }: { articleId: string; record: BomEditorRecord }) {
  const t = useT();
  const { canEdit, canSeeProductionCost } = useProductionRights();
  const invalidateProduction = useInvalidateProduction();
  // The record is read again at every event of the section. Edits lie over it, so that a reload changes only the estimate.
  const form = useForm<{ edits: BomDraft | null }>({ edits: null });
  const { edits } = form.values;
  // Without edits the draft is made anew from the latest record, so a reload shows through. With
  // edits, the record no longer affects the fields.
  const draft = edits ?? bomDraft(record);

  // Takes only the changed fields and keeps the rest of the current draft. Labour is one field
  // here, so a caller changing one stage must pass the other rates along.
  function edit(patch: Partial<BomDraft>) {
    // The first edit resets the form to the untouched draft as its starting point. This has to
    // come before the set below, as a later reset would drop the change just made.
    if (!edits) form.reset({ edits: draft });
    form.set({ edits: { ...draft, ...patch } });
  }
  // Editing needs both rights. The request is built from the whole draft, including labour and
  // overhead, which are hidden from a user who may not see costs.
  const disabled = !(canEdit && canSeeProductionCost);

  // Null means that the draft cannot be sent as it stands; the save button is then disabled
  // through canSave.
  const request = bomRequest(draft, record.stages);
  const saving = usePosting(
    async () => {
      // The save has to finish before the invalidation, or the reread could still bring the old
      // record.
      if (request) await saveBom(articleId, request);
      await invalidateProduction();
      // Clears the edits only if they are the same object that was sent. Anything typed while the
      // save was running made a new object, which stays as unsaved work. Waiting for the
      // invalidation first keeps the draft from falling back to the record too early.
      form.set((latest) => (latest.edits === edits ? { edits: null } : latest));
    },
    {
      inline: true,
      endsForm: true,
      source: form.record(async () => ({ edits: bomDraft(await readAgain(bomQuery(articleId))) })),
      success: t('common.saved'),
    },
  );

  // The condition holds only for an article that has no BOM yet and has been edited. Changes to an
  // existing BOM do not count here.
  useKeepTyped(!record.bom && edits !== null, saving.savedAway);

  return (
    <>
      {disabled && (
        <Alert severity="info" sx={{ mb: 2 }}>
          {t('production.bom.readOnly')}
        </Alert>
      )}
      <BomLinesCard
        lines={draft.lines}
        sizes={record.article.sizes}
        disabled={disabled}
        onChange={(lines) => edit({ lines })}
      />
      {canSeeProductionCost && (
        <SectionCard title={t('production.bom.labourTitle')}>
          <Stack spacing={2}>
            <FieldGrid columns={6} minWidth={140}>
              {record.stages.map(({ code, name }) => (
                <RupeeField
                  key={code}
                  label={stageName(code, name)}
                  disabled={disabled}
                  value={draft.labour[code]}
                  onChange={(rate) => edit({ labour: { ...draft.labour, [code]: rate } })}
                />
              ))}
              <RupeeField
                label={t('production.bom.overheadPerPair')}
                disabled={disabled}
                value={draft.overhead}
                onChange={(overhead) => edit({ overhead })}
              />
            </FieldGrid>
            <Hint>{t('production.bom.overheadHelp')}</Hint>
            <NotesField disabled={disabled} value={draft.notes} onChange={(notes) => edit({ notes })} />
          </Stack>
        </SectionCard>
      )}
      {!disabled && <SaveRow label={t('production.bom.save')} posting={saving} canSave={request !== null} />}
      {canSeeProductionCost && record.estimate && (
        <BomEstimateCard estimate={record.estimate} outdated={edits !== null} />
      )}
    </>
  );
}
