/*
 * Shows one supplier scheme as a card: how far purchases have come, which slabs are reached, what
 * can be claimed and what can be done next. All figures come ready in the view's progress; the
 * card only formats them and chooses texts and colours. The scheme's basis sets whether targets
 * read as rupees or pairs, while each slab's kind sets how its gain reads. Closing and reopening
 * is left to the parent, but crediting, editing and deleting run through dialogs opened here.
 */
import type { SchemeProgress, SchemeSlab, SupplierSchemeView } from '@mirvo/domain/api/supplierSchemes.ts';
import { formatPercent, formatRupees } from '@mirvo/domain/money.ts';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import LinearProgress from '@mui/material/LinearProgress';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import { useState } from 'react';
import { t, useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { pairsText } from '#topics/footwear/labels.ts';
import { ButtonRow } from '#ui/ButtonRow.tsx';
import { ConfirmDialog } from '#ui/ConfirmDialog.tsx';
import { DefinitionList } from '#ui/DefinitionList.tsx';
import { formatDate, joinParts } from '#ui/format.ts';
import { Hint } from '#ui/Hint.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { THEME_COLOURS } from '#ui/theme.ts';
import { ToneChip } from '#ui/ToneChip.tsx';
import { StartButton } from '../documents/links.tsx';
import { deleteScheme, refreshSchemes } from './api.ts';
import { SchemeCreditDialog } from './SchemeCreditDialog.tsx';
import { SupplierSchemeDialog } from './SupplierSchemeDialog.tsx';

interface Props {
  view: SupplierSchemeView;
  /** Closes an open scheme, reopens a closed one. */
  onToggle: () => unknown;
}

/**
 * A plain function outside any component, so it uses the imported translator instead of the hook.
 * Any kind other than PERCENT and AMOUNT is read as a number of free pairs.
 */
function gainOf({ kind, value }: SchemeSlab): string {
  if (kind === 'PERCENT') return formatPercent(value);
  return kind === 'AMOUNT' ? formatRupees(value, 0) : t('purchases.schemes.freePairs', { count: value });
}

/**
 * The bar divides the progress by 100 to get a percentage and caps it, because a determinate bar
 * takes 0 to 100: 7550 shows as 75.5, and 12000 as 100 instead of 120.
 */
export function SchemeCard({ view, onToggle }: Props) {
  const t = useT();
  const { scheme, progress } = view;
  // A missing next slab means every slab is reached, which turns the bar green and changes the
  // text. The reached slab may be missing too, and its part of the line is then left out.
  const { achieved, nextSlab, slabReached } = progress;
  // Target, achievement, remaining distance and slab limits all go through this one function, so
  // they can't end up in different units on the same card.
  const inUnit = (figure: number) => (scheme.basis === 'VALUE' ? formatRupees(figure, 0) : pairsText(figure));
  return (
    <SectionCard title={scheme.name} actions={<StateChip view={view} />}>
      <Stack spacing={1.5}>
        <Hint>
          {joinParts(
            view.supplierName,
            view.brandName,
            `${formatDate(scheme.fromDate)} – ${formatDate(scheme.toDate)}`,
          )}
        </Hint>
        <Box sx={{ display: 'flex', flexWrap: 'wrap', alignItems: 'baseline', justifyContent: 'space-between' }}>
          <Typography variant="h5" component="p">
            {inUnit(achieved)}
          </Typography>
          <Hint>{t('purchases.schemes.target', { target: inUnit(progress.target) })}</Hint>
        </Box>
        <LinearProgress
          aria-label={t('purchases.schemes.progress')}
          variant="determinate"
          value={Math.min(100, progress.progressBp / 100)}
          color={nextSlab ? 'secondary' : 'success'}
          sx={{ height: 10, borderRadius: 1 }}
        />
        <Typography variant="body2">
          {joinParts(
            nextSlab
              ? t('purchases.schemes.toNext', { more: inUnit(progress.toNext), gain: gainOf(nextSlab) })
              : t('purchases.schemes.allReached'),
            slabReached && t('purchases.schemes.reached', { gain: gainOf(slabReached) }),
          )}
        </Typography>
        <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: 0.5 }}>
          {scheme.slabs.map((slab) => (
            <ToneChip
              key={slab.reach}
              tone={achieved >= slab.reach ? 'success' : 'default'}
              label={`${inUnit(slab.reach)} → ${gainOf(slab)}`}
            />
          ))}
        </Box>
        <Claim progress={progress} />
        <SchemeActions view={view} onToggle={onToggle} />
      </Stack>
    </SectionCard>
  );
}

