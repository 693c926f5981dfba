/*
 * Lets the user enter a new claim and saves it. One form holds the whole draft: the mode decides
 * which card edits the pair, while the complaint fields below are shared by both modes. The
 * request is worked out from the draft on each render, and the same value enables the save button
 * and is what gets posted. After saving, the user is taken to the page of the new claim.
 */
import type { NewClaimRequest } from '@mirvo/domain/api/claims.ts';
import { CLAIM_DEFECTS } from '@mirvo/domain/claims.ts';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Stack from '@mui/material/Stack';
import { useNavigate } from 'react-router';
import { useT } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { SupplierSelect } from '#topics/suppliers/SupplierSelect.tsx';
import { ChoiceChips } from '#ui/ChoiceChips.tsx';
import { ErrorAlert } from '#ui/ErrorAlert.tsx';
import { toOptions } from '#ui/options.ts';
import { PageHeader } from '#ui/PageHeader.tsx';
import { PhotoPicker } from '#ui/PhotoPicker.tsx';
import { useIsNarrowScreen } from '#ui/screen.ts';
import { SectionCard } from '#ui/SectionCard.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import { ToggleChoice } from '#ui/ToggleChoice.tsx';
import { useForm } from '#ui/useForm.ts';
import { usePosting } from '#ui/usePosting.ts';
import { createClaim } from '../api.ts';
import { claimErrorText } from '../claimError.ts';
import { ClaimBillCard } from './ClaimBillCard.tsx';
import { claimRequestOf, EMPTY_CLAIM } from './claimDraft.ts';
import { UnbilledPairCard } from './UnbilledPairCard.tsx';

/**
 * These must match the mode values of the draft, and they also serve as the ends of the message
 * keys for the toggle.
 */
const MODES = ['withBill', 'noBill'] as const;

export function NewClaimPage() {
  const t = useT();
  const navigate = useNavigate();
  const form = useForm(EMPTY_CLAIM);
  const narrow = useIsNarrowScreen();
  // Part of the description field's key, so switching to or from OTHER mounts that field anew and
  // autoFocus can act again; moving between two other defects leaves it alone. The text is not
  // lost, as it lives in the form. On a narrow screen the field does not ask for the focus.
  const isOther = form.values.defectType === 'OTHER';
  // Null while the draft is incomplete. A bill that was found but has no line chosen keeps the
  // save button disabled, even with a defect selected.
  const request = claimRequestOf(form.values);
  // The id is supplied by usePosting and not by the draft, which is why the request type here
  // leaves it out.
  const saving = usePosting((claim: Omit<NewClaimRequest, 'id'>, id) => createClaim({ ...claim, id }), {
    inline: true,
    endsForm: true,
    refresh: [['claims']],
    success: ({ claim }) => t('claims.created', { number: claim.number }),
    // Replacing the history entry means that going back from the new claim does not return to the
    // entry form.
    onSuccess: ({ claim }) => navigate(path`/claims/${claim.id}`, { replace: true }),
  });

  return (
    <Box sx={{ maxWidth: 760 }}>
      <PageHeader
        title={t('claims.new')}
        back="/claims"
        actions={<ToggleChoice options={toOptions(MODES, (mode) => t(`claims.${mode}`))} {...form.field('mode')} />}
      />
      {form.values.mode === 'withBill' ? <ClaimBillCard form={form} /> : <UnbilledPairCard form={form} />}
      <SectionCard title={t('claims.complaint')}>
        <Stack spacing={2}>
          <ChoiceChips
            aria-label={t('claims.complaint')}
            options={toOptions(CLAIM_DEFECTS, (defect) => t(`claims.defect.${defect}`))}
            {...form.field('defectType')}
          />
          <TextInput
            key={`${isOther}`}
            autoFocus={isOther && !narrow}
            multiline
            minRows={2}
            maxLength={500}
            label={t('claims.f.description')}
            placeholder={t('claims.f.descriptionPh')}
            {...form.field('description')}
          />
          <PhotoPicker kind="claim" {...form.field('photos')} />
          <SupplierSelect label={t('claims.f.supplier')} {...form.field('supplierId')} />
        </Stack>
      </SectionCard>
      <ErrorAlert error={saving.error} errorText={claimErrorText} />
      <Button
        fullWidth
        variant="contained"
        size="large"
        disabled={!request}
        loading={saving.busy}
        onClick={() => request && void saving.run(request)}
      >
        {t('claims.save')}
      </Button>
    </Box>
  );
}
