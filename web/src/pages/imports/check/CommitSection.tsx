/*
 * Lets the user commit a checked job to the shop's data, after a confirmation. The button opens a
 * dialog whose confirm calls commitImport, and whose look step fetches the job again to see
 * whether its outcome is still the one on screen. If it differs, the dialog is closed and the new
 * job is passed to steps.show, so that the user decides on current figures. A successful commit is
 * passed to steps.finish.
 */
import type { ImportJob } from '@mirvo/domain/api/imports.ts';
import { importKindKey } from '@mirvo/domain/imports.ts';
import Alert from '@mui/material/Alert';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Stack from '@mui/material/Stack';
import { useState } from 'react';
import { flushSync } from 'react-dom';
import { useT } from '#platform/messages.ts';
import { CheckField } from '#ui/CheckField.tsx';
import { ConfirmDialog } from '#ui/ConfirmDialog.tsx';
import { Hint } from '#ui/Hint.tsx';
import { isSame } from '#ui/merge.ts';
import { SectionCard } from '#ui/SectionCard.tsx';
import { TwoLines } from '#ui/TwoLines.tsx';
import { commitImport, fetchImportJob, IMPORTED_QUERIES } from '../api.ts';
import type { ImportSteps } from '../useImportSteps.ts';

/** It changes when somebody matches the columns anew elsewhere, or adds what the file holds. */
const outcomeOf = ({ mapping, totals, validRows, errorRows }: ImportJob) => [mapping, totals, validRows, errorRows];

export function CommitSection({ job, steps }: { job: ImportJob; steps: ImportSteps }) {
  const t = useT();
  const [confirming, setConfirming] = useState(false);
  const { jobId, validRows, errorRows } = job;
  // Undefined until it is set, which counts as not agreeing to skip the faulty rows.
  const { skipErrors = false } = steps;
  const kind = importKindKey(job.kind);
  // Faulty rows block the commit until the user agrees to leave them out. With errorRows 3 and the
  // box unticked, the button is disabled and the hint appears; ticking it frees the button as long
  // as validRows is above 0. With no faulty rows the box is not shown and nothing is held back.
  const heldBack = errorRows > 0 && !skipErrors;
  return (
    <SectionCard>
      <Stack spacing={1.5} useFlexGap>
        {errorRows > 0 && (
          <CheckField
            label={
              <TwoLines
                main={t('imports.commit.skipErrors', { count: errorRows })}
                sub={kind === 'articles' && t('imports.commit.articleHint')}
              />
            }
            value={skipErrors}
            onChange={steps.setSkipErrors}
          />
        )}
        {validRows === 0 && <Alert severity="error">{t('imports.commit.nothing')}</Alert>}
        <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: 1 }}>
          <Button
            size="large"
            variant="contained"
            disabled={validRows === 0 || heldBack || steps.busy}
            onClick={() => setConfirming(true)}
          >
            {t('imports.commit.button', { count: validRows })}
          </Button>
          <Button onClick={steps.uploadAnother}>{t('imports.commit.otherFile')}</Button>
        </Box>
        {heldBack && <Hint>{t('imports.commit.fixHint')}</Hint>}
      </Stack>
      {confirming && (
        <ConfirmDialog
          title={t('imports.commit.confirmTitle')}
          body={t(`imports.commit.confirmBody.${kind}`)}
          confirmLabel={t('imports.commit.confirmButton')}
          onConfirm={() => commitImport(jobId, skipErrors)}
          source={{
            // Returns true when the dialog may go on. A retry skips the comparison, because the
            // attempt before it may itself have changed the figures, and the user would be stopped
            // by their own commit.
            async look(retrying) {
              if (retrying) return true;
              const now = await fetchImportJob(jobId);
              // outcomeOf builds a new list on each call, so comparing with === would fail even
              // for equal jobs. Fields outside the four it picks may differ without stopping the
              // commit.
              const isUnchanged = isSame(outcomeOf(now), outcomeOf(job));
              if (isUnchanged) return true;
              // The new figures stand behind the question, which must have gone by the time that they are told of.
              flushSync(() => {
                // Both updates are rendered together and at once, before false is returned. Left
                // to normal batching, the dialog could still be on screen at that point.
                setConfirming(false);
                steps.show(now);
              });
              return false;
            },
            saved: () => undefined,
          }}
          refresh={IMPORTED_QUERIES}
          onSuccess={steps.finish}
          onClose={() => setConfirming(false)}
        />
      )}
    </SectionCard>
  );
}
