/*
 * Asks for an approval in one of two ways, each on its own tab: an approver picks their name and
 * types a PIN here, or the request goes to a phone. Both tabs work on the one approval object made
 * in the dialog, so changing tabs doesn't lose a request already created. The answer leaves
 * through need.finish, with null for a cancel.
 */
import type { Approver } from '@mirvo/domain/api/approvals.ts';
import SendToMobileOutlinedIcon from '@mui/icons-material/SendToMobileOutlined';
import Alert from '@mui/material/Alert';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import { useQuery } from '@tanstack/react-query';
import { useLayoutEffect, useState } from 'react';
import { stopTypist } from '#hands/typeAhead.ts';
import { apiGet } from '#platform/http.ts';
import { errorMessage, useT } from '#platform/messages.ts';
import { useSession } from '#platform/session.ts';
import { ApprovalNeeds } from '#topics/activity/ApprovalNeeds.tsx';
import { AppDialog } from '#ui/AppDialog.tsx';
import { ErrorAlert } from '#ui/ErrorAlert.tsx';
import { initialOf } from '#ui/initial.ts';
import { LoadingBlock } from '#ui/LoadingBlock.tsx';
import { PinPad } from '#ui/PinPad.tsx';
import { TabBar } from '#ui/TabBar.tsx';
import { ChoiceRow } from '../ChoiceRow.tsx';
import { useApproval, type Approval, type ApprovalNeed } from './useApproval.ts';

/**
 * Shows the list of approvers first, then the PIN pad for the one chosen. The choice lives here,
 * so changing tabs forgets it.
 */
function PinHere({ approval, approvers }: { approval: Approval; approvers: Approver[] }) {
  const t = useT();
  const [approver, setApprover] = useState<Approver | null>(null);
  const { byPin, busy } = approval;

  function choose(person: Approver) {
    // The posting outlives the choice of a person, so the error of one approver's attempt would
    // otherwise greet the next.
    byPin.reset();
    setApprover(person);
  }

  if (approver) {
    return (
      <Stack spacing={1}>
        <PinPad
          title={t('auth.pinFor', { name: approver.name })}
          exact={approver.pinLength}
          busy={busy}
          error={byPin.error ? errorMessage(byPin.error) : null}
          onSubmit={(pin) => byPin.run({ approverId: approver.id, pin })}
        />
        <Button onClick={() => setApprover(null)}>{t('common.back')}</Button>
      </Stack>
    );
  }
  // Also shown when the list could not be fetched, because the query turns that failure into an
  // empty list.
  if (approvers.length === 0) return <Typography color="textSecondary">{t('approvals.noApprovers')}</Typography>;
  return (
    <Stack spacing={1}>
      {approvers.map((person) => (
        <ChoiceRow
          key={person.id}
          badge={initialOf(person.name)}
          title={person.name}
          sub={t(`staff.roles.${person.role}`)}
          onClick={() => choose(person)}
        />
      ))}
    </Stack>
  );
}

/**
 * Both 'idle' and 'expired' leave the send button in place, the second with a warning above it.
 */
function AskOnPhone({ approval: { byPhone, phoneStep, busy } }: { approval: Approval }) {
  const t = useT();
  if (phoneStep === 'waiting') return <LoadingBlock label={t('approvals.waiting')} />;
  // This tab then offers no further request, but the PIN tab still works: the refused id has been
  // dropped, so the next PIN creates a new request.
  if (phoneStep === 'rejected') return <Alert severity="error">{t('approvals.rejected')}</Alert>;
  return (
    <Stack spacing={2}>
      {phoneStep === 'expired' && <Alert severity="warning">{t('errors.APPROVAL_EXPIRED')}</Alert>}
      <Typography color="textSecondary">{t('approvals.phoneHelp')}</Typography>
      <Button
        variant="contained"
        startIcon={<SendToMobileOutlinedIcon />}
        disabled={busy}
        onClick={() => void byPhone.run()}
      >
        {t('approvals.send')}
      </Button>
      <ErrorAlert error={byPhone.error} />
    </Stack>
  );
}

export function ApprovalDialog({ need }: { need: ApprovalNeed }) {
  const t = useT();
  const [tab, setTab] = useState<'pin' | 'phone'>('pin');
  const approval = useApproval(need);
  // Hidden behind a locked screen, whose own PIN pad needs the keyboard.
  const locked = useSession((session) => session.locked);
  // With gcTime 0 the list is dropped when the dialog goes, so the next dialog fetches it again.
  const approvers = useQuery({
    queryKey: ['approvers'],
    // Caught here, a failure doesn't leave the PIN tab loading for good, and the phone tab can
    // still be used.
    queryFn: () => apiGet<Approver[]>('/approvals/meta/approvers').catch((): Approver[] => []),
    gcTime: 0,
  });
  // The caller is still waiting for its promise, so closing the dialog has to answer it as well.
  const cancel = () => need.finish(null);
  // A layout effect runs before the browser paints, so this is done by the time the dialog can be
  // seen.
  useLayoutEffect(() => stopTypist(), []);

  return (
    <AppDialog
      open={!locked}
      title={t('approvals.needed')}
      maxWidth="xs"
      compact
      onClose={cancel}
      actions={<Button onClick={cancel}>{t('common.cancel')}</Button>}
    >
      <Alert severity="warning">
        <ApprovalNeeds {...need} />
      </Alert>
      <Box sx={{ mt: -1 }}>
        <TabBar
          fullWidth
          value={tab}
          onChange={setTab}
          options={[
            { value: 'pin', label: t('approvals.pinHere') },
            { value: 'phone', label: t('approvals.askPhone') },
          ]}
        />
        {tab === 'phone' && <AskOnPhone approval={approval} />}
        {tab === 'pin' &&
          (approvers.data ? <PinHere approval={approval} approvers={approvers.data} /> : <LoadingBlock />)}
      </Box>
    </AppDialog>
  );
}
