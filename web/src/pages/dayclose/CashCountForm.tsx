/*
 * Takes the cash count that closes a day, either note by note or as one total, and compares it
 * with the expected cash. The typed values belong to the caller: each field reports its change
 * upwards, and the counts, sum and difference are worked out afresh on every render. Saving sends
 * only the values of the chosen way of counting. The same form serves a first close and a recount,
 * which differ in wording and in the button to leave.
 */
import type { CashDenomination } from '@mirvo/domain/api/dayClose.ts';
import { CASH_NOTE_DENOMINATIONS, COINS, denominationAmount, isCoins } from '@mirvo/domain/dayClose.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Typography from '@mui/material/Typography';
import { digitsOnly } from '#hands/digits.ts';
import { goToNextField } from '#hands/pressKey.ts';
import { useT } from '#platform/messages.ts';
import { LeaveButton } from '#ui/LeaveButton.tsx';
import { MoneyText } from '#ui/MoneyText.tsx';
import { RupeeField } from '#ui/RupeeField.tsx';
import { useIsNarrowScreen } from '#ui/screen.ts';
import { SectionCard } from '#ui/SectionCard.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import { ToggleChoice } from '#ui/ToggleChoice.tsx';
import { blankToNull } from '#ui/typedText.ts';
import { CountFigures } from './CountFigures.tsx';
import type { useDayClosing } from './useDayClosing.ts';
import type { TypedCount } from './useTypedCounts.ts';

interface Props {
  typed: TypedCount;
  /**
   * Carries only the field that changed. A change to one denomination carries the whole `notes`
   * map with the others copied in, so none is lost.
   */
  onChange: (change: Partial<TypedCount>) => void;
  /** The cash that the books say is in the drawer. */
  expected: number;
  /**
   * Changes the title and the button text only; what is saved has the same shape.
   */
  reclose: boolean;
  autoFocus: boolean;
  posting: ReturnType<typeof useDayClosing>['save'];
  /**
   * Without it there is no button to leave the form.
   */
  onCancel?: () => void;
}

/**
 * Caps a row at 999999.
 */
const MOST_DIGITS = 6;
const NOTE_GRID = {
  display: 'grid',
  gridTemplateColumns: { xs: '1fr', sm: 'repeat(2, 1fr)', lg: 'repeat(3, 1fr)' },
  columnGap: 5,
  rowGap: 1,
};

/**
 * One line of the count: the label, the typed number and what it comes to. The text stays as
 * typed, apart from non-digits, while the amount comes from the parsed entry, so a blank field can
 * stay blank and still count as zero.
 */
function NoteRow({
  autoFocus,
  entry,
  text,
  onChange,
}: {
  autoFocus: boolean;
  entry: CashDenomination;
  text?: string;
  onChange: (text: string) => void;
}) {
  const t = useT();
  // For coins the number is an amount in rupees and not a number of pieces, hence ₹ before the
  // field where notes have ×.
  const coins = isCoins(entry);
  return (
    <Box
      sx={{ display: 'grid', gridTemplateColumns: 'minmax(52px, auto) 12px 90px 1fr', alignItems: 'center', gap: 1 }}
    >
      {/* Every row is as wide as the long Tamil word for coins, so that the fields stay in line. */}
      <Typography sx={{ fontWeight: 700, '&:lang(ta)': { minWidth: 124 } }}>
        {coins ? t('dayclose.coins') : `₹${entry.denomination}`}
      </Typography>
      <Typography color="textSecondary">{coins ? '₹' : '×'}</Typography>
      <TextInput
        autoFocus={autoFocus}
        aria-label={coins ? t('dayclose.coinsAria') : t('dayclose.countOf', { note: entry.denomination })}
        inputMode="numeric"
        placeholder="0"
        htmlInput={{ style: { textAlign: 'right' } }}
        value={text}
        onChange={(typed) => onChange(digitsOnly(typed, MOST_DIGITS))}
      />
      <Box sx={{ pl: 0.5 }}>
        <MoneyText
          value={denominationAmount(entry)}
          decimals={0}
          bold={entry.count > 0}
          color={entry.count > 0 ? undefined : 'text.secondary'}
        />
      </Box>
    </Box>
  );
}

