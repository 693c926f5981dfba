import type { Claim } from '@mirvo/domain/api/claims.ts';
import { CLAIM_RESOLUTIONS } from '@mirvo/domain/claims.ts';
import { todayIst } from '@mirvo/domain/dates.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import Alert from '@mui/material/Alert';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Typography from '@mui/material/Typography';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { useCurrentShopLines } from '#platform/shop.ts';
import { resolveClaim } from '#topics/claims/api.ts';
import { describePair } from '#topics/footwear/describePair.ts';
import { PairChip } from '#topics/footwear/PairChip.tsx';
import { PairPicker } from '#topics/footwear/PairPicker.tsx';
import { SizePicker } from '#topics/footwear/SizePicker.tsx';
import { PaymentRowsEditor } from '#topics/payments/PaymentRowsEditor.tsx';
import { repairSummaryQuery } from '#topics/repair/api.ts';
import { RepairServicesPicker } from '#topics/repair/RepairServicesPicker.tsx';
import { ChoiceChips } from '#ui/ChoiceChips.tsx';
import { DateField } from '#ui/DateField.tsx';
import { joinParts } from '#ui/format.ts';
import { toOptions } from '#ui/options.ts';
import { RupeeField } from '#ui/RupeeField.tsx';
import { SwitchField } from '#ui/SwitchField.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import { useForm, type Form } from '#ui/useForm.ts';
import { ClaimActionDialog } from '../ClaimActionDialog.tsx';
import { openingDraft, resolveRequestOf, type ResolutionDraft } from './resolution.ts';

export function ResolveClaimDialog({ claim, onClose }: { claim: Claim; onClose: () => void }) {
  const t = useT();
  const form = useForm(() => openingDraft(claim));
  const { resolution, refund } = form.values;
  const request = resolveRequestOf(claim, form.values);
  const isRejecting = resolution === 'REJECTED';
  const lacksCustomer = !claim.customerId && (resolution === 'REPAIR' || resolution === 'CREDIT');
  const takesPairIn = resolution === 'REPLACE' || resolution === 'CREDIT' || resolution === 'REFUND';
  const paid = claim.price != null && t('claims.resolve.paid', { amount: formatRupees(claim.price) });

  return (
    <ClaimActionDialog
      title={t('claims.resolve.title')}
      subtitle={joinParts(claim.number, describePair(claim))}
      submitLabel={t('claims.resolve.confirm')}
      danger={isRejecting}
      canSubmit={request !== null}
      about={resolution ?? undefined}
      onSubmit={() => request && resolveClaim(claim.id, request)}
      success={t('claims.msg.resolved')}
      onClose={onClose}
    >
      <ChoiceChips
        aria-label={t('claims.resolve.title')}
        options={toOptions(CLAIM_RESOLUTIONS, (way) => t(`claims.resolution.${way}`))}
        {...form.field('resolution')}
      />
      {lacksCustomer && <Alert severity="warning">{t('claims.resolve.needCustomer')}</Alert>}
      {resolution === 'REPLACE' && <ReplacementFields claim={claim} form={form} />}
      {resolution === 'REPAIR' && !lacksCustomer && <RepairFields form={form} />}
      {resolution === 'CREDIT' && !lacksCustomer && (
        <RupeeField autoFocus label={t('claims.resolve.creditAmount')} helperText={paid} {...form.field('amount')} />
      )}
      {resolution === 'REFUND' && (
        <>
          {paid && <Typography variant="body2">{paid}</Typography>}
          <PaymentRowsEditor autoFocus rows={refund} onChange={(rows) => form.set({ refund: rows })} />
        </>
      )}
      {takesPairIn && claim.variantId && (
        <SwitchField label={t('claims.resolve.takePair')} {...form.field('takePair')} />
      )}
      {resolution && (
        <TextInput
          key={String(isRejecting)}
          autoFocus={isRejecting}
          multiline
          minRows={2}
          maxLength={300}
          required={isRejecting}
          label={isRejecting ? t('claims.resolve.rejectReason') : `${t('common.notes')} (${t('common.optional')})`}
          {...form.field('note')}
        />
      )}
    </ClaimActionDialog>
  );
}

function ReplacementFields({ claim, form }: { claim: Claim; form: Form<ResolutionDraft> }) {
  const t = useT();
  const [pickingSize, setPickingSize] = useState(false);
  const { value: replacement, onChange: choose } = form.field('replacement');
  return (
    <>
      <Typography sx={{ fontWeight: 600, mb: -1 }}>{t('claims.resolve.replaceWith')}</Typography>
      <Box sx={{ display: 'flex', flexWrap: 'wrap', alignItems: 'center', justifyContent: 'space-between', gap: 1 }}>
        {replacement && <PairChip {...replacement} onDelete={() => choose(null)} />}
        {!replacement && claim.variantId && (
          <Typography variant="body2">{t('claims.resolve.samePair', { pair: describePair(claim) })}</Typography>
        )}
        {claim.articleId && (
          <Button variant="outlined" onClick={() => setPickingSize(true)}>
            {t('claims.resolve.otherSize')}
          </Button>
        )}
      </Box>
      <PairPicker
        autoFocus={!claim.variantId}
        label={t('claims.resolve.otherArticle')}
        colour={claim.colour}
        onPick={choose}
      />
      <SizePicker
        open={pickingSize}
        articleId={claim.articleId}
        colour={claim.colour}
        onClose={() => setPickingSize(false)}
        onPick={choose}
      />
    </>
  );
}

function RepairFields({ form }: { form: Form<ResolutionDraft> }) {
  const t = useT();
  const lineOn = useCurrentShopLines()?.repair ?? false;
  const summary = useQuery({ ...repairSummaryQuery, enabled: lineOn }).data;
  if (!lineOn) return <Alert severity="info">{t('claims.resolve.repairOff')}</Alert>;
  return (
    <>
      <Typography variant="body2">{t('claims.resolve.repairHelp')}</Typography>
      <RepairServicesPicker free services={summary?.services ?? []} {...form.field('services')} />
      <DateField
        look="around"
        clearable
        label={t('claims.resolve.promised')}
        min={todayIst()}
        {...form.field('promisedDate')}
      />
    </>
  );
}
