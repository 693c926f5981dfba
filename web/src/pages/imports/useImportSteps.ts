/*
 * Keeps the state of one file import and works out the current step from it instead of storing the
 * step. Three mutations upload a file, send a changed column mapping and fetch an earlier job, and
 * their answers land in the single `held` object. Starting over resets the mutations before it
 * replaces that object.
 */
import type { ImportCommitResult, ImportJob, ImportMapping } from '@mirvo/domain/api/imports.ts';
import { IMPORT_MAX_FILE_BYTES, importKindKey, type ImportKindKey } from '@mirvo/domain/imports.ts';
import { useMutation, useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import { showErrorToast } from '#platform/toast.ts';
import { fetchImportJob, importJobsQuery, rematchImport, uploadImport, type ImportUpload } from './api.ts';

export const IMPORT_STEPS = ['choose', 'upload', 'map', 'check', 'done'] as const;
export type ImportStep = (typeof IMPORT_STEPS)[number];

interface Held {
  kind?: ImportKindKey;
  /** Missing for an import that was taken up again, whose other sheets are then out of reach. */
  file?: File;
  tooBig?: boolean;
  job?: ImportJob;
  skipErrors?: boolean;
  result?: ImportCommitResult;
}

/**
 * The furthest fact wins, so the order of the checks matters: a result means done even though kind
 * and job are still held. A job that is not `ready` goes to `map`, a ready one to `check`.
 */
function stepOf({ kind, job, result }: Held): ImportStep {
  if (result) return 'done';
  if (!kind) return 'choose';
  if (!job) return 'upload';
  return job.ready ? 'check' : 'map';
}

export type ImportSteps = ReturnType<typeof useImportSteps>;

/** What the page holds of one import, and the ways from step to step. */
export function useImportSteps() {
  const queryClient = useQueryClient();
  const [held, setHeld] = useState<Held>({});
  // Merges into the latest state, not the one of this render, so a late answer does not overwrite
  // other changes.
  const change = (patch: Held) => setHeld((old) => ({ ...old, ...patch }));

  const upload = useMutation({
    mutationFn: uploadImport,
    // Set on the hook and not on `mutate`, so the job list is refreshed even when a reset has
    // dropped the answer itself.
    onSuccess: () => void queryClient.invalidateQueries({ queryKey: importJobsQuery.queryKey }),
  });
  const rematch = useMutation({
    mutationFn: ({ jobId, mapping }: Pick<ImportJob, 'jobId' | 'mapping'>) => rematchImport(jobId, mapping),
  });
  const resume = useMutation({ mutationFn: fetchImportJob, onError: (error) => showErrorToast(error) });

  /** Answers are taken in by the callbacks of `mutate`, which a reset drops: a late one cannot undo a step back. */
  function startOver(from: Held = {}) {
    for (const request of [upload, rematch, resume]) request.reset();
    setHeld(from);
  }

  function send(request: ImportUpload) {
    // `error` looks at the rematch first, so its old failure would hide that of the new upload.
    rematch.reset();
    // Replaces everything held, so `skipErrors` and `result` of the former job do not carry over.
    upload.mutate(request, { onSuccess: (job) => setHeld({ kind: request.kind, file: request.file, job }) });
  }

  const { kind, file, job } = held;
  return {
    ...held,
    step: stepOf(held),
    /** What was chosen last, while the server looks at it. */
    chosen: {
      sheet: upload.isPending ? upload.variables.sheet : undefined,
      mapping: rematch.isPending ? rematch.variables.mapping : undefined,
    },
    resuming: resume.isPending,
    reading: upload.isPending,
    busy: upload.isPending || rematch.isPending,
    error: rematch.error ?? upload.error,

    startOver: () => startOver(),
    chooseKind: (chosen: ImportKindKey) => startOver({ kind: chosen }),
    uploadAnother: () => startOver({ kind }),
    resume: (id: string) =>
      resume.mutate(id, { onSuccess: (found) => setHeld({ kind: importKindKey(found.kind), job: found }) }),

    chooseFile(chosen: File) {
      const tooBig = chosen.size > IMPORT_MAX_FILE_BYTES;
      // Must run before `send`, as its reset would drop the answer to the new upload. A file over
      // the limit leaves only the kind and the `tooBig` mark.
      startOver({ kind, tooBig });
      if (kind && !tooBig) send({ kind, file: chosen });
    },
    chooseSheet(sheet: string) {
      if (kind && file) send({ kind, file, sheet });
    },
    match(mapping: ImportMapping) {
      // Clears an old upload error, which would otherwise show again once the rematch has none.
      upload.reset();
      if (job) rematch.mutate({ jobId: job.jobId, mapping }, { onSuccess: (matched) => change({ job: matched }) });
    },
    show: (found: ImportJob) => change({ job: found }),
    setSkipErrors: (skipErrors: boolean) => change({ skipErrors }),
    finish: (result: ImportCommitResult) => change({ result }),
  };
}
