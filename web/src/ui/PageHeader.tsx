import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Typography from '@mui/material/Typography';
import type { ReactNode } from 'react';
import { useNavigate } from 'react-router';
import { useT } from '#platform/messages.ts';
import { useKeptPage } from './keptPage.ts';
import { StartAfresh } from './StartAfresh.tsx';

interface Props {
  title: ReactNode;
  subtitle?: ReactNode;
  actions?: ReactNode;
  /** What Back does, or the path it leads to. */
  back?: string | (() => unknown);
  /** Other lists that lead here, and to which Back leads whoever came from one. */
  otherLists?: readonly string[];
}

/** A list or search that one has come from is shown again as it was filtered, also after its record has been edited. */
function asLeft(usual: string, otherLists: readonly string[]): string {
  // Older browsers do not tell.
  if (!('navigation' in window) || !navigation.currentEntry) return usual;
  const [record = ''] = location.hash.split('?');
  const visited = navigation.entries().slice(0, navigation.currentEntry.index);
  const from =
    visited.map(({ url }) => new URL(url ?? location.href).hash).findLast((hash) => !hash.startsWith(record)) ?? '';
  const pathOf = (address: string) => address.split('?')[0] ?? '';
  const lists = [pathOf(usual), `${pathOf(usual)}/find`, ...otherLists];
  return lists.includes(pathOf(from.slice(1))) ? from.slice(1) : usual;
}

export function PageHeader({ title, subtitle, actions, back, otherLists = [] }: Props) {
  const t = useT();
  const navigate = useNavigate();
  const page = useKeptPage();
  return (
    <Box sx={{ mb: 2 }}>
      {back && (
        <Button
          data-way-out
          size="small"
          onClick={() => (typeof back === 'string' ? navigate(asLeft(back, otherLists)) : back())}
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
