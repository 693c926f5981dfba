/*
 * Takes in a transfer at its destination. The grids start with everything that was sent, so a
 * complete delivery needs no typing; lowering a cell records pairs that didn't arrive. The total
 * counted is compared with the total sent, and any shortfall brings up a warning and makes a
 * reason compulsory before the dialog can be submitted.
 */
import type { TransferDetail } from '@mirvo/domain/api/transfers.ts';
import { todayIst } from '@mirvo/domain/dates.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import Alert from '@mui/material/Alert';
import { useLookupMasters } from '#platform/masters.ts';
import { useT } from '#platform/messages.ts';
import type { GridValue } from '#topics/footwear/gridValue.ts';
import { colourLabel } from '#topics/footwear/labels.ts';
import { SizeColourGrid } from '#topics/footwear/SizeColourGrid.tsx';
import { DateField } from '#ui/DateField.tsx';
import { FormDialog } from '#ui/FormDialog.tsx';
import { Hint } from '#ui/Hint.tsx';
import { useIsNarrowScreen } from '#ui/screen.ts';
import { TextInput } from '#ui/TextInput.tsx';
import { useForm } from '#ui/useForm.ts';
import { ItemHead } from '../kit/cards.tsx';
import { articleTitle } from '../kit/texts.ts';
import { receiveTransfer, TRANSFERS_AND_STOCK } from './api.ts';

/**
 * Groups and lines must give the same key for the same article and colour, as the line counts are
 * looked up in grids stored by group.
 */
const rowKey = ({ articleId, colour }: { articleId: string; colour: string }) => `${articleId}|${colour}`;

/**
 * All groups share the single form field `came`; each grid shows its own row of it, found by
 * `rowKey`.
 */
export function ReceiveTransferDialog({
  detail: { transfer, groups, lines },
  onClose,
}: {
  detail: TransferDetail;
  onClose: () => void;
}) {
  const t = useT();
  const narrow = useIsNarrowScreen();
  const { colourHex } = useLookupMasters();
  // Used three times: as the starting count, as the upper limit and as the hint in each cell. More
  // than was sent can't be entered.
  const sent: GridValue = Object.fromEntries(groups.map((group) => [rowKey(group), group.qty]));
  const form = useForm({ came: sent, date: todayIst(), note: '' });
  const { came, date } = form.values;
  const note = form.values.note.trim();
  // Turns the grids back into counts for each transfer line. A cleared cell counts as 0, meaning
  // that none of that size came.
  const counted = lines.map((line) => ({ lineId: line.id, qty: came[rowKey(line)]?.[line.size] ?? 0 }));
  const received = sumOf(counted, (line) => line.qty);
  // With 24 pairs sent and 22 counted this is 2: a note is needed, and the count of every line is
  // sent. At 0 the request carries no lines and a null note, even if a reason was typed before the
  // counts were corrected.
  const short = transfer.pairs - received;

  return (
    <FormDialog
      title={t('stockops.transfer.receiveTitle', { number: transfer.number })}
      maxWidth="md"
      submitLabel={t('stockops.transfer.receiveN', { count: received })}
      canSubmit={short === 0 || note !== ''}
      onSubmit={() => receiveTransfer(transfer.id, short > 0 ? { date, note, lines: counted } : { date, note: null })}
      success={t('stockops.transfer.receivedToast')}
      refresh={TRANSFERS_AND_STOCK}
      onClose={onClose}
    >
      <Hint>{t('stockops.transfer.receiveHelp')}</Hint>
      {groups.map((group) => (
        <div key={rowKey(group)}>
          <ItemHead title={articleTitle(group)} />
          <SizeColourGrid
            autoFocus={group === groups[0] && !narrow}
            sizes={group.sizes}
            rows={[{ key: rowKey(group), label: colourLabel(group.colour), hex: colourHex(group.colour) }]}
            blocked={{ [rowKey(group)]: group.sizes.filter((size) => !group.qty[size]) }}
            max={sent}
            hints={sent}
            hintLabel={t('stockops.transfer.sentHint')}
            fillRow={false}
            {...form.field('came')}
          />
        </div>
      ))}
      <DateField
        look="back"
        orToday
        label={t('stockops.transfer.receivedOn')}
        min={transfer.date}
        max={todayIst()}
        {...form.field('date')}
      />
      {short > 0 && (
        <>
          <Alert severity="warning">{t('stockops.transfer.shortWarn', { count: short })}</Alert>
          <TextInput required label={t('stockops.transfer.shortReason')} maxLength={300} {...form.field('note')} />
        </>
      )}
    </FormDialog>
  );
}
