/*
 * Draws the top of the billing counter: a banner about offline bills, the title, the estimate
 * switch and the tool buttons. Dialogs are not opened here but asked for through show, and the
 * estimate flag is changed through the cart store. Being online governs the lost sale and guide
 * buttons, the offer to start an estimate and the banner's text.
 */
import CloudOffIcon from '@mui/icons-material/CloudOff';
import ConnectedTvIcon from '@mui/icons-material/ConnectedTv';
import RemoveShoppingCartIcon from '@mui/icons-material/RemoveShoppingCartOutlined';
import StraightenIcon from '@mui/icons-material/Straighten';
import Alert from '@mui/material/Alert';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Typography from '@mui/material/Typography';
import { memo } from 'react';
import { Link } from 'react-router';
import { useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { findRefusedBill } from '#topics/offline/invoices.ts';
import { useOfflineState } from '#topics/offline/offlineState.ts';
import { IconAction } from '#ui/IconAction.tsx';
import { SwitchField } from '#ui/SwitchField.tsx';
import type { CartStore } from './state/cartStore.ts';
import type { ShowDialog } from './state/counterDialog.ts';

interface Props {
  store: CartStore;
  estimate: boolean;
  mayBill: boolean;
  online: boolean;
  wide: boolean;
  show: ShowDialog;
}

/**
 * Everything from the first # on is cut off before the display's route is added, so
 * "app/#/billing/new" becomes "app/#/billing/display". The fixed window name makes a second click
 * reuse the window that is open.
 */
function openCustomerDisplay() {
  window.open(`${location.href.split('#')[0]}#/billing/display`, 'mirvo-display', 'popup,width=1024,height=700');
}

/**
 * Memoised, so it renders again for changed props or for its own hooks. store.setEstimate is
 * passed on as a bare function and must therefore work without being called on the store.
 */
export const CounterHeader = memo(function CounterHeader({ store, estimate, mayBill, online, wide, show }: Props) {
  const t = useT();
  // The right to create estimates counts for turning the switch on. Offline with an estimate open
  // the switch shows, offline without one it does not, and without mayBill it is hidden in both
  // cases.
  const { can } = useCurrentStaffRights();
  // An estimate cannot be saved offline, so a switch that is on stays in reach to be turned off.
  const offerEstimate = mayBill && (estimate || (online && can('estimates', 'create')));
  return (
    <>
      <OfflineBanner online={online} />
      <Box sx={{ display: 'flex', alignItems: 'center', gap: 0.5, mb: 2 }}>
        <Typography variant="h5" component="h1" sx={{ flexGrow: 1, fontSize: { xs: 20, sm: 24 } }}>
          {t(estimate ? 'billing.estimate.title' : 'billing.title')}
        </Typography>
        {offerEstimate && (
          <SwitchField label={t('billing.estimate.toggle')} value={estimate} onChange={store.setEstimate} />
        )}
        <IconAction
          label={t('billing.lost.button')}
          icon={RemoveShoppingCartIcon}
          disabled={!online}
          onClick={() => show({ kind: 'lost' })}
        />
        <IconAction
          label={t('billing.guide')}
          icon={StraightenIcon}
          disabled={!online}
          onClick={() => show({ kind: 'guide' })}
        />
        {wide && <IconAction label={t('billing.display.open')} icon={ConnectedTvIcon} onClick={openCustomerDisplay} />}
      </Box>
    </>
  );
});

/** Whatever keeps new bills on this device, and the way to it. */
function OfflineBanner({ online }: { online: boolean }) {
  const t = useT();
  // Searched for in the outbox even while online, since a refused bill needs attention after the
  // connection is back.
  const refused = useOfflineState(({ outbox }) => findRefusedBill(outbox));
  if (online && !refused) return null;
  // Used when online; being offline takes precedence and shows the general banner even if a bill
  // was refused. A refusal marked unclear gets the milder "for now" text.
  const heldUp = refused?.unclear ? 'billing.offline.heldUpForNow' : 'billing.offline.heldUp';
  return (
    <Alert
      severity="warning"
      icon={<CloudOffIcon fontSize="inherit" />}
      action={
        <Button component={Link} to="/offline-bills" size="small" color="inherit">
          {t('billing.offline.list')}
        </Button>
      }
      sx={{ mb: 1.5, py: 0.25, alignItems: 'center', '& .MuiAlert-action': { pt: 0 } }}
    >
      {online ? t(heldUp, { number: refused?.number }) : t('billing.offline.banner')}
    </Alert>
  );
}