export function CashCountForm({ typed, onChange, expected, reclose, autoFocus, posting, onCancel }: Props) {
  const t = useT();
  const narrow = useIsNarrowScreen();
  const { mode, notes, total, note } = typed;

  const byNotes = mode === 'notes';
  // An untouched or emptied field counts as 0, since Number('') is 0.
  const rows = [...CASH_NOTE_DENOMINATIONS, COINS].map((denomination) => ({
    denomination,
    count: Number(notes[denomination] ?? 0),
  }));
  // The first row without text, where the focus starts on a wide screen. A typed "0" is text, so
  // that row counts as done and is passed over. The comparison with `entry` works by identity
  // because both come from the same `rows`.
  const nextRow = rows.find(({ denomination }) => !notes[denomination]);
  const denominations = rows.filter(({ count }) => count > 0);
  // By notes this is a number even before anything is typed; by total it is null until an amount
  // is given.
  const counted = byNotes ? sumOf(rows, denominationAmount) : total;
  // By notes at least one row must be above zero. An empty drawer can therefore be saved only by
  // total, where a typed 0 is an answer and only null is not.
  const entered = byNotes ? denominations.length > 0 : total !== null;
  // Negative when cash is missing: 4800 counted against 5000 expected gives -200. The figures
  // panel gets null in its place until something is entered, or an untouched note count would show
  // the whole drawer as short.
  const difference = counted === null ? null : counted - expected;

  // One of `denominations` and `countedCash` is always null, even if both ways were filled in
  // before switching. Rows of zero are left out of the saved list.
  const save = () =>
    void posting.run({
      denominations: byNotes ? denominations : null,
      countedCash: byNotes ? null : total,
      note: blankToNull(note),
    });

  // In note mode a narrow screen gets no starting focus, whatever the caller asks; the total field
  // takes it whenever it appears.
  return (
    <SectionCard
      title={t(reclose ? 'dayclose.recountTitle' : 'dayclose.countTitle')}
      actions={
        <ToggleChoice
          value={mode}
          onChange={(chosen) => onChange({ mode: chosen })}
          options={[
            { value: 'notes', label: t('dayclose.byNotes') },
            { value: 'total', label: t('dayclose.byTotal') },
          ]}
        />
      }
    >
      {byNotes ? (
        // The keypad, on which notes are counted, has no Tab.
        <Box sx={NOTE_GRID} onKeyDown={({ key }) => key === 'Enter' && goToNextField()}>
          {rows.map((entry) => (
            <NoteRow
              key={entry.denomination}
              autoFocus={autoFocus && !narrow && entry === nextRow}
              entry={entry}
              text={notes[entry.denomination]}
              onChange={(text) => onChange({ notes: { ...notes, [entry.denomination]: text } })}
            />
          ))}
        </Box>
      ) : (
        <RupeeField
          autoFocus
          label={t('dayclose.countedTotal')}
          value={total}
          onChange={(amount) => onChange({ total: amount })}
          sx={{ maxWidth: 280 }}
        />
      )}
      <Box
        sx={{
          display: 'grid',
          gridTemplateColumns: { md: 'minmax(0, 420px) 1fr' },
          alignItems: 'center',
          gap: 2,
          mt: 2,
        }}
      >
        <Box sx={{ p: 2, borderRadius: 1, bgcolor: 'background.default' }}>
          <CountFigures
            count={{
              systemCash: expected,
              countedCash: counted ?? 0,
              difference: entered ? difference : null,
            }}
          />
        </Box>
        <div>
          <TextInput
            floatLabel
            label={t('dayclose.noteLabel')}
            placeholder={difference ? t('dayclose.notePlaceholder') : undefined}
            maxLength={300}
            value={note}
            onChange={(text) => onChange({ note: text })}
          />
          <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: 1, mt: 2 }}>
            <Button variant="contained" size="large" disabled={!entered || posting.busy} onClick={save}>
              {t(reclose ? 'dayclose.recloseButton' : 'dayclose.closeButton')}
            </Button>
            {onCancel && <LeaveButton posting={posting} onLeave={onCancel} />}
          </Box>
        </div>
      </Box>
    </SectionCard>
  );
}
