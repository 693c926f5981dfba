import Box from '@mui/material/Box';
import type { ComponentProps, ReactNode } from 'react';
import { FilterBar } from '#ui/FilterBar.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { SalesDateRange } from './SalesDateRange.tsx';

/** The dates of a list of bills or estimates, above the list's own filter fields. */
export function SaleFilterCard({
  children,
  ...range
}: ComponentProps<typeof SalesDateRange> & { children: ReactNode }) {
  return (
    <SectionCard>
      <Box sx={{ mb: -2 }}>
        <SalesDateRange {...range} />
        <FilterBar>{children}</FilterBar>
      </Box>
    </SectionCard>
  );
}
