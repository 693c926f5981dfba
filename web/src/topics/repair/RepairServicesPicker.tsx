/*
 * Lets the user put together the work on a repair: chips switch the shop's services on and off, a
 * text field takes other work, and each chosen row has its own charge. The rows belong to the
 * parent and changes go back through `onChange`, by way of the typed-items hook that also holds
 * the text. Typed text that names a listed service becomes that service, so the same work is not
 * entered in two forms. Under warranty the charges are zero and neither the charge fields nor the
 * sum are shown.
 */
import type { RepairService } from '@mirvo/domain/api/repair.ts';
import { sumServiceCharges } from '@mirvo/domain/repair.ts';
import DeleteOutlinedIcon from '@mui/icons-material/DeleteOutlined';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Chip from '@mui/material/Chip';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import type { KeyboardEvent } from 'react';
import { flushSync } from 'react-dom';
import { useT } from '#platform/messages.ts';
import { afterPress } from '#ui/afterPress.ts';
import { IconAction } from '#ui/IconAction.tsx';
import { MoneyText } from '#ui/MoneyText.tsx';
import { namedIn } from '#ui/names.ts';
import { RupeeField } from '#ui/RupeeField.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import { useTypedItems } from '#ui/useTypedItems.ts';
import { repairServiceLabel } from './repairLabels.ts';
import { newRepairServiceRow, type ServiceRow } from './serviceRows.ts';

interface Props {
  value: readonly ServiceRow[];
  onChange: (rows: ServiceRow[]) => void;
  /** The shop's own list. */
  services: readonly RepairService[];
  /** Under warranty. */
  free: boolean;
}

const LINE = { display: 'flex', alignItems: 'center', gap: 1 };

/**
 * `field` gathers `value` and `onChange`, which go to the hook together.
 */
