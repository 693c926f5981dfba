/*
 * Marks the ticked bank entries as cleared on a statement date, with an optional reference. The
 * page decides what is ticked and whether the card is shown; date and reference are the card's own
 * state. After a successful posting it reports the entries back so that the page can drop their
 * ticks.
 */
import type { DayBookRow } from '@mirvo/domain/api/accounts.ts';
import { todayIst } from '@mirvo/domain/dates.ts';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { DateField } from '#ui/DateField.tsx';
import { ErrorAlert } from '#ui/ErrorAlert.tsx';
import { FieldGrid } from '#ui/FieldGrid.tsx';
import { Hint } from '#ui/Hint.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import { unlessBlank } from '#ui/typedText.ts';
import { usePosting } from '#ui/usePosting.ts';
import { reconcile } from './api.ts';
import { flowText } from './entries.ts';

interface Props {
  /** While it is not shown it keeps the statement's date and reference. */
  shown: boolean;
  /**
   * The ticked rows themselves, not just their ids, because the flow text above the fields is
   * worked out from them.
   */
  entries: readonly DayBookRow[];
  onMarked: (entries: readonly DayBookRow[]) => void;
}

export function MarkClearedCard({ shown, entries, onMarked }: Props) {
  const t = useT();
  // The date is kept after marking, while the reference is cleared.
  const [on, setOn] = useState(todayIst);
  const [reference, setReference] = useState('');
  const count = entries.length;
  // Sends the ids with one date and one reference for the whole batch; a blank reference goes
  // through unlessBlank first. A failure appears in the card, and as the success callback does not
  // run, ticks and reference remain for another try.
  const mark = usePosting(
    () => reconcile({ ids: entries.map(({ id }) => id), on, statementRef: unlessBlank(reference) }),
    {
      inline: true,
      endsForm: true,
      success: t('money.reco.done', { count }),
      refresh: [['daybook']],
      onSuccess: () => {
        setReference('');
        // Once the page has dropped these ticks the count is back at 0, which disables the button
        // until something new is ticked.
        onMarked(entries);
      },
    },
  );
  // Has to come after the hooks, since React needs them called in the same order on each render.
  // Returning null keeps the component mounted, and with it the state.
  if (!shown) return null;

  return (
    <SectionCard title={t('money.reco.markTitle', { count })}>
      <Hint sx={{ mb: 2 }}>{flowText(entries, { withNet: true })}</Hint>
      <Box sx={{ mb: 2 }}>
        <FieldGrid>
          <DateField look="back" orToday label={t('money.reco.clearedOn')} value={on} onChange={setOn} />
          <TextInput
            code="keep"
            label={`${t('money.reco.statementRef')} (${t('common.optional')})`}
            maxLength={60}
            value={reference}
            onChange={setReference}
          />
        </FieldGrid>
      </Box>
      <ErrorAlert error={mark.error} />
      <Button variant="contained" disabled={mark.busy || count === 0} onClick={() => void mark.run()}>
        {t('money.reco.mark')}
      </Button>
    </SectionCard>
  );
}
