import { todayIst } from '@mirvo/domain/dates.ts';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import { useQueryClient } from '@tanstack/react-query';
import type { ComponentProps, ReactNode } from 'react';
import { useT } from '#platform/messages.ts';
import { ButtonRow } from '#ui/ButtonRow.tsx';
import { ConfirmDialog } from '#ui/ConfirmDialog.tsx';
import { ErrorAlert } from '#ui/ErrorAlert.tsx';
import { unlessBlank } from '#ui/typedText.ts';
import { PRODUCTION_QUERY_ROOT } from '../api.ts';
import { productionErrorText } from './failures.tsx';

/** Every write can change any figure of the section, so each refreshes all of it. */
export const SAVING = { refresh: [PRODUCTION_QUERY_ROOT], errorText: productionErrorText };

export function useInvalidateProduction(): () => Promise<void> {
  const queryClient = useQueryClient();
  return () => queryClient.invalidateQueries({ queryKey: PRODUCTION_QUERY_ROOT });
}

// A request leaves out a list that is empty and a date that is today.
export const unlessEmpty = <Item,>(items: Item[]) => (items.length > 0 ? items : undefined);
export const unlessToday = (date: string) => (date === todayIst() ? undefined : date);

export const dateAndNote = ({ date, note }: { date: string; note: string }) => ({
  date: unlessToday(date),
  note: unlessBlank(note),
});

export function CancelDialog(
  props: Pick<ComponentProps<typeof ConfirmDialog>, 'title' | 'body' | 'confirmLabel' | 'onConfirm' | 'onClose'>,
) {
  const t = useT();
  return <ConfirmDialog danger requireReason success={t('production.cancelledToast')} {...SAVING} {...props} />;
}

interface SaveRowProps {
  label: string;
  posting: { run: () => unknown; busy: boolean; error: unknown };
  canSave: boolean;
  color?: 'primary' | 'error';
  /** Stands at the left of the button. */
  children?: ReactNode;
}

/** The foot of a form on a page: why the last save failed, and the button. */
export function SaveRow({ label, posting, canSave, color, children }: SaveRowProps) {
  return (
    <Box sx={{ my: 2, '&:last-child': { mb: 0 } }}>
      <ErrorAlert error={posting.error} errorText={productionErrorText} />
      <ButtonRow>
        {children}
        <Button
          variant="contained"
          size="large"
          color={color}
          disabled={!canSave}
          loading={posting.busy}
          onClick={() => void posting.run()}
          sx={{ ml: 'auto' }}
        >
          {label}
        </Button>
      </ButtonRow>
    </Box>
  );
}
