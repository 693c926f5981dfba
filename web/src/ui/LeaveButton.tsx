import Button from '@mui/material/Button';
import type { ReactNode } from 'react';
import { useT } from '#platform/messages.ts';
import type { usePosting } from './usePosting.ts';

interface Props {
  /** The form's save. */
  posting: Pick<ReturnType<typeof usePosting>, 'mayLeave' | 'leave'>;
  onLeave: () => void;
  children?: ReactNode;
}

/** Leaves a form, also when its save hangs. */
export function LeaveButton({ posting, onLeave, children }: Props) {
  const t = useT();
  return (
    <Button data-way-out disabled={!posting.mayLeave} onClick={() => posting.leave() && onLeave()}>
      {children ?? t('common.cancel')}
    </Button>
  );
}
