/*
 * Closes the wizard with a choice of where to go next. The buttons hand their route to onFinish
 * instead of navigating themselves, so the caller can save before it leaves.
 */
import Alert from '@mui/material/Alert';
import Button from '@mui/material/Button';
import Stack from '@mui/material/Stack';
import { useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';

export function SetupDoneStep({ busy, onFinish }: { busy: boolean; onFinish: (route: string) => void }) {
  const t = useT();
  const { can } = useCurrentStaffRights();
  // Gives the buttons their shared behaviour: while `busy` is true they are all disabled, so a
  // second press cannot start another finish.
  const leadingTo = (route: string) => ({ disabled: busy, onClick: () => onFinish(route) });
  return (
    <>
      <Alert severity="success">{t('setupWizard.done.sub')}</Alert>
      <Stack direction={{ xs: 'column', sm: 'row' }} sx={{ gap: 1, flexWrap: 'wrap', mt: 2 }}>
        <Button variant="contained" {...leadingTo('/stock')}>
          {t('setupWizard.done.article')}
        </Button>
        {can('staff') && (
          <Button variant="outlined" {...leadingTo('/staff')}>
            {t('setupWizard.done.staff')}
          </Button>
        )}
        <Button variant="outlined" {...leadingTo('/')}>
          {t('setupWizard.done.home')}
        </Button>
      </Stack>
    </>
  );
}
