import { type KeyboardEvent, useRef } from 'react';
import { useNavigate } from 'react-router';
import { useT } from '#platform/messages.ts';
import { currentVisit } from '#platform/pageVisit.ts';
import { path } from '#platform/path.ts';
import { showErrorToast } from '#platform/toast.ts';
import { CameraScanButton } from '#topics/footwear/CameraScanButton.tsx';
import { FilterBar } from '#ui/FilterBar.tsx';
import { SearchBox } from '#ui/SearchBox.tsx';
import { findRepairJobs } from './api.ts';

/** Filters the list as it is typed in. A scanned ticket, or Enter on a text that fits one job, opens that job. */
export function TicketSearch({ value, onChange }: { value: string; onChange: (text: string) => void }) {
  const t = useT();
  const navigate = useNavigate();
  const asked = useRef(0);

  async function openTicket(code: string) {
    if (!code.trim()) return;
    const visit = currentVisit();
    const turn = ++asked.current;
    try {
      const [job, another] = await findRepairJobs(code.trim());
      // Of two tickets scanned one after the other, the last one is wanted.
      if (currentVisit() !== visit || asked.current !== turn) return;
      const isFound = job && !another;
      onChange(isFound ? '' : code.trim());
      if (isFound) await navigate(path`/repair/${job.id}`);
    } catch (error) {
      showErrorToast(error);
    }
  }

  function onKeyDown({ key, target }: KeyboardEvent) {
    if (key === 'Enter' && target instanceof HTMLInputElement) void openTicket(target.value);
  }

  return (
    <FilterBar>
      <SearchBox
        label={t('repair.search')}
        placeholder={t('repair.searchPh')}
        value={value}
        onChange={onChange}
        onKeyDown={onKeyDown}
      />
      <CameraScanButton label={t('repair.scanTicket')} onCode={openTicket} />
    </FilterBar>
  );
}
