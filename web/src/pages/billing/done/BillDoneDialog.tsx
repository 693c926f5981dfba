/*
 * Tells the cashier how a sale that was just saved turned out, and offers to print it, share it or
 * go on to the next. The sale passes through a hook that swaps in the server's invoice once an
 * unanswered bill has left the outbox, so the dialog can change from waiting to saved while it is
 * open. What is drawn follows from that result: an unanswered sale can't be printed or shared, and
 * an offline one can't be shared. For a bill, the figures shown are also noted through the outbox
 * module.
 */
import type { Shop } from '@mirvo/domain/api/shop.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import type { Paper } from '@mirvo/domain/print.ts';
import CheckCircleIcon from '@mui/icons-material/CheckCircle';
import CloudSyncOutlinedIcon from '@mui/icons-material/CloudSyncOutlined';
import PrintOutlinedIcon from '@mui/icons-material/PrintOutlined';
import Alert from '@mui/material/Alert';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Dialog from '@mui/material/Dialog';
import DialogContent from '@mui/material/DialogContent';
import Typography from '@mui/material/Typography';
import { useQuery } from '@tanstack/react-query';
import { useEffect, useId, useState } from 'react';
import { useT } from '#platform/messages.ts';
import { EarlierAttempt } from '#topics/billing/EarlierAttempt.tsx';
import { PrintPaperDialog } from '#topics/billing/PrintPaperDialog.tsx';
import { useShopOrSnapshot } from '#topics/billing/useShopOrSnapshot.ts';
import { useOfflineState } from '#topics/offline/offlineState.ts';
import { noteToldOf } from '#topics/offline/outbox.ts';
import { printEstimate, printInvoice, printOutboxEntry } from '#topics/print/printBill.ts';
import { TABULAR } from '#ui/theme.ts';
import { TONE_COLOURS } from '#ui/tones.ts';
import { usePosting } from '#ui/usePosting.ts';
import { ShareSaleButton } from '../documents/ShareSaleButton.tsx';
import { invoiceQuery } from '../invoices/api.ts';
import { changeText, doneTitle, doneWithInvoice, type SaleDone } from './saleDone.ts';

/**
 * Picks the source to print from. The entry has to be tested first, because an offline bill is of
 * kind BILL too and would otherwise be asked of the server. Without a chosen paper, an entry keeps
 * the paper it was stored with.
 */
async function printSale({ kind, id, entry, estimate }: SaleDone, shop?: Shop | null, paper?: Paper): Promise<void> {
  if (entry) return printOutboxEntry({ print: entry.print && { ...entry.print, paper: paper ?? entry.print.paper } });
  if (kind === 'BILL') return printInvoice(id, paper);
  if (estimate && shop) return printEstimate(estimate, shop, paper);
}

/** Shown while there is a `done`. However it is left, the next bill starts. */
export function BillDoneDialog({ done, onNew }: { done: SaleDone | null; onNew: () => void }) {
  // The key gives each sale a fresh dialog. Without it, the paper choice, a print error or the
  // memory of having waited would carry over from one sale to the next.
  return done && <OpenDoneDialog key={done.id} done={done} onNew={onNew} />;
}

/** As the server has booked it, for which there was no answer yet: its entry was seen waiting, and has gone. */
function useAnswered(done: SaleDone): SaleDone {
  const { id, unanswered = false, earlier } = done;
  // True while the outbox still holds this sale unbooked. False has two meanings, not seen there
  // yet or gone from there, which is why the next state is needed to tell them apart.
  const waits = useOfflineState(({ outbox }) => outbox.some((entry) => entry.id === id && entry.status !== 'BOOKED'));
  const [hasWaited, setHasWaited] = useState(false);
  // Remembers for good that the entry was seen. Setting state while rendering is allowed here
  // because the `hasWaited` test stops it after one round.
  if (waits && !hasWaited) setHasWaited(true);
  // The invoice is asked for only after the entry was seen and has stopped waiting. Asking sooner
  // could look for a bill the server hasn't booked.
  const answer = useQuery({ ...invoiceQuery(id), enabled: unanswered && hasWaited && !waits }).data;
  // `doneWithInvoice` marks its result as an earlier attempt, so the value of the shown sale is
  // put back over it. The result has no entry and isn't offline, so it prints as a server invoice
  // and can be shared.
  return unanswered && answer ? { ...doneWithInvoice(answer), earlier } : done;
}