export function RepairServicesPicker({ services, free, ...field }: Props) {
  const t = useT();
  // Under warranty the charge becomes 0 here, whatever the shop's list says, so both chips and
  // typed work are covered.
  const newRow = (row: Omit<ServiceRow, 'key'>) => newRepairServiceRow(free ? { ...row, charge: 0 } : row);
  const otherWork = useTypedItems(field);
  // The screen shows `listed`, while `goToCharge` searches the full `value`; the two need not be
  // the same while text is being typed.
  const { listed: rows, change } = otherWork;
  // Compared by code. Freely typed work has null for its code, so it does not mark a chip as
  // chosen.
  const isListed = ({ code }: RepairService) => rows.some((row) => row.code === code);
  // A service can be typed by its stored name or by the label on its chip, and both count as the
  // same work.
  const namesOf = (service: RepairService) => [service.name, repairServiceLabel(service)];
  const rowOf = ({ code, name, chargePaise: charge }: RepairService) => newRow({ code, name, charge });

  // Runs on each change of the text and passes on the row it stands for. The text itself goes on
  // untrimmed, so that a space typed between two words is not lost.
  function typeOtherWork(typed: string) {
    const name = typed.trim();
    const service = name ? namedIn(services, name, namesOf) : undefined;
    // A service already in the list gives no row, which prevents a second one. Other text gives a
    // row without a code, whose charge is null until it is entered. Blank text gives none.
    if (service) otherWork.type(typed, isListed(service) ? [] : [rowOf(service)]);
    else otherWork.type(typed, name ? [newRow({ code: null, name, charge: null })] : []);
  }

  /** Where the charge is typed next. Under warranty there is none. */
  function goToCharge(event: KeyboardEvent) {
    const name = otherWork.text.trim();
    // Only a forward Tab with some text in the field is handled; Shift+Tab and an empty field keep
    // the browser's own move.
    if (event.key !== 'Tab' || event.shiftKey || !name) return;
    const service = namedIn(services, name, namesOf);
    // Found before the text is added, and its key is used afterwards to reach the field. When two
    // rows have the same name, the later one is taken.
    const meant = field.value.findLast((row) => (service ? row.code === service.code : row.name === name));
    // React has to draw the new row at once, because the next line looks for its charge field in
    // the page. With an ordinary update the field might not be there yet.
    flushSync(otherWork.add);
    const charge = meant && document.getElementById(meant.key);
    // Under warranty no charge field is drawn, so the search ends here and Tab moves on as usual.
    // The default is prevented only once there is a field to go to.
    if (!(charge instanceof HTMLInputElement)) return;
    event.preventDefault();
    charge.focus();
  }

  // The row's key is also the id of its charge field, which is how `goToCharge` finds it. A row is
  // changed or removed by comparing the objects themselves, so these handlers must work on the
  // same `rows` that were drawn.
  return (
    <Stack spacing={1.5}>
      <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: 1 }}>
        {services.map((service) => {
          // Pressing a chosen chip removes every row with its code, along with any charge entered
          // there.
          const chosen = isListed(service);
          return (
            <Chip
              key={service.code}
              label={repairServiceLabel(service)}
              aria-pressed={chosen}
              variant={chosen ? 'filled' : 'outlined'}
              color={chosen ? 'primary' : 'default'}
              onClick={() =>
                chosen
                  ? change(rows.filter((row) => row.code !== service.code))
                  : otherWork.press(rowOf(service), namesOf(service))
              }
              sx={{ minHeight: 44, px: 0.5, borderRadius: 22, fontSize: 14 }}
            />
          );
        })}
      </Box>
      {rows.map((row) => (
        <Box key={row.key} role="group" aria-label={repairServiceLabel(row)} sx={LINE}>
          <Typography sx={{ flex: 1, minWidth: 0, overflowWrap: 'anywhere' }}>{repairServiceLabel(row)}</Typography>
          {free ? (
            <Typography color="textSecondary">{t('repair.noCharge')}</Typography>
          ) : (
            <RupeeField
              id={row.key}
              label={t('repair.charge')}
              value={row.charge}
              onChange={(charge) => change(rows.map((other) => (other === row ? { ...row, charge } : other)))}
              sx={{ width: 130 }}
            />
          )}
          <IconAction
            label={t('common.delete')}
            icon={DeleteOutlinedIcon}
            onClick={() => change(rows.filter((other) => other !== row))}
          />
        </Box>
      ))}
      <OtherWork text={otherWork.text} onChange={typeOtherWork} onAdd={otherWork.add} onKeyDown={goToCharge} />
      {!free && rows.length > 0 && (
        <Box sx={{ ...LINE, justifyContent: 'space-between' }}>
          {t('repair.charges')} <MoneyText bold value={sumServiceCharges(rows)} />
        </Box>
      )}
    </Stack>
  );
}

interface OtherWorkProps {
  text: string;
  onChange: (text: string) => void;
  onAdd: () => void;
  onKeyDown: (event: KeyboardEvent) => void;
}

/**
 * Keeps no state: the text and what becomes of it belong to the picker.
 */
function OtherWork({ text, onChange, onAdd, onKeyDown }: OtherWorkProps) {
  const t = useT();

  // The picker sees each key first, as it handles Tab. Enter is dealt with here and adds the text.
  function hear(event: KeyboardEvent) {
    onKeyDown(event);
    if (event.key !== 'Enter') return;
    // It must not save the dialog that the picker stands in.
    event.preventDefault();
    onAdd();
  }

  // The button is out of the tab order, so Tab goes from the text to what comes after the button.
  // It stays disabled while the text is only spaces.
  return (
    <Box sx={LINE}>
      <TextInput
        fullWidth
        label={t('repair.otherWork')}
        maxLength={80}
        value={text}
        onChange={onChange}
        onBlur={() => afterPress(onAdd)}
        htmlInput={{ onKeyDown: hear }}
      />
      {/* To leave the field adds it, too. */}
      <Button variant="outlined" tabIndex={-1} disabled={!text.trim()} onClick={onAdd} sx={{ flex: 'none' }}>
        {t('common.add')}
      </Button>
    </Box>
  );
}
