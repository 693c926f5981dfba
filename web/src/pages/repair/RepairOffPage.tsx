/*
 * Shows the header it is given and, below it, a notice that the repair line is off.
 */
import { useT } from '#platform/messages.ts';
import { LineOffNotice } from '#ui/LineOffNotice.tsx';
import { PageHeader } from '#ui/PageHeader.tsx';

export function RepairOffPage(header: { title: string; back?: string }) {
  const t = useT();
  return (
    <>
      <PageHeader {...header} />
      <LineOffNotice title={t('repair.lineOff.title')} sub={t('repair.lineOff.sub')} />
    </>
  );
}