function OpenDoneDialog({ done: shown, onNew }: { done: SaleDone; onNew: () => void }) {
  const done = useAnswered(shown);
  const t = useT();
  const titleId = useId();
  const shop = useShopOrSnapshot();
  const [choosingPaper, setChoosingPaper] = useState(false);
  // Prints without a chosen paper. A failure shows as an alert in the dialog, and the busy flag
  // dims the button.
  const print = usePosting(() => printSale(done, shop), { inline: true });
  const isBill = done.kind === 'BILL';
  const { id, number, total, offline, unanswered, contents, earlier } = done;
  // Depends on the plain values and not on `done`, which may be a new object on every render. When
  // the server's answer replaces an unanswered bill, `offline` turns from true to false and the
  // note is made again with the booked figures.
  useEffect(() => {
    // Should this fail, the bill stays on the list of offline bills as one to look at.
    if (isBill) noteToldOf(id, { number, total, offline }).catch(() => undefined);
  }, [isBill, id, number, total, offline]);

  // Takes the place of the done dialog while a paper is chosen, and closing it brings that dialog
  // back. All hooks must stay above this return, or their order would change between renders.
  if (choosingPaper) {
    return (
      <PrintPaperDialog
        title={done.number}
        onPrint={(paper) => printSale(done, shop, paper)}
        onClose={() => setChoosingPaper(false)}
      />
    );
  }

  return (
    <Dialog open onClose={onNew} fullWidth maxWidth="xs" aria-labelledby={titleId}>
      <DialogContent sx={{ display: 'grid', gap: 1.5, p: 3 }}>
        <Box sx={{ textAlign: 'center', overflowWrap: 'anywhere' }}>
          {unanswered ? (
            <CloudSyncOutlinedIcon color="warning" sx={{ fontSize: 56 }} />
          ) : (
            <CheckCircleIcon color="success" sx={{ fontSize: 56 }} />
          )}
          <Typography id={titleId} variant="h6" component="h2">
            {doneTitle(done)}
          </Typography>
          <Typography color="textSecondary">{done.number}</Typography>
          <Typography sx={{ ...TABULAR, fontSize: 40, fontWeight: 800 }}>{formatRupees(done.total)}</Typography>
        </Box>
        {done.change > 0 && <Typography sx={CHANGE_STYLE}>{changeText(done)}</Typography>}
        {contents && (earlier || unanswered) && <EarlierAttempt {...contents} justSent={!earlier} />}
        {offline && (
          <Alert severity="warning">{t(unanswered ? 'billing.done.unansweredHelp' : 'billing.done.offline')}</Alert>
        )}
        {Boolean(print.error) && <Alert severity="error">{t('billing.print.failed')}</Alert>}

        {!unanswered && (
          <>
            <Button
              variant="contained"
              size="large"
              autoFocus
              startIcon={<PrintOutlinedIcon />}
              // A disabled button would lose the focus, and with it the Enter that prints a second copy.
              aria-disabled={print.busy}
              sx={{ opacity: print.busy ? 0.5 : 1 }}
              onClick={() => void print.run()}
            >
              {t('common.print')}
            </Button>
            <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: 1.5, '& > *': { flex: '1 1 120px' } }}>
              <Button variant="outlined" onClick={() => setChoosingPaper(true)}>
                {t('billing.done.otherPaper')}
              </Button>
              {!done.offline && <ShareSaleButton {...done} />}
            </Box>
          </>
        )}
        <Button variant="contained" color="secondary" size="large" onClick={onNew}>
          {t(isBill ? 'billing.done.newBill' : 'billing.done.close')}
        </Button>
      </DialogContent>
    </Dialog>
  );
}

/**
 * May stand below the component that uses it, because it is read only on rendering, when the
 * module has long been evaluated.
 */
const CHANGE_STYLE = {
  ...TABULAR,
  p: 1.25,
  borderRadius: 1,
  textAlign: 'center',
  fontSize: 20,
  fontWeight: 700,
  color: TONE_COLOURS.success.fg,
  bgcolor: TONE_COLOURS.success.bg,
};
