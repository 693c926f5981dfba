import { todayIst } from '@mirvo/domain/dates.ts';
import Stack from '@mui/material/Stack';
import { useQuery } from '@tanstack/react-query';
import { useEffect, useState } from 'react';
import { useSearchParams } from 'react-router';
import { useT } from '#platform/messages.ts';
import { useShopProductionStages } from '#topics/print/production/texts.ts';
import { AddButton } from '#ui/AddButton.tsx';
import { DateField } from '#ui/DateField.tsx';
import { formatDate, joinParts } from '#ui/format.ts';
import { Hint } from '#ui/Hint.tsx';
import { useKeepTyped } from '#ui/keptPage.ts';
import { useIsNarrowScreen } from '#ui/screen.ts';
import { SectionCard } from '#ui/SectionCard.tsx';
import { usePosting } from '#ui/usePosting.ts';
import { dayWorkQuery, openOrdersQuery, postWork } from '../api.ts';
import { ProductionLoaded } from '../kit/failures.tsx';
import { useProductionRights } from '../kit/rights.ts';
import { RowsCard } from '../kit/rows.tsx';
import { SaveRow, SAVING, unlessToday } from '../kit/saving.tsx';
import { WorkListRow } from './WorkListRow.tsx';
import { WorkRowFields } from './WorkRowFields.tsx';
import { type AskedWork, newWorkRow, saveWorkRows, type WorkEntryRow, workRequest } from './workRows.ts';

/** `onBegun` hears whether there is work that is not saved. */
export function DailyWorkEntry({ onBegun }: { onBegun: (isBegun: boolean) => void }) {
  const t = useT();
  const { canCreate } = useProductionRights();
  const { nameOfStage } = useShopProductionStages();
  const [date, setDate] = useState(todayIst);
  const dayWork = useQuery(dayWorkQuery(date));
  return (
    <>
      {canCreate && <WorkForm date={date} onDateChange={setDate} onBegun={onBegun} />}
      <ProductionLoaded query={dayWork}>
        {(entries) => (
          <RowsCard
            title={t('production.work.listTitle', { date: formatDate(date) })}
            empty={t('production.work.listEmpty')}
          >
            {entries.map((entry) => (
              <WorkListRow
                key={entry.id}
                entry={entry}
                title={joinParts(entry.karigarName, nameOfStage(entry.stage))}
                sub={entry.orderNo}
                withPairs
              />
            ))}
          </RowsCard>
        )}
      </ProductionLoaded>
    </>
  );
}

interface WorkFormProps {
  date: string;
  onDateChange: (date: string) => void;
  onBegun: (isBegun: boolean) => void;
}

function WorkForm({ date, onDateChange, onBegun }: WorkFormProps) {
  const t = useT();
  const [address] = useSearchParams();
  const [asked] = useState<AskedWork>({ karigarId: address.get('karigar'), orderId: address.get('order') });
  const shopStages = useShopProductionStages().stages;
  const openOrders = useQuery(openOrdersQuery).data;
  const [drafts, setRows] = useState(() => [newWorkRow(asked)]);
  const narrow = useIsNarrowScreen();
  const [goesOn, setGoesOn] = useState(false);
  const stagesOf = ({ orderId }: WorkEntryRow) => openOrders?.find(({ id }) => id === orderId)?.stages ?? shopStages;
  const rows = drafts.map((row) => ({ ...row, stage: row.stage || (stagesOf(row)[0]?.code ?? '') }));
  const count = rows.filter(workRequest).length;
  const isTyped = rows.some((row) => row.isTyped);

  async function save() {
    const outcome = await saveWorkRows(rows, (request) => postWork({ ...request, date: unlessToday(date) }));
    // Also for somebody who has gone on to another page.
    setRows(outcome.left.length > 0 ? outcome.left : [newWorkRow(asked, rows.at(-1))]);
    onBegun(outcome.left.length > 0);
    return outcome;
  }
  const saving = usePosting(save, {
    ...SAVING,
    endsForm: true,
    success: ({ saved, failed }) => [
      joinParts(
        saved > 0 && t('production.work.savedN', { count: saved }),
        failed > 0 && t('production.work.someFailed'),
      ),
      failed === 0 ? 'success' : saved > 0 ? 'warning' : 'error',
    ],
    onSuccess: () => setGoesOn(true),
  });

  useEffect(() => onBegun(isTyped), [onBegun, isTyped]);
  // Whoever comes back later may enter another day's work.
  useKeepTyped(false, saving.savedAway && !isTyped);

  return (
    <SectionCard title={t('production.work.title')}>
      <Stack spacing={2}>
        <Hint>{t('production.work.help')}</Hint>
        <DateField
          look="back"
          orToday
          isBegun={isTyped}
          label={t('production.work.date')}
          max={todayIst()}
          value={date}
          onChange={onDateChange}
          sx={{ maxWidth: 200 }}
        />
        {rows.map((row, index) => (
          <WorkRowFields
            key={row.id}
            row={row}
            stages={stagesOf(row)}
            autoFocus={goesOn || !narrow}
            onChange={(patch) => setRows(rows.with(index, { ...row, ...patch, isTyped: true, error: null }))}
            onRemove={rows.length > 1 && (() => setRows(rows.toSpliced(index, 1)))}
          />
        ))}
      </Stack>
      <SaveRow label={t('production.work.saveN', { count })} posting={saving} canSave={count > 0}>
        <AddButton
          label={t('production.addLine')}
          disabled={saving.busy}
          onClick={() => setRows([...rows, newWorkRow(asked, rows.at(-1))])}
        />
      </SaveRow>
    </SectionCard>
  );
}
