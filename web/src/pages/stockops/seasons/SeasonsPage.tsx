/*
 * Lists the shop's seasons with a chip for where each stands today, and lets staff with the right
 * stock permissions add, edit or delete them. The list comes from `seasonsQuery`; each row works
 * out its state from the season's dates and switch and opens its own dialogs. Adding and editing
 * share one dialog, which differs by whether it is handed a season. Saving and deleting both pass
 * the same query keys to refresh, which is how the list catches up with a change.
 */
import type { SaveSeasonRequest, Season } from '@mirvo/domain/api/stockops.ts';
import { todayIst } from '@mirvo/domain/dates.ts';
import DeleteOutlinedIcon from '@mui/icons-material/DeleteOutlined';
import EditOutlinedIcon from '@mui/icons-material/EditOutlined';
import Button from '@mui/material/Button';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { Link } from 'react-router';
import { mastersQuery } from '#platform/masters.ts';
import { useT } from '#platform/messages.ts';
import { readAgain, stillThere } from '#platform/readAgain.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { AddButton } from '#ui/AddButton.tsx';
import { ConfirmDialog } from '#ui/ConfirmDialog.tsx';
import { DateField } from '#ui/DateField.tsx';
import { EmptyState } from '#ui/EmptyState.tsx';
import { FieldGrid } from '#ui/FieldGrid.tsx';
import { formatDate } from '#ui/format.ts';
import { FormDialog } from '#ui/FormDialog.tsx';
import { IconAction } from '#ui/IconAction.tsx';
import { ListCard } from '#ui/ListCard.tsx';
import { ListRow } from '#ui/ListRow.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { PageHeader } from '#ui/PageHeader.tsx';
import { SwitchField } from '#ui/SwitchField.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import { ToneChip } from '#ui/ToneChip.tsx';
import { useForm } from '#ui/useForm.ts';
import { deleteSeason, LEFTOVER, saveSeason, SEASONS, seasonsQuery } from '../api.ts';
import { StockToolChips } from '../kit/StockToolChips.tsx';

/**
 * Chip tone for each state. The keys also end the message keys `stockops.seasons.state.…`, so a
 * new state needs a tone here and a text there.
 */
const SEASON_STATES = { off: 'default', coming: 'default', on: 'success', over: 'warning' } as const;
/**
 * Refreshed after a save and after a delete alike. The masters and the leftover figures are in it
 * as well as the list, so those queries don't keep showing the old seasons.
 */
const REFRESH = [SEASONS, LEFTOVER, mastersQuery.queryKey];

/**
 * Both end days belong to the season: one running from the 1st to the 30th is `on` on either of
 * those days and `over` the day after. Dates are compared as strings, which gives calendar order
 * because they are written year first.
 */
function seasonState({ active, startDate, endDate }: Season, today = todayIst()): keyof typeof SEASON_STATES {
  // The switch outranks the dates: a season turned off is `off` even when today falls inside it.
  if (!active) return 'off';
  if (today < startDate) return 'coming';
  return today <= endDate ? 'on' : 'over';
}

/**
 * The page holds no copy of the seasons, just whether the add dialog is open. That dialog is
 * mounted while `adding` is true and unmounted on close, so each opening gets a new instance
 * without a `season`, which is what makes it an add.
 */
export function SeasonsPage() {
  const t = useT();
  const { can } = useCurrentStaffRights();
  const seasons = useQuery(seasonsQuery);
  const [adding, setAdding] = useState(false);
  return (
    <>
      <PageHeader
        title={t('stockops.seasons.title')}
        subtitle={t('stockops.seasons.subtitle')}
        actions={
          <>
            <Button variant="outlined" component={Link} to="/stock/dead?tab=season">
              {t('stockops.seasons.leftover')}
            </Button>
            {can('stock', 'edit') && (
              <AddButton label={t('stockops.seasons.add')} variant="contained" onClick={() => setAdding(true)} />
            )}
          </>
        }
      />
      <StockToolChips here="seasons" />
      <Loaded query={seasons}>
        {(list) => (
          <ListCard empty={<EmptyState title={t('stockops.seasons.none')} sub={t('stockops.seasons.noneHelp')} />}>
            {list.map((season) => (
              <SeasonRow key={season.id} season={season} />
            ))}
          </ListCard>
        )}
      </Loaded>
      {adding && <SeasonDialog onClose={() => setAdding(false)} />}
    </>
  );
}

