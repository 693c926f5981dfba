/*
 * Lets staff pick a date, see its cash summary and close that day, or count a closed one again.
 * The date, the preview, the saved answer and the typed counts all live in useDayClosing; this
 * panel turns them into what may be seen and done. Once the preview has loaded, the day shows
 * either the closed card, the count form or a note that it can only be viewed, with the summary
 * always beneath. Saving, reopening and recounting go back through the hook, which then changes
 * what is shown.
 */
import CheckCircleIcon from '@mui/icons-material/CheckCircle';
import Alert from '@mui/material/Alert';
import Button from '@mui/material/Button';
import Chip from '@mui/material/Chip';
import { isApiErrorCode } from '#platform/apiError.ts';
import { errorMessage, useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { ButtonRow } from '#ui/ButtonRow.tsx';
import { DateField } from '#ui/DateField.tsx';
import { ErrorAlert } from '#ui/ErrorAlert.tsx';
import { useFailedSaveInView } from '#ui/failedSaves.ts';
import { formatDate } from '#ui/format.ts';
import { Hint } from '#ui/Hint.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { ToneChip } from '#ui/ToneChip.tsx';
import { CashCountForm } from './CashCountForm.tsx';
import { ClosedDayActions } from './ClosedDayActions.tsx';
import { CountFigures } from './CountFigures.tsx';
import { DayCloseSummaryView } from './summary/DayCloseSummaryView.tsx';
import { closedByText } from './texts.ts';
import { useDayClosing } from './useDayClosing.ts';

export function CloseDayPanel() {
  const t = useT();
  const { can, isOwner } = useCurrentStaffRights();
  // `recount(true)` swaps the closed card for the form and `recount(false)` goes back.
  // `chooseDate` without an argument is what the Today chip uses to return to the current day.
  const {
    date,
    isDateChosen,
    today,
    answer,
    preview,
    closed,
    save,
    recounting,
    recount,
    chooseDate,
    afterReopen,
    count,
  } = useDayClosing();
  // Covers a first close. A recount from the closed card needs the owner as well, so other staff
  // with this right see that card without the recount action.
  const mayClose = can('daybook', 'create');
  // Someone else closed the day while this count was being typed. The owner can answer that with a
  // recount, so the error gets a button; everyone else gets the plain error. During a recount the
  // day is known to be closed, so the same code is then shown as an ordinary error.
  const lostTheRace = isOwner && !recounting && isApiErrorCode(save.error, 'DAY_ALREADY_CLOSED');
  // Needed only for the warning with the recount button, which is drawn here by hand and not by
  // ErrorAlert.
  const raceAlert = useFailedSaveInView(save.error);

  // The form's key holds the date and the recount state, so a change of either mounts it anew and
  // its starting focus is decided again. The typed counts come in through `count` and are not held
  // in the form, so the remount alone does not clear them. The success message gives way as soon
  // as a recount begins, and the cancel button exists only during one, since a first close has no
  // closed card to go back to.
  return (
    <>
      <ButtonRow sx={{ mb: 2 }}>
        <DateField
          look="back"
          label={t('common.date')}
          value={date}
          max={today}
          onChange={chooseDate}
          sx={{ width: 180 }}
        />
        {date !== today && <Chip label={t('common.today')} variant="outlined" onClick={() => chooseDate()} />}
        {preview.data && (
          <ToneChip
            size="medium"
            tone={closed ? 'success' : 'warning'}
            label={t(closed ? 'dayclose.statusClosed' : 'dayclose.statusOpen')}
          />
        )}
      </ButtonRow>
      <Loaded query={preview}>
        {(summary) => (
          <>
            {answer && !recounting && (
              <Alert severity="success" sx={{ mb: 2 }}>
                {t(answer.reclosed ? 'dayclose.savedAgain' : 'dayclose.saved', { date: formatDate(summary.date) })}
              </Alert>
            )}
            {closed && !recounting && (
              <SectionCard
                title={
                  <>
                    <CheckCircleIcon color="success" sx={{ mr: 1, verticalAlign: 'bottom' }} />
                    {t('dayclose.closedTitle')}
                  </>
                }
              >
                <Hint spaced>{closedByText(closed)}</Hint>
                <CountFigures count={closed} />
                <ClosedDayActions
                  date={summary.date}
                  onRecount={isOwner && mayClose ? () => recount(true) : undefined}
                  onReopened={afterReopen}
                />
              </SectionCard>
            )}
            {(!closed || recounting) && mayClose && (
              <>
                {lostTheRace ? (
                  <Alert
                    ref={raceAlert}
                    severity="warning"
                    sx={{ mb: 2, alignItems: 'center' }}
                    action={
                      <Button color="inherit" onClick={() => recount(true)}>
                        {t('dayclose.recount')}
                      </Button>
                    }
                  >
                    {errorMessage(save.error)}
                  </Alert>
                ) : (
                  <ErrorAlert error={save.error} />
                )}
                {recounting && (
                  <Alert severity="info" sx={{ mb: 2 }}>
                    {t('dayclose.recountInfo')}
                  </Alert>
                )}
                {date !== today && (
                  <Alert severity="warning" sx={{ mb: 2 }}>
                    {t('dayclose.notToday', { date: formatDate(date) })}
                  </Alert>
                )}
                <CashCountForm
                  key={`${date} ${recounting}`}
                  {...count}
                  // Whoever types a date stays in its field.
                  autoFocus={recounting || !isDateChosen}
                  expected={summary.cash.expected}
                  reclose={recounting}
                  posting={save}
                  onCancel={recounting ? () => recount(false) : undefined}
                />
              </>
            )}
            {!closed && !mayClose && (
              <Alert severity="info" sx={{ mb: 2 }}>
                {t('dayclose.viewOnly')}
              </Alert>
            )}
            <DayCloseSummaryView summary={summary} />
          </>
        )}
      </Loaded>
    </>
  );
}
