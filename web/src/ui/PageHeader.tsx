import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Typography from '@mui/material/Typography';
import type { ReactNode } from 'react';
import { useT } from '#platform/messages.ts';
import { useGoBack } from './goBack.ts';
import { useKeptPage } from './keptPage.ts';
import { StartAfresh } from './StartAfresh.tsx';

interface Props {
  title: ReactNode;
  subtitle?: ReactNode;
  actions?: ReactNode;
  /** What Back does, or where it leads from a page that was opened by its address. */
  back?: string | (() => unknown);
}

export function PageHeader({ title, subtitle, actions, back }: Props) {
  const t = useT();
  const goBack = useGoBack();
  const page = useKeptPage();
  return (
    <Box sx={{ mb: 2 }}>
      {back && (
        <Button
          data-way-out
          size="small"
          onClick={() => (typeof back === 'string' ? goBack(back) : back())}
          sx={{ ml: -1, px: 1, gap: 0.75 }}
        >
          <span aria-hidden>←</span> {t('common.back')}
        </Button>
      )}
      <Box sx={{ display: 'flex', flexDirection: { xs: 'column', sm: 'row' }, alignItems: { sm: 'center' }, gap: 1.5 }}>
        <Box sx={{ flex: { sm: '1 1 0' }, minWidth: { sm: 220 }, overflowWrap: 'anywhere' }}>
          <Typography variant="h5" component="h1" sx={{ fontSize: { xs: 20, sm: 24 } }}>
            {title}
          </Typography>
          {subtitle && (
            <Typography variant="body2" component="div" color="textSecondary" sx={{ mt: 0.25 }}>
              {subtitle}
            </Typography>
          )}
        </Box>
        {(actions || page?.mayClear) && (
          <Box
            sx={{
              display: 'flex',
              flexWrap: 'wrap',
              alignItems: 'center',
              justifyContent: { sm: 'flex-end' },
              gap: 1,
              '&:empty': { display: 'none' },
            }}
          >
            {page?.mayClear && <StartAfresh onConfirm={page.startAfresh} />}
            {actions}
          </Box>
        )}
      </Box>
    </Box>
  );
}
