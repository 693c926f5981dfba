import type { Claim, ClaimView } from '@mirvo/domain/api/claims.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import PrintOutlinedIcon from '@mui/icons-material/PrintOutlined';
import Alert from '@mui/material/Alert';
import Button from '@mui/material/Button';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { Link } from 'react-router';
import { useT } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { useRouteId } from '#platform/routes.ts';
import { useCurrentShop } from '#platform/shop.ts';
import { claimQuery } from '#topics/claims/api.ts';
import { ClaimStatusChip, WarrantyChip } from '#topics/claims/ClaimChips.tsx';
import { describePair } from '#topics/footwear/describePair.ts';
import { printClaimSlip } from '#topics/print/printSlips.ts';
import { useSlipPrint } from '#topics/print/useSlipPrint.ts';
import { useMakeWhatsAppSender } from '#topics/whatsapp/sending.tsx';
import { WhatsAppButton } from '#topics/whatsapp/WhatsAppButton.tsx';
import { AttachmentThumbs } from '#ui/AttachmentThumbs.tsx';
import { ButtonRow } from '#ui/ButtonRow.tsx';
import { CancelForReason } from '#ui/CancelForReason.tsx';
import { DefinitionList } from '#ui/DefinitionList.tsx';
import { DetailColumns } from '#ui/DetailColumns.tsx';
import { formatDate, joinParts } from '#ui/format.ts';
import { Hint } from '#ui/Hint.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { PageHeader } from '#ui/PageHeader.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { TitleWithChips } from '#ui/TitleWithChips.tsx';
import { cancelClaim, useFollowClaimChanges } from '../api.ts';
import { claimUpdateMessage } from './claimMessage.ts';
import { CustomerSideCard, SupplierSideCard } from './ClaimSides.tsx';
import { ResolveClaimDialog } from './ResolveClaimDialog.tsx';

export function ClaimDetailPage() {
  const t = useT();
  const view = useQuery(claimQuery(useRouteId()));
  useFollowClaimChanges();
  return (
    <Loaded query={view} errorHeader={<PageHeader title={t('claims.title')} back="/claims" />}>
      {(loaded) => <ClaimDetail {...loaded} />}
    </Loaded>
  );
}

function ClaimDetail({ claim, phone = claim.customerPhone, warranty }: ClaimView) {
  const t = useT();
  const runSlipPrint = useSlipPrint();
  return (
    <>
      <PageHeader
        back="/claims"
        title={
          <TitleWithChips title={claim.number}>
            <ClaimStatusChip status={claim.customerStatus} />
          </TitleWithChips>
        }
        subtitle={joinParts(claim.customerName, phone)}
        actions={
          <Button
            variant="outlined"
            startIcon={<PrintOutlinedIcon />}
            onClick={() => void runSlipPrint((shop, options) => printClaimSlip(claim, shop, options))}
          >
            {t('claims.printSlip')}
          </Button>
        }
      />
      {claim.outOfWarranty && claim.customerStatus === 'OPEN' && (
        <Alert severity="warning" sx={{ mb: 2 }}>
          {t('claims.outOfWarrantyHelp')}
        </Alert>
      )}
      <ClaimActions claim={claim} />
      <DetailColumns
        aside={
          <>
            <CustomerSideCard claim={claim} />
            {claim.supplierStatus !== 'NA' && <SupplierSideCard claim={claim} />}
            <CancelClaimButton claim={claim} />
          </>
        }
      >
        <PairCard claim={claim} warranty={warranty} />
        <SectionCard title={t('claims.complaint')}>
          <Stack spacing={1}>
            <Typography sx={{ fontWeight: 600 }}>{t(`claims.defect.${claim.defectType}`)}</Typography>
            {claim.description && (
              <Typography sx={{ whiteSpace: 'pre-wrap', overflowWrap: 'anywhere' }}>{claim.description}</Typography>
            )}
            <AttachmentThumbs files={claim.photos} />
          </Stack>
        </SectionCard>
      </DetailColumns>
    </>
  );
}

function ClaimActions({ claim }: { claim: Claim }) {
  const t = useT();
  const { can } = useCurrentStaffRights();
  const shop = useCurrentShop().data;
  const whatsApp = useMakeWhatsAppSender();
  const [resolving, setResolving] = useState(false);
  const isOpen = claim.customerStatus === 'OPEN';
  return (
    <ButtonRow sx={{ mb: 2 }}>
      {isOpen && can('claims', 'create') && (
        <Button variant="contained" onClick={() => setResolving(true)}>
          {t('claims.act.resolve')}
        </Button>
      )}
      {isOpen && claim.customerId && shop?.settings.lines.repair && can('repair', 'create') && (
        <Button variant="outlined" component={Link} to={path`/repair/new?claim=${claim.id}`}>
          {t('claims.act.repairCard')}
        </Button>
      )}
      {(claim.customerPhone ?? claim.customerId) && (
        <WhatsAppButton
          label={t('claims.act.tell')}
          onClick={() => whatsApp.send(claimUpdateMessage(claim, shop?.name ?? ''))}
        />
      )}
      {whatsApp.dialog}
      {resolving && <ResolveClaimDialog claim={claim} onClose={() => setResolving(false)} />}
    </ButtonRow>
  );
}

function PairCard({ claim, warranty }: ClaimView) {
  const t = useT();
  return (
    <SectionCard title={t('claims.thePair')}>
      <DefinitionList
        rows={[
          [t('common.article'), describePair(claim) || null],
          claim.brand && [t('common.brand'), claim.brand],
          [t('claims.f.billNo'), claim.invoiceNo ?? t('claims.noBill')],
          [t('claims.f.billDate'), formatDate(claim.billDate)],
          claim.price != null && [t('claims.f.price'), formatRupees(claim.price)],
          claim.cost != null && [t('claims.f.cost'), formatRupees(claim.cost)],
          claim.pairInStock && [t('claims.pairIs'), t('claims.pairInDamaged')],
        ]}
      />
      <ButtonRow sx={{ mt: 1.5 }}>
        <WarrantyChip warranty={warranty} />
        {claim.warrantyUntil && <Hint>{t('claims.warranty.till', { date: formatDate(claim.warrantyUntil) })}</Hint>}
      </ButtonRow>
    </SectionCard>
  );
}

function CancelClaimButton({ claim }: { claim: Claim }) {
  const t = useT();
  const { can } = useCurrentStaffRights();
  return (
    <CancelForReason
      offered={claim.customerStatus === 'OPEN' && claim.supplierStatus === 'NOT_SENT' && can('claims', 'edit')}
      label={t('claims.act.cancel')}
      title={t('claims.act.cancel')}
      body={t('claims.cancelBody')}
      onConfirm={(reason) => cancelClaim(claim.id, reason)}
      success={t('claims.msg.cancelled')}
      refresh={[['claims']]}
    />
  );
}
