import Pagination from '@mui/material/Pagination';
import { useEffect, useEffectEvent } from 'react';
import { useT } from '#platform/messages.ts';
import { PAGE_SIZE } from '#platform/paging.ts';
import { useIsNarrowScreen } from './screen.ts';

interface Props {
  /** Counted from 1. */
  page: number;
  /** The rows on all pages together. */
  total: number;
  pageSize?: number;
  onChange: (page: number) => void;
}

/** Shows nothing while everything fits on the first page. */
export function Pager({ page, total, pageSize = PAGE_SIZE, onChange }: Props) {
  const t = useT();
  const narrow = useIsNarrowScreen();
  const last = Math.ceil(total / pageSize);
  const pages = Math.max(page, last);
  // The list may have become shorter than its address says, and an empty page would read as an empty list.
  const isBeyond = last > 0 && page > last;
  const goBack = useEffectEvent(() => onChange(last));
  useEffect(() => {
    if (isBeyond) goBack();
  }, [isBeyond]);
  if (pages <= 1) return null;
  const stepNames: Record<string, string> = { previous: t('common.back'), next: t('common.next') };
  return (
    <Pagination
      color="primary"
      count={pages}
      page={page}
      siblingCount={narrow ? 0 : 1}
      onChange={(_, chosen) => onChange(chosen)}
      getItemAriaLabel={(type, number) => stepNames[type] ?? String(number)}
      sx={{ display: 'flex', justifyContent: 'center', my: 2 }}
    />
  );
}
