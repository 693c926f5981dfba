import type { Claim } from '@mirvo/domain/api/claims.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import Button from '@mui/material/Button';
import Link from '@mui/material/Link';
import { useState } from 'react';
import { Link as RouterLink } from 'react-router';
import { useT, type Translate } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { SupplierClaimChip } from '#topics/claims/ClaimChips.tsx';
import { ButtonRow } from '#ui/ButtonRow.tsx';
import { joinParts } from '#ui/format.ts';
import { SectionCard } from '#ui/SectionCard.tsx';
import { SendToSupplierDialog } from '../supplierSide/SendToSupplierDialog.tsx';
import { SupplierAnswerButtons } from '../supplierSide/SupplierAnswer.tsx';
import { usePrintClaimList } from '../supplierSide/usePrintClaimList.ts';
import { StepTimeline, type TimelineStep } from './StepTimeline.tsx';

const money = (amount: number | null | undefined) => amount != null && formatRupees(amount);

function customerOutcome(t: Translate, claim: Claim, maySeeRepairs: boolean): TimelineStep {
  const { customerStatus: status, resolvedDate: date, resolutionNote, repairJobId } = claim;
  if (status === 'OPEN')
    return { label: t('claims.step.toSettle'), state: 'now', detail: t('claims.ageDays', { count: claim.ageDays }) };
  if (status !== 'RESOLVED') return { label: t(`claims.cust.${status}`), state: 'bad', date, detail: resolutionNote };
  const told = joinParts(claim.replacementLabel, money(claim.settledAmount), resolutionNote);
  const job = repairJobId && t('claims.repairJob', { number: claim.repairJobNo });
  const detail =
    job && maySeeRepairs ? (
      <>
        <Link component={RouterLink} to={path`/repair/${repairJobId}`}>
          {job}
        </Link>
        {told && ` · ${told}`}
      </>
    ) : (
      joinParts(job, told)
    );
  return { label: t(`claims.resolved.${claim.resolution ?? 'REPLACE'}`), state: 'done', date, detail };
}

export function CustomerSideCard({ claim }: { claim: Claim }) {
  const t = useT();
  const { can } = useCurrentStaffRights();
  const received: TimelineStep = {
    label: t('claims.step.received'),
    state: 'done',
    date: claim.date,
    detail: claim.staffName,
  };
  return (
    <SectionCard title={t('claims.custSide')}>
      <StepTimeline steps={[received, customerOutcome(t, claim, can('repair'))]} />
    </SectionCard>
  );
}

function supplierAnswer(t: Translate, claim: Claim): TimelineStep {
  const { supplierSettledDate: date, supplierSettlement, supplierNote, disposal } = claim;
  if (claim.supplierStatus === 'REJECTED')
    return {
      label: t('claims.sup.REJECTED'),
      state: 'bad',
      date,
      detail: joinParts(supplierNote, disposal && t(`claims.disposal.${disposal}`)),
    };
  if (!supplierSettlement) return { label: t('claims.step.supplierAnswer'), state: 'todo' };
  const detail = joinParts(money(claim.supplierCreditAmount), claim.supplierCreditNoteNo, supplierNote);
  return { label: t(`claims.accepted.${supplierSettlement}`), state: 'done', date, detail };
}

function supplierSteps(t: Translate, claim: Claim): TimelineStep[] {
  const isHere = claim.supplierStatus === 'NOT_SENT';
  const isAway = claim.supplierStatus === 'SENT';
  const daysAway = isAway && claim.supplierDays != null && t('claims.ageDays', { count: claim.supplierDays });
  return [
    {
      label: t('claims.step.withShop'),
      state: isHere ? 'now' : 'done',
      detail: claim.supplierName ?? t('claims.noSupplier'),
    },
    {
      label: t('claims.sup.SENT'),
      state: isHere ? 'todo' : isAway ? 'now' : 'done',
      date: claim.supplierSentDate,
      detail: joinParts(claim.batchNo, claim.courier, claim.lrNo, daysAway),
    },
    supplierAnswer(t, claim),
  ];
}

export function SupplierSideCard({ claim }: { claim: Claim }) {
  const t = useT();
  const { can } = useCurrentStaffRights();
  const printList = usePrintClaimList();
  const [sending, setSending] = useState(false);
  const { supplierStatus: status, batchId } = claim;
  return (
    <SectionCard title={t('claims.supSide')} actions={<SupplierClaimChip status={status} />}>
      <StepTimeline steps={supplierSteps(t, claim)} />
      {can('claims', 'edit') && (
        <ButtonRow sx={{ mt: 2 }}>
          {status === 'NOT_SENT' && (
            <Button variant="outlined" onClick={() => setSending(true)}>
              {t('claims.act.send')}
            </Button>
          )}
          {status === 'SENT' && <SupplierAnswerButtons claim={claim} />}
          {batchId && <Button onClick={() => void printList(batchId)}>{t('claims.printList')}</Button>}
        </ButtonRow>
      )}
      {sending && <SendToSupplierDialog claims={[claim]} onClose={() => setSending(false)} />}
    </SectionCard>
  );
}