/**
 * The stored status is checked before the calculated state, so a scheme closed early reads as
 * closed even while its dates are still running.
 */
function StateChip({ view: { scheme, progress } }: Pick<Props, 'view'>) {
  const t = useT();
  if (scheme.status === 'CLOSED') return <ToneChip label={t('purchases.schemes.status.CLOSED')} />;
  if (progress.state === 'RUNNING')
    return <ToneChip tone="success" label={t('purchases.schemes.daysLeft', { count: progress.daysLeft })} />;
  // What remains is neither closed nor running: upcoming schemes get the info tone, and the rest a
  // warning.
  return (
    <ToneChip
      tone={progress.state === 'UPCOMING' ? 'info' : 'warning'}
      label={t(`purchases.schemes.state.${progress.state}`)}
    />
  );
}

/**
 * Pairs are added only when there are some: 150000 paise with 2 pairs gives the rupee text, a plus
 * and the pairs text, while with 0 pairs the rupee text stands alone.
 */
const moneyAndPairs = (paise: number, pairs: number) => formatRupees(paise) + (pairs ? ` + ${pairsText(pairs)}` : '');

function Claim({ progress }: { progress: SchemeProgress }) {
  const t = useT();
  const { claimDue, claimFreePairs, received, receivedFreePairs, difference, freePairsDifference } = progress;
  // Money and pairs are added only to ask whether all four are zero, which relies on none being
  // negative. A scheme with nothing due or received gets no claim list at all.
  if (claimDue + claimFreePairs + received + receivedFreePairs === 0) return null;
  const toGet = (
    <b style={{ color: difference + freePairsDifference > 0 ? THEME_COLOURS.alert : undefined }}>
      {moneyAndPairs(difference, freePairsDifference)}
    </b>
  );
  // A claim of free pairs alone is shown without a zero rupee amount in front; a claim of neither
  // still shows zero rupees.
  return (
    <DefinitionList
      figures
      rows={[
        [
          t('purchases.schemes.claimDue'),
          claimFreePairs && !claimDue ? pairsText(claimFreePairs) : moneyAndPairs(claimDue, claimFreePairs),
        ],
        [t('purchases.schemes.received'), moneyAndPairs(received, receivedFreePairs)],
        [t('purchases.schemes.difference'), toGet],
      ]}
    />
  );
}

/**
 * Credit and edit are offered only while the scheme is active. Closing or reopening needs the edit
 * right, and deleting needs the delete right and a scheme for which no money or pairs have been
 * received.
 */
function SchemeActions({ view, onToggle }: Props) {
  const t = useT();
  const { can } = useCurrentStaffRights();
  // One state for all three dialogs means at most one is open. The credit and edit dialogs are
  // mounted on opening, so they start afresh each time, while the confirm dialog stays mounted and
  // is switched by its open flag.
  const [dialog, setDialog] = useState<'credit' | 'edit' | 'delete' | null>(null);
  const { scheme, progress } = view;
  const active = scheme.status === 'ACTIVE';
  const close = () => setDialog(null);
  return (
    <ButtonRow>
      {active && <StartButton to={() => setDialog('credit')}>{t('purchases.schemes.credit')}</StartButton>}
      {active && (
        <StartButton variant="outlined" to={() => setDialog('edit')}>
          {t('common.edit')}
        </StartButton>
      )}
      {can('purchases', 'edit') && (
        <Button onClick={onToggle}>{t(active ? 'purchases.schemes.close' : 'purchases.schemes.reopen')}</Button>
      )}
      {can('purchases', 'delete') && progress.received + progress.receivedFreePairs === 0 && (
        <Button color="error" onClick={() => setDialog('delete')}>
          {t('common.delete')}
        </Button>
      )}
      {dialog === 'credit' && <SchemeCreditDialog view={view} onClose={close} />}
      {dialog === 'edit' && <SupplierSchemeDialog scheme={scheme} supplierId={scheme.supplierId} onClose={close} />}
      <ConfirmDialog
        open={dialog === 'delete'}
        danger
        title={t('purchases.schemes.deleteTitle', { name: scheme.name })}
        confirmLabel={t('common.delete')}
        onConfirm={() => deleteScheme(scheme.id)}
        refresh={refreshSchemes}
        onClose={close}
      />
    </ButtonRow>
  );
}
