/*
 * Lists the stored size curves as cards and opens the dialogs that learn, create, edit, apply or
 * delete one. The tab holds the dialogs that start a new curve, while each card holds those for
 * its own curve, so their open states are separate. Rights decide which buttons appear. The list
 * comes from one query, shared by all the cards.
 */
import type { SizeCurve } from '@mirvo/domain/api/stockops.ts';
import { formatCount } from '@mirvo/domain/money.ts';
import DeleteOutlinedIcon from '@mui/icons-material/DeleteOutlined';
import EditOutlinedIcon from '@mui/icons-material/EditOutlined';
import Button from '@mui/material/Button';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useLookupMasters } from '#platform/masters.ts';
import { useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { AddButton } from '#ui/AddButton.tsx';
import { ButtonRow } from '#ui/ButtonRow.tsx';
import { CardGrid } from '#ui/CardGrid.tsx';
import { ConfirmDialog } from '#ui/ConfirmDialog.tsx';
import { EmptyState } from '#ui/EmptyState.tsx';
import { formatDate, joinParts } from '#ui/format.ts';
import { Hint } from '#ui/Hint.tsx';
import { IconAction } from '#ui/IconAction.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { CURVES, curvesQuery, deleteCurve } from '../api.ts';
import { ApplyCurveDialog } from './ApplyCurveDialog.tsx';
import { CurveDialog } from './CurveDialog.tsx';
import { LearnCurveDialog } from './LearnCurveDialog.tsx';
import { SizeShareBars } from './SizeShareBars.tsx';

export function SizeCurvesTab() {
  const t = useT();
  // Covers both ways to add a curve; without this right the list can still be read.
  const mayEdit = useCurrentStaffRights().can('stock', 'edit');
  const curves = useQuery(curvesQuery);
  // A single value instead of one flag per dialog, so learning and creating can't be open
  // together.
  const [dialog, setDialog] = useState<'learn' | 'new' | null>(null);
  const close = () => setDialog(null);
  // The two dialogs are mounted only while chosen, so each opening starts with fresh form state
  // and closing throws away what was typed. The empty state shows only for a loaded list with no
  // entries; loading and failure are left to the wrapper around it.
  return (
    <>
      <Hint spaced>{t('stockops.model.curvesHelp')}</Hint>
      {mayEdit && (
        <ButtonRow sx={{ mb: 2 }}>
          <Button variant="contained" onClick={() => setDialog('learn')}>
            {t('stockops.model.learn')}
          </Button>
          <AddButton label={t('stockops.model.newCurve')} variant="outlined" onClick={() => setDialog('new')} />
        </ButtonRow>
      )}
      <Loaded query={curves}>
        {(list) =>
          list.length === 0 ? (
            <EmptyState title={t('stockops.model.noCurves')} sub={t('stockops.model.noCurvesHelp')} />
          ) : (
            <CardGrid columns={{ md: 2 }}>
              {list.map((curve) => (
                <CurveCard key={curve.id} curve={curve} />
              ))}
            </CardGrid>
          )
        }
      </Loaded>
      {dialog === 'learn' && <LearnCurveDialog onClose={close} />}
      {dialog === 'new' && <CurveDialog onClose={close} />}
    </>
  );
}

/**
 * Shows one curve with its target, origin and shares. Editing and applying need the edit right.
 * Deleting needs both edit and delete, because its icon sits inside the edit check: a role with
 * delete alone sees neither icon.
 */
function CurveCard({ curve }: { curve: SizeCurve }) {
  const t = useT();
  const { can } = useCurrentStaffRights();
  const { categoryName, brandName } = useLookupMasters();
  const [dialog, setDialog] = useState<'edit' | 'delete' | 'apply' | null>(null);
  const close = () => setDialog(null);
  // Blank when the curve has no category, brand or gender to name; the hint below then says that
  // it fits any article. The gender is translated only when there is one, as the message key is
  // built from it.
  const target = joinParts(
    categoryName(curve.categoryId),
    brandName(curve.brandId),
    curve.gender && t(`footwear.gender.${curve.gender}`),
  );
  // Only a learned curve tells its pairs, months and date. Every other source reads as made by
  // hand.
  const origin =
    curve.source === 'LEARNED'
      ? t('stockops.model.learnedLine', {
          pairs: formatCount(curve.pairs),
          months: curve.months ?? 0,
          date: formatDate(curve.learnedOn),
        })
      : t('stockops.model.manual');

  // Edit and apply are mounted on demand and receive this curve. The delete confirmation stays
  // mounted and is switched by its open flag instead. All three close through the same function,
  // which sets the card's dialog back to null.
  return (
    <SectionCard
      title={curve.name}
      actions={
        can('stock', 'edit') && (
          <>
            <IconAction label={t('common.edit')} icon={EditOutlinedIcon} onClick={() => setDialog('edit')} />
            {can('stock', 'delete') && (
              <IconAction label={t('common.delete')} icon={DeleteOutlinedIcon} onClick={() => setDialog('delete')} />
            )}
          </>
        )
      }
    >
      <Hint spaced>{joinParts(target || t('stockops.model.anyArticle'), origin)}</Hint>
      <SizeShareBars shares={curve.shares} />
      <ButtonRow sx={{ mt: 1 }}>
        {can('stock', 'edit') && (
          <Button variant="outlined" onClick={() => setDialog('apply')}>
            {t('stockops.model.apply')}
          </Button>
        )}
      </ButtonRow>
      {dialog === 'edit' && <CurveDialog curve={curve} onClose={close} />}
      {dialog === 'apply' && <ApplyCurveDialog curve={curve} onClose={close} />}
      <ConfirmDialog
        open={dialog === 'delete'}
        danger
        title={t('stockops.model.deleteCurve', { name: curve.name })}
        confirmLabel={t('common.delete')}
        onConfirm={() => deleteCurve(curve.id)}
        refresh={[CURVES]}
        onClose={close}
      />
    </SectionCard>
  );
}
