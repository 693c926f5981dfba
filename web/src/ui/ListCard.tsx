import Card from '@mui/material/Card';
import { Children, type ReactNode } from 'react';
import { EmptyState } from './EmptyState.tsx';

interface Props {
  /** Shown without rows: a title, or an `EmptyState` of the screen's own. */
  empty?: ReactNode;
  children: ReactNode;
}

/** The card around a list of `ListRow`s. */
export function ListCard({ empty, children }: Props) {
  const emptyState = empty === undefined || typeof empty === 'string' ? <EmptyState title={empty} /> : empty;
  return <Card sx={{ mb: 2 }}>{Children.toArray(children).length > 0 ? children : emptyState}</Card>;
}
