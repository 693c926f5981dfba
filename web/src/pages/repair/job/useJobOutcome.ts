import type { RepairJobView } from '@mirvo/domain/api/repair.ts';
import { useQueryClient } from '@tanstack/react-query';
import { CHANGED_BY_REPAIRS, repairJobQuery } from '../api.ts';

/** The outcome of any write on a job: its answer is shown at once, and the lists are read again. */
export function useJobOutcome() {
  const queryClient = useQueryClient();
  return {
    refresh: CHANGED_BY_REPAIRS,
    onSuccess: ({ job, payments, events }: RepairJobView) =>
      queryClient.setQueryData(repairJobQuery(job.id).queryKey, { job, payments, events }),
  };
}
