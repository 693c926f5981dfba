/*
 * Confirms that a wholesale bill was saved and offers the next steps: print, e-way data, dispatch
 * message, or opening the bill's page. It is given only the invoice id and loads the bill view
 * itself, so number, party, pairs and total come from the server's answer.
 */
import { formatRupees } from '@mirvo/domain/money.ts';
import Button from '@mui/material/Button';
import Typography from '@mui/material/Typography';
import { useQuery } from '@tanstack/react-query';
import { Link } from 'react-router';
import { useT } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { pairsText } from '#topics/footwear/labels.ts';
import { DoneDialog } from '#ui/DoneDialog.tsx';
import { joinParts } from '#ui/format.ts';
import { Hint } from '#ui/Hint.tsx';
import { wholesaleQueries } from '../api.ts';
import { WholesaleLoaded } from '../frame/WholesaleErrorBox.tsx';
import { printWholesaleBill } from '../print/dispatchers.ts';
import { WholesalePrintButton } from '../print/WholesalePrintButton.tsx';
import { DispatchMessageButton, EwayButton } from './billButtons.tsx';

/**
 * The dialog and its title stand outside the loading wrapper, so the saved message and the way to
 * close it do not depend on the query. The e-way button appears only when the bill requires it,
 * whereas the bill page offers it for any active bill.
 */
export function WholesaleBillSavedDialog({ invoiceId, onClose }: { invoiceId: string; onClose: () => void }) {
  const t = useT();
  // This is the same query the bill page uses, so opening the bill from here can start from the
  // view already in the cache.
  const bill = useQuery(wholesaleQueries.billView(invoiceId));
  return (
    <DoneDialog title={t('wholesale.bill.saved')} hasNextSteps onClose={onClose}>
      <WholesaleLoaded query={bill}>
        {(view) => (
          <>
            <div>
              <Typography variant="h5" component="p">
                {view.invoice.number}
              </Typography>
              <Hint>
                {joinParts(view.invoice.customer?.name, pairsText(view.packing.pairs))} ·{' '}
                <b>{formatRupees(view.invoice.total)}</b>
              </Hint>
            </div>
            <WholesalePrintButton
              variant="contained"
              label={t('wholesale.bill.print')}
              onPrint={(paper) => printWholesaleBill(invoiceId, paper)}
            />
            {view.eway.required && <EwayButton invoiceId={invoiceId} label={t('wholesale.eway.download')} />}
            <DispatchMessageButton view={view} />
            <Button component={Link} to={path`/wholesale/invoices/${invoiceId}`}>
              {t('wholesale.bill.open')}
            </Button>
          </>
        )}
      </WholesaleLoaded>
    </DoneDialog>
  );
}
