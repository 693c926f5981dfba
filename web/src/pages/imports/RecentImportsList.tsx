/*
 * Lists the import jobs that the server returns and lets staff go on with a previewed one or undo
 * a committed one. Lapsed previews are dropped in the query's select, so the empty state, the row
 * limit and the undo hint work on the same filtered list. JobRow decides which button a row gets.
 * Continuing is passed up to the parent, while undoing puts the job in state here and opens one
 * dialog shared by the rows, which calls undoImport on confirmation.
 */
import type { ImportJobEntry, ImportJobStatus } from '@mirvo/domain/api/imports.ts';
import { IMPORT_KIND_MODULES, IMPORT_PREVIEW_LIFE_MS, importKindKey } from '@mirvo/domain/imports.ts';
import UndoIcon from '@mui/icons-material/Undo';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Typography from '@mui/material/Typography';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { ActionRow } from '#ui/ActionRow.tsx';
import { ConfirmDialog } from '#ui/ConfirmDialog.tsx';
import { EmptyState } from '#ui/EmptyState.tsx';
import { formatDateTime, joinParts } from '#ui/format.ts';
import { Loaded } from '#ui/Loaded.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { TitleWithChips } from '#ui/TitleWithChips.tsx';
import { ToneChip } from '#ui/ToneChip.tsx';
import type { Tone } from '#ui/tones.ts';
import { IMPORTED_QUERIES, importJobsQuery, undoImport } from './api.ts';

/**
 * As a Record over the status type, this fails to compile when a status is added without a tone.
 */
const IMPORT_JOB_STATUSES: Record<ImportJobStatus, Tone> = {
  PREVIEW: 'warning',
  COMMITTED: 'success',
  UNDONE: 'default',
};

/**
 * The list opens with FIRST_JOBS rows and the button raises the limit once. With 60 jobs, 8 are
 * shown, then 50, and the button goes because the limit is no longer FIRST_JOBS.
 */
const FIRST_JOBS = 8;
const MOST_JOBS = 50;

/**
 * Age counts for previews alone; committed and undone jobs stay however old they are. The age is
 * measured against the browser's clock. Being a constant outside the component, the function keeps
 * its identity, so the query does not filter again on each render.
 */
const withoutLapsed = (jobs: ImportJobEntry[]) =>
  jobs.filter(
    ({ status, createdAt }) => status !== 'PREVIEW' || Date.now() - Date.parse(createdAt) < IMPORT_PREVIEW_LIFE_MS,
  );

interface Props {
  /**
   * Disables the continue button in the rows together, since the props are spread into each
   * JobRow.
   */
  resuming: boolean;
  onContinue: (id: string) => void;
}

export function RecentImportsList(props: Props) {
  const t = useT();
  const query = useQuery({ ...importJobsQuery, select: withoutLapsed });
  const [limit, setLimit] = useState(FIRST_JOBS);
  // Holds the whole entry and not just its id, because the dialog also names the file and picks
  // its text by the kind. Null means that the dialog is closed.
  const [undoing, setUndoing] = useState<ImportJobEntry | null>(null);
  return (
    <SectionCard title={t('imports.recent')}>
      <Loaded query={query}>
        {(jobs) => (
          <>
            {jobs.length === 0 && <EmptyState title={t('imports.noRecent')} />}
            <Box sx={{ mx: -2 }}>
              {jobs.slice(0, limit).map((job) => (
                <JobRow key={job.id} job={job} onUndo={() => setUndoing(job)} {...props} />
              ))}
            </Box>
            {limit === FIRST_JOBS && jobs.length > limit && (
              <Button onClick={() => setLimit(MOST_JOBS)}>{t('common.showMore')}</Button>
            )}
            {jobs.some(({ status }) => status === 'COMMITTED') && (
              <Typography variant="caption" component="p" color="textSecondary" sx={{ mt: 1 }}>
                {t('imports.undoHint')}
              </Typography>
            )}
          </>
        )}
      </Loaded>
      {undoing && (
        <ConfirmDialog
          danger
          title={t('imports.undoTitle')}
          body={`${undoing.fileName} — ${t(`imports.undoBody.${importKindKey(undoing.kind)}`)}`}
          confirmLabel={t('imports.undo')}
          onConfirm={() => undoImport(undoing.id)}
          success={t('imports.undoDone')}
          refresh={IMPORTED_QUERIES}
          onClose={() => setUndoing(null)}
        />
      )}
    </SectionCard>
  );
}

function JobRow({ job, resuming, onContinue, onUndo }: Props & { job: ImportJobEntry; onUndo: () => void }) {
  const t = useT();
  const { status, summary } = job;
  const kind = importKindKey(job.kind);
  // Continuing and undoing both need the create right on the module that belongs to the kind.
  // Without it the row is still listed, but has no button.
  const allowed = useCurrentStaffRights().can(IMPORT_KIND_MODULES[kind], 'create');
  // The test is against null and not for truth, so an import that created 0 records still says so.
  // For a preview this is false, and no count is given.
  const added =
    status !== 'PREVIEW' && summary?.created != null && t('imports.createdCount', { count: summary.created });
  // The date is that of the latest stage reached: an undone job shows undoneAt even if committedAt
  // is set, and a preview falls through to createdAt. Undo needs canUndo from the server on top of
  // the committed status.
  return (
    <ActionRow
      title={
        <TitleWithChips title={job.fileName}>
          <ToneChip tone="accent" label={t(`imports.kinds.${kind}`)} />
          <ToneChip tone={IMPORT_JOB_STATUSES[status]} label={t(`imports.jobStatus.${status}`)} />
        </TitleWithChips>
      }
      sub={joinParts(formatDateTime(job.undoneAt ?? job.committedAt ?? job.createdAt), added, job.createdByName)}
    >
      {allowed && status === 'PREVIEW' && (
        <Button variant="outlined" disabled={resuming} onClick={() => onContinue(job.id)}>
          {t('imports.continue')}
        </Button>
      )}
      {allowed && status === 'COMMITTED' && job.canUndo && (
        <Button color="error" startIcon={<UndoIcon />} onClick={onUndo}>
          {t('imports.undo')}
        </Button>
      )}
    </ActionRow>
  );
}
