import type { JobWorkRow } from '@mirvo/domain/api/production/jobWork.ts';
import type { ReactNode } from 'react';
import { useT } from '#platform/messages.ts';
import { pairsText } from '#topics/footwear/labels.ts';
import { Hint } from '#ui/Hint.tsx';
import { ListRow } from '#ui/ListRow.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { JobStatusChip } from './chips.tsx';
import { jobLink } from './links.ts';

interface Props {
  title: string;
  actions?: ReactNode;
  empty: string;
  children: ReactNode[];
}

/** A titled list of `ListRow`s, which takes only a line while it is empty. */
export function RowsCard({ empty, children, ...card }: Props) {
  return (
    <SectionCard {...card} flush={children.length > 0}>
      {children.length > 0 ? children : <Hint>{empty}</Hint>}
    </SectionCard>
  );
}

/** A challan on the page of its order or its worker. */
export function JobRow({ job, title, sub }: { job: JobWorkRow; title: string; sub: string }) {
  const t = useT();
  return (
    <ListRow
      to={jobLink(job.id)}
      title={title}
      sub={sub}
      chips={<JobStatusChip status={job.status} />}
      right={pairsText(job.sentPairs)}
      rightSub={t('production.jobs.receivedN', { count: job.receivedPairs })}
    />
  );
}
