/*
 * Shows a chart of UK, EU, US and centimetre sizes in a dialog, with a tab for each fit. The
 * dialog hands down the fit to start with, `SizeCharts` keeps the current tab, and that tab
 * chooses the query whose rows fill the table.
 */
import type { SizeGuideFit } from '@mirvo/domain/api/articles.ts';
import Box from '@mui/material/Box';
import Typography from '@mui/material/Typography';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { AppDialog } from '#ui/AppDialog.tsx';
import { DataTable } from '#ui/DataTable.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { toOptions } from '#ui/options.ts';
import { TabBar } from '#ui/TabBar.tsx';
import { sizeGuideQuery } from './api.ts';

/**
 * Gives the order of the tabs and the ends of their message keys, so a new fit needs a message
 * such as `footwear.guide.MEN`.
 */
const FITS = ['MEN', 'WOMEN', 'KIDS'] as const;

interface Props {
  open?: boolean;
  onClose: () => void;
  fit?: SizeGuideFit;
}

export function SizeGuideDialog({ open = true, onClose, fit = 'MEN' }: Props) {
  const t = useT();
  // While closed nothing below is mounted, so each opening starts again at `fit`.
  return (
    open && (
      <AppDialog title={t('footwear.guide.title')} maxWidth="xs" onClose={onClose}>
        <SizeCharts key={fit} firstFit={fit} />
        <Typography variant="body2" color="textSecondary">
          {t('footwear.guide.note')}
        </Typography>
      </AppDialog>
    )
  );
}

/**
 * `firstFit` only seeds the state. The `key` that the dialog sets mounts this anew when `fit`
 * changes, or the old tab would stay.
 */
function SizeCharts({ firstFit }: { firstFit: SizeGuideFit }) {
  const t = useT();
  const [fit, setFit] = useState(firstFit);
  const chart = useQuery(sizeGuideQuery(fit));
  return (
    <Box>
      <TabBar
        fullWidth
        value={fit}
        onChange={setFit}
        options={toOptions(FITS, (value) => t(`footwear.guide.${value}`))}
      />
      <Loaded query={chart}>
        {(rows) => (
          <DataTable
            bare
            rows={rows}
            columns={[
              {
                header: t('footwear.guide.uk'),
                align: 'center',
                cell: (row) => <b style={{ fontSize: 17 }}>{row.uk}</b>,
              },
              { header: t('footwear.guide.eu'), align: 'center', cell: (row) => row.eu },
              { header: t('footwear.guide.us'), align: 'center', cell: (row) => row.us },
              { header: t('footwear.guide.cm'), align: 'center', cell: (row) => row.cm },
            ]}
          />
        )}
      </Loaded>
    </Box>
  );
}
