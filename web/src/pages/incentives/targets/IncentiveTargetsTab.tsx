/*
 * Lists a month's incentive targets with their slabs and notes, and opens the dialogs to add, edit
 * or delete one. The month comes from the parent and selects the query. Two local states decide
 * which dialog is open, and the dialogs are mounted just while needed, so each opening starts
 * afresh. A confirmed deletion names the incentive queries to refresh, which lets the list catch
 * up.
 */
import type { IncentiveTarget } from '@mirvo/domain/api/incentives.ts';
import Typography from '@mui/material/Typography';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { AddButton } from '#ui/AddButton.tsx';
import { ConfirmDialog } from '#ui/ConfirmDialog.tsx';
import { EmptyState } from '#ui/EmptyState.tsx';
import { FilterBar } from '#ui/FilterBar.tsx';
import { formatMonthYear } from '#ui/format.ts';
import { Hint } from '#ui/Hint.tsx';
import { ListRow } from '#ui/ListRow.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { wholeRupees } from '#ui/rupees.ts';
import { SectionCard } from '#ui/SectionCard.tsx';
import { deleteTarget, INCENTIVE_QUERIES, targetsQuery, useActiveStaff } from '../api.ts';
import { slabText } from '../labels.ts';
import { TwoAbreast, EditAndDelete } from '../listParts.tsx';
import { MonthPicker, type MonthProps } from '../MonthPicker.tsx';
import { IncentiveTargetDialog } from './IncentiveTargetDialog.tsx';

export function IncentiveTargetsTab({ month, onMonth }: MonthProps) {
  const t = useT();
  const { can } = useCurrentStaffRights();
  const staff = useActiveStaff();
  const targets = useQuery(targetsQuery(month));
  // Null means closed, an empty object means a new target, and an object with `target` means
  // editing that one. The wrapper is needed because a bare undefined target couldn't be told from
  // a closed dialog.
  const [editing, setEditing] = useState<{ target?: IncentiveTarget } | null>(null);
  // The target waiting for confirmation; nothing is deleted until the dialog confirms.
  const [deleting, setDeleting] = useState<IncentiveTarget | null>(null);

  // A target without a staff id applies to everyone. An id that isn't among the active staff, such
  // as that of someone who has left, gets the general word for a salesman, so it can't be mistaken
  // for everyone's target.
  function titleOf({ staffId }: IncentiveTarget): string {
    if (!staffId) return t('incentives.everyone');
    return staff.find(({ id }) => id === staffId)?.name ?? t('incentives.salesman');
  }

  // An edited target brings its own month to the dialog, and the month picked in the filter serves
  // for new ones. This keeps a target from moving to another month when it is saved. The add
  // button stays outside `Loaded`, so it doesn't depend on the list having arrived.
  return (
    <>
      <FilterBar>
        <MonthPicker month={month} onMonth={onMonth} />
        {can('staff', 'edit') && (
          <AddButton
            label={t('incentives.addTarget')}
            variant="contained"
            onClick={() => setEditing({})}
            sx={{ ml: 'auto' }}
          />
        )}
      </FilterBar>
      <Hint sx={{ mb: 2 }}>{t('incentives.targetsHelp')}</Hint>
      <Loaded query={targets}>
        {(list) =>
          list.length === 0 ? (
            <EmptyState title={t('incentives.noTargets', { month: formatMonthYear(month) })} />
          ) : (
            <TwoAbreast>
              {list.map((target) => (
                <SectionCard
                  key={target.id}
                  flush
                  title={titleOf(target)}
                  actions={<EditAndDelete onEdit={() => setEditing({ target })} onDelete={() => setDeleting(target)} />}
                >
                  {target.slabs.map((slab, index) => (
                    <ListRow key={index} title={slabText(slab)} right={wholeRupees(slab.bonus)} />
                  ))}
                  {target.note && (
                    <Typography variant="caption" component="p" color="textSecondary" sx={{ px: 2, py: 1 }}>
                      {target.note}
                    </Typography>
                  )}
                </SectionCard>
              ))}
            </TwoAbreast>
          )
        }
      </Loaded>
      {editing && (
        <IncentiveTargetDialog
          target={editing.target}
          month={editing.target?.month ?? month}
          onClose={() => setEditing(null)}
        />
      )}
      {deleting && (
        <ConfirmDialog
          danger
          title={t('incentives.deleteTarget')}
          confirmLabel={t('common.delete')}
          onConfirm={() => deleteTarget(deleting.id)}
          refresh={INCENTIVE_QUERIES}
          onClose={() => setDeleting(null)}
        />
      )}
    </>
  );
}
