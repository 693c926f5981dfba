/*
 * Tells the person that the address leads to no page, and offers a button to the start page.
 */
import Button from '@mui/material/Button';
import { useNavigate } from 'react-router';
import { useT } from '#platform/messages.ts';
import { EmptyState } from '#ui/EmptyState.tsx';

export function NotFoundPage() {
  const t = useT();
  // Used without replace, so the unknown address stays in the history behind the start page.
  const navigate = useNavigate();
  return (
    <EmptyState
      title={t('common.pageNotFound')}
      sub={t('common.pageNotFoundHelp')}
      action={
        <Button variant="contained" onClick={() => void navigate('/')}>
          {t('common.goHome')}
        </Button>
      }
    />
  );
}
