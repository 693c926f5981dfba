import { formatCount } from '@mirvo/domain/money.ts';
import Box from '@mui/material/Box';
import Pagination from '@mui/material/Pagination';
import Typography from '@mui/material/Typography';
import { useEffect, useEffectEvent, useLayoutEffect, useRef } from 'react';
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
  /** Says which rows of how many are shown. */
  withRange?: boolean;
}

/** Shows nothing while everything fits on the first page. */
export function Pager({ page, total, pageSize = PAGE_SIZE, onChange, withRange }: Props) {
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
  const shown = useRef(page);
  // Not sooner: the pagination takes the cursor on the first and last page, which scrolls back down to it.
  useLayoutEffect(() => {
    if (shown.current !== page) window.scrollTo(0, 0);
    shown.current = page;
  }, [page]);
  if (pages <= 1) return null;
  const stepNames: Record<string, string> = { previous: t('common.back'), next: t('common.next') };
  const first = (page - 1) * pageSize + 1;
  return (
    <Box sx={{ display: 'flex', flexWrap: 'wrap', alignItems: 'center', justifyContent: 'center', gap: 1, my: 2 }}>
      <Pagination
        color="primary"
        count={pages}
        page={page}
        siblingCount={narrow ? 0 : 1}
        onChange={(_, chosen) => onChange(chosen)}
        getItemAriaLabel={(type, number) => stepNames[type] ?? String(number)}
      />
      {withRange && (
        <Typography
          variant="body2"
          color="textSecondary"
        >{`${formatCount(first)}–${formatCount(Math.min(total, first + pageSize - 1))} / ${formatCount(total)}`}</Typography>
      )}
    </Box>
  );
}
