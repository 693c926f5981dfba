/*
 * Edits a list of named rows, each with an optional amount, for sections whose amounts sit under
 * different field names. It holds no state: every edit, move, removal or addition hands a changed
 * list to `onChange`. Names that are blank or repeated are marked here, but the change is still
 * passed on.
 */
import ArrowDownwardIcon from '@mui/icons-material/ArrowDownward';
import ArrowUpwardIcon from '@mui/icons-material/ArrowUpward';
import Box from '@mui/material/Box';
import { useT } from '#platform/messages.ts';
import { namesAreUnique } from '#topics/settings/names.ts';
import { SettingsHint } from '#topics/settings/SettingsHint.tsx';
import { rowsOf, type Binding } from '#ui/bindings.ts';
import { IconAction } from '#ui/IconAction.tsx';
import { RupeeField } from '#ui/RupeeField.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import { AddRowButton, EditableRow } from './controls.tsx';

type NamedRow<AmountKey extends string> = { code: string; name: string } & Record<AmountKey, number>;

interface Props<AmountKey extends string> extends Binding<NamedRow<AmountKey>[]> {
  /**
   * The field of a row that holds its amount. `newRow` is kept out of the inference, so it has to
   * fit the key found from the other props.
   */
  amountKey: AmountKey;
  /** What the add button appends. Its code stays empty until the section is saved. */
  newRow: NoInfer<NamedRow<AmountKey>>;
  nameLabel: string;
  /** None hides the amounts. */
  amountLabel: string | false;
  addLabel: string;
  /** The rows are numbered, and can be moved. */
  ordered?: boolean;
  /**
   * The add button is shut once the list has this many rows.
   */
  max: number;
}

const ROW = { display: 'grid', gridTemplateColumns: { xs: 'minmax(0, 1fr)', sm: 'minmax(0, 1fr) auto' }, gap: 1.5 };

export function NamedAmountRowsEditor<AmountKey extends string>(props: Props<AmountKey>) {
  const { value: rows, onChange, amountKey, newRow, nameLabel, amountLabel, addLabel, ordered, max } = props;
  const t = useT();

  function moveButtons(row: NamedRow<AmountKey>, index: number) {
    // `place` is the index wanted after the move. The first row's move up gives -1 and the last
    // row's move down gives `rows.length`, and both are disabled.
    const moveTo = (place: number) => ({
      disabled: place < 0 || place >= rows.length || undefined,
      // The row is taken out before it is put back, so `place` needs no correction: moving B down
      // in A, B, C leaves A, C and then gives A, C, B.
      onClick: () => onChange(rows.toSpliced(index, 1).toSpliced(place, 0, row)),
    });
    return (
      <>
        <IconAction label={t('settings.moveUp')} icon={ArrowUpwardIcon} {...moveTo(index - 1)} />
        <IconAction label={t('settings.moveDown')} icon={ArrowDownwardIcon} {...moveTo(index + 1)} />
      </>
    );
  }

  // Rows are keyed by position, as a new row has an empty code and names change while typed. Edits
  // copy the row, so the same `newRow` object can be added again without carrying earlier input. A
  // cleared amount becomes 0.
  return (
    <>
      {rowsOf(props).map(({ value: row, onChange: replace, remove }, index) => (
        <Box key={index} sx={{ ...ROW, mb: { xs: 1, sm: 0 } }}>
          <TextInput
            label={ordered ? `${index + 1}. ${nameLabel}` : nameLabel}
            maxLength={40}
            error={row.name.trim() === ''}
            value={row.name}
            onChange={(name) => replace({ ...row, name })}
          />
          <EditableRow onRemove={remove} buttons={ordered && moveButtons(row, index)}>
            {amountLabel && (
              <RupeeField
                label={amountLabel}
                value={row[amountKey]}
                onChange={(amount) => replace({ ...row, [amountKey]: amount ?? 0 })}
                sx={{ width: { sm: 150 } }}
              />
            )}
          </EditableRow>
        </Box>
      ))}
      {!namesAreUnique(rows) && <SettingsHint error>{t('settings.namesUnique')}</SettingsHint>}
      <AddRowButton label={addLabel} full={rows.length >= max} onClick={() => onChange([...rows, newRow])} />
    </>
  );
}