/**
 * The edit and delete buttons each depend on their own right, so a row may show one, both or
 * neither. The edit dialog is mounted on demand, whereas the confirmation stays mounted and is
 * switched by `open`.
 */
function SeasonRow({ season }: { season: Season }) {
  const t = useT();
  const { can } = useCurrentStaffRights();
  // One value for both dialogs, so they can't be open together; null means neither.
  const [dialog, setDialog] = useState<'edit' | 'delete' | null>(null);
  const close = () => setDialog(null);
  const state = seasonState(season);
  return (
    <>
      <ListRow
        title={season.name}
        sub={`${formatDate(season.startDate)} – ${formatDate(season.endDate)}`}
        chips={<ToneChip tone={SEASON_STATES[state]} label={t(`stockops.seasons.state.${state}`)} />}
        right={
          <>
            {can('stock', 'edit') && (
              <IconAction label={t('common.edit')} icon={EditOutlinedIcon} onClick={() => setDialog('edit')} />
            )}
            {can('stock', 'delete') && (
              <IconAction label={t('common.delete')} icon={DeleteOutlinedIcon} onClick={() => setDialog('delete')} />
            )}
          </>
        }
      />
      {dialog === 'edit' && <SeasonDialog season={season} onClose={close} />}
      <ConfirmDialog
        open={dialog === 'delete'}
        danger
        title={t('stockops.seasons.deleteTitle', { name: season.name })}
        body={t('stockops.seasons.deleteBody')}
        confirmLabel={t('common.delete')}
        onConfirm={() => deleteSeason(season.id)}
        refresh={REFRESH}
        onClose={close}
      />
    </>
  );
}

/**
 * Adds a season, or edits the one given. Only an edit has a `source`: it reads the list again and
 * looks for the season by id, because another user may have deleted or changed it since the dialog
 * opened. An add has no earlier record to check against.
 */
function SeasonDialog({ season, onClose }: { season?: Season; onClose: () => void }) {
  const t = useT();
  // An edit starts from the whole season, id included. An add starts today with an empty end date,
  // so it can't be submitted until an end is picked.
  const form = useForm<SaveSeasonRequest>(season ?? { name: '', startDate: todayIst(), endDate: '', active: true });
  const { startDate, endDate } = form.values;
  // The trimmed name serves both the submit check and the request: three spaces count as no name,
  // and " Diwali " is saved as "Diwali". The field itself keeps showing what was typed.
  const name = form.values.name.trim();
  return (
    <FormDialog
      title={t(season ? 'stockops.seasons.edit' : 'stockops.seasons.add')}
      canSubmit={Boolean(name && startDate && endDate)}
      onSubmit={() => saveSeason({ ...form.values, name })}
      source={
        season && form.record(async () => stillThere(await readAgain(seasonsQuery), ({ id }) => id === season.id))
      }
      refresh={REFRESH}
      onClose={onClose}
    >
      <TextInput
        autoFocus={!season}
        label={t('common.name')}
        maxLength={40}
        helperText={t('stockops.seasons.nameHelp')}
        {...form.field('name')}
      />
      <FieldGrid minWidth={150}>
        <DateField look="around" clearable label={t('stockops.seasons.start')} {...form.field('startDate')} />
        <DateField
          look="ahead"
          start={startDate}
          clearable
          label={t('stockops.seasons.end')}
          min={startDate}
          {...form.field('endDate')}
        />
      </FieldGrid>
      <SwitchField label={t('stockops.seasons.active')} {...form.field('active')} />
    </FormDialog>
  );
}
