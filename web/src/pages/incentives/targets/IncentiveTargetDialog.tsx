/*
 * Creates or edits an incentive target for a month: whom it is for, a note, and one or more slabs
 * that pair a figure to reach with a bonus. The form keeps slabs as drafts whose numbers may be
 * blank, and the dialog turns them into complete slabs before saving. `SlabFields` owns no state;
 * it reports patches, and the dialog merges them into a new list. Saving is blocked while a slab
 * is unfinished.
 */
import type { IncentiveTarget } from '@mirvo/domain/api/incentives.ts';
import type { TargetBasis } from '@mirvo/domain/incentives.ts';
import DeleteOutlinedIcon from '@mui/icons-material/DeleteOutlined';
import Box from '@mui/material/Box';
import Card from '@mui/material/Card';
import { useT } from '#platform/messages.ts';
import { readAgain, stillThere } from '#platform/readAgain.ts';
import { AddButton } from '#ui/AddButton.tsx';
import { FieldGrid } from '#ui/FieldGrid.tsx';
import { formatMonthYear } from '#ui/format.ts';
import { FormDialog } from '#ui/FormDialog.tsx';
import { Hint } from '#ui/Hint.tsx';
import { IconAction } from '#ui/IconAction.tsx';
import { IntegerField } from '#ui/IntegerField.tsx';
import { namedOptions, withEmpty } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { RupeeField } from '#ui/RupeeField.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import { ToggleChoice } from '#ui/ToggleChoice.tsx';
import { blankToNull } from '#ui/typedText.ts';
import { useForm } from '#ui/useForm.ts';
import { INCENTIVE_QUERIES, saveTarget, targetsQuery, useActiveStaff } from '../api.ts';

/**
 * Numbers are null while their field is blank, which a saved slab doesn't allow.
 */
interface SlabDraft {
  basis: TargetBasis;
  reach: number | null;
  bonus: number | null;
}

const emptySlab = (basis: TargetBasis = 'VALUE'): SlabDraft => ({ basis, reach: null, bonus: null });

/**
 * Without a target the form opens with one blank slab, so there is something to fill in. The
 * return type on `slab` widens saved slabs to drafts, so that their fields can be cleared.
 */
const formOf = (target?: IncentiveTarget) => ({
  staffId: target?.staffId ?? '',
  note: target?.note ?? '',
  slabs: target?.slabs.map((slab): SlabDraft => slab) ?? [emptySlab()],
});

interface Props {
  target?: IncentiveTarget;
  month: string;
  onClose: () => void;
}

export function IncentiveTargetDialog({ target, month, onClose }: Props) {
  const t = useT();
  const staff = useActiveStaff();
  const form = useForm(() => formOf(target));
  const { staffId, note, slabs } = form.values;
  const setSlabs = form.field('slabs').onChange;
  // Drops slabs with a blank or zero number, and leaves the rest typed without null. The dialog
  // compares the counts: with 2 slabs of which one lacks a bonus, 1 differs from 2 and submitting
  // is blocked, so no slab is lost silently.
  const complete = slabs.flatMap(({ basis, reach, bonus }) => (reach && bonus ? { basis, reach, bonus } : []));
  // The target of someone who has left must not read as everyone's.
  const hasLeft = staffId !== '' && !staff.some(({ id }) => id === staffId);

  // The person is fixed once a target exists. For such a target, `source` reads the month's
  // targets again and finds this one by its id; a new target has nothing to reread. A blank choice
  // of salesman is saved as null, which means everyone. The last remaining slab gets no remove
  // button, and an added slab takes over the basis of the one before it.
  return (
    <FormDialog
      title={t('incentives.targetFor', { month: formatMonthYear(month) })}
      canSubmit={complete.length === slabs.length}
      onSubmit={() =>
        saveTarget({ id: target?.id, staffId: staffId || null, month, slabs: complete, note: blankToNull(note) })
      }
      source={
        target &&
        form.record(async () => formOf(stillThere(await readAgain(targetsQuery(month)), ({ id }) => id === target.id)))
      }
      refresh={INCENTIVE_QUERIES}
      onClose={onClose}
    >
      <OptionSelect
        label={t('incentives.salesman')}
        options={withEmpty(t(hasLeft ? 'incentives.salesman' : 'incentives.everyone'), namedOptions(staff))}
        disabled={Boolean(target)}
        {...form.field('staffId')}
      />
      <Hint>{t('incentives.slabsHelp')}</Hint>
      {slabs.map((slab, index) => (
        <SlabFields
          key={index}
          slab={slab}
          autoFocus={index > 0 && slab.reach === null}
          onChange={(patch) => setSlabs(slabs.with(index, { ...slab, ...patch }))}
          onRemove={slabs.length > 1 ? () => setSlabs(slabs.toSpliced(index, 1)) : undefined}
        />
      ))}
      <AddButton
        label={t('incentives.addSlab')}
        onClick={() => setSlabs([...slabs, emptySlab(slabs.at(-1)?.basis)])}
        sx={{ alignSelf: 'flex-start' }}
      />
      <TextInput label={t('common.notes')} maxLength={200} {...form.field('note')} />
    </FormDialog>
  );
}

interface SlabProps {
  slab: SlabDraft;
  autoFocus: boolean;
  /**
   * Carries just the changed fields. The parent merges them into the slab of the current render,
   * so fields that change together must come in one patch, or the second call would undo the
   * first.
   */
  onChange: (patch: Partial<SlabDraft>) => void;
  onRemove?: () => void;
}

function SlabFields({ slab, autoFocus, onChange, onRemove }: SlabProps) {
  const t = useT();
  // Shared by the two kinds of reach field, so that they differ just in how the number is typed.
  const reach = { autoFocus, value: slab.reach, onChange: (value: number | null) => onChange({ reach: value }) };
  // Changing the basis clears the reach, because 50 pairs and an amount of 50 are different goals;
  // the bonus is money either way and stays. The pairs field sets `autoFocus` after the spread, so
  // its own value wins: it asks for focus whenever it appears blank, even in the first slab.
  return (
    <Card sx={{ p: 1.5 }}>
      <Box sx={{ display: 'flex', alignItems: 'center', justifyContent: 'space-between', mb: 2 }}>
        <ToggleChoice
          aria-label={t('incentives.target')}
          value={slab.basis}
          onChange={(basis) => onChange({ basis, reach: null })}
          options={[
            { value: 'VALUE', label: t('incentives.basisValue') },
            { value: 'PAIRS', label: t('incentives.basisPairs') },
          ]}
        />
        {onRemove && <IconAction label={t('common.delete')} icon={DeleteOutlinedIcon} onClick={onRemove} />}
      </Box>
      <FieldGrid minWidth={140}>
        {slab.basis === 'VALUE' ? (
          <RupeeField label={t('incentives.reachValue')} {...reach} />
        ) : (
          <IntegerField label={t('incentives.reachPairs')} min={1} {...reach} autoFocus={slab.reach === null} />
        )}
        <RupeeField label={t('incentives.bonus')} value={slab.bonus} onChange={(bonus) => onChange({ bonus })} />
      </FieldGrid>
    </Card>
  );
}
