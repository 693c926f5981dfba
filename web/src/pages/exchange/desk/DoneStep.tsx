import type { MessageSendRequest } from '@mirvo/domain/api/messages.ts';
import { pairsIn, shownSize } from '@mirvo/domain/footwear.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import type { TenderMode } from '@mirvo/domain/paymentModes.ts';
import CheckCircleIcon from '@mui/icons-material/CheckCircle';
import PrintOutlinedIcon from '@mui/icons-material/PrintOutlined';
import Button from '@mui/material/Button';
import Card from '@mui/material/Card';
import Divider from '@mui/material/Divider';
import Typography from '@mui/material/Typography';
import { type ComponentProps, useEffect, useState } from 'react';
import { Link } from 'react-router';
import { useT, type Translate } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { useCurrentShop } from '#platform/shop.ts';
import { showToast } from '#platform/toast.ts';
import { EarlierAttempt } from '#topics/billing/EarlierAttempt.tsx';
import { noteToldOf } from '#topics/offline/outbox.ts';
import type { SavedExchange } from '#topics/offline/saveInvoice.ts';
import { printInvoice } from '#topics/print/printBill.ts';
import { sendMessage } from '#topics/whatsapp/api.ts';
import { useWhatsAppHandOver } from '#topics/whatsapp/sending.tsx';
import { WhatsAppButton } from '#topics/whatsapp/WhatsAppButton.tsx';
import { joinParts } from '#ui/format.ts';
import { Hint } from '#ui/Hint.tsx';
import { exchangeErrorText } from '../exchangeError.ts';
import { ExchangePrintDialog } from '../print/ExchangePrintDialog.tsx';
import { printCreditNote } from '../print/printCreditNote.ts';

/** What changed hands. It is called even only when nothing did, and nothing is owed. */
function resultLines(t: Translate, { creditNote, exchange, sent }: SavedExchange): string[] {
  const inMode = (mode: TenderMode) =>
    sumOf(sent.payments ?? [], (tender) => (tender.mode === mode ? tender.amount : 0));
  const owed = inMode('UDHAAR');
  const paid = (exchange?.invoice?.moneyPaid ?? 0) + inMode('VOUCHER');
  const told = (key: 'refund' | 'credit' | 'paid' | 'udhaar', amount: number) =>
    amount > 0 ? [t(`exchange.done.${key}`, { amount: formatRupees(amount) })] : [];
  const lines = [
    ...told('refund', creditNote.refundAmount),
    ...told('credit', creditNote.balanceAmount),
    ...told('paid', paid),
    ...(owed > 0 ? [joinParts(t('exchange.pay.udhaarHint'), formatRupees(owed))] : []),
    ...told('udhaar', creditNote.udhaarAdjusted),
  ];
  return lines.length > 0 ? lines : [t('exchange.done.even')];
}

export function DoneStep({ result, onAnother }: { result: SavedExchange; onAnother: () => void }) {
  const t = useT();
  const { creditNote } = result;
  const bill = result.exchange?.invoice;
  const phone = creditNote.customer?.phone ?? bill?.customer?.phone;
  useEffect(() => {
    if (bill) noteToldOf(bill.id, bill).catch(() => undefined);
  }, [bill]);
  return (
    <Card sx={{ display: 'grid', gap: 1, maxWidth: 560, p: 3, textAlign: 'center' }}>
      <CheckCircleIcon color="success" sx={{ fontSize: 56, mx: 'auto' }} />
      <Typography variant="h5" component="h2">
        {t(bill ? 'exchange.done.title' : 'exchange.done.titleReturn')}
      </Typography>
      {resultLines(t, result).map((line) => (
        <Typography key={line} sx={{ fontWeight: 700 }}>
          {line}
        </Typography>
      ))}
      {result.earlier && (
        <EarlierAttempt
          pairs={pairsIn((bill ? result.sent.newLines : result.sent.returns) ?? [])}
          payments={result.sent.payments ?? []}
        />
      )}
      <Hint sx={{ mb: 1 }}>
        {joinParts(
          t('exchange.done.cn', { number: creditNote.number }),
          bill && t('exchange.done.newBill', { number: bill.number }),
        )}
      </Hint>
      {bill && (
        <PrintAction
          main
          title={t('exchange.done.printBill')}
          print={(paper, asPdf) => printInvoice(bill.id, paper, asPdf)}
        />
      )}
      <PrintAction
        main={!bill}
        title={t('exchange.done.printCn')}
        print={(paper, asPdf) => printCreditNote(creditNote.id, paper, asPdf)}
      />
      {phone && <MessageAction result={result} phone={phone} />}
      <Divider sx={{ my: 1 }} />
      <Button variant="outlined" onClick={onAnother}>
        {t('exchange.done.another')}
      </Button>
      <Button component={Link} to={path`/exchange/credit-notes/${creditNote.id}`}>
        {t('exchange.done.openCn')}
      </Button>
    </Card>
  );
}

function PrintAction({
  main,
  ...dialog
}: { main: boolean } & Omit<ComponentProps<typeof ExchangePrintDialog>, 'onClose'>) {
  const [open, setOpen] = useState(false);
  return (
    <>
      <Button
        variant={main ? 'contained' : 'outlined'}
        autoFocus={main}
        startIcon={<PrintOutlinedIcon />}
        onClick={() => setOpen(true)}
      >
        {dialog.title}
      </Button>
      {open && <ExchangePrintDialog {...dialog} onClose={() => setOpen(false)} />}
    </>
  );
}

function exchangeMessage({ creditNote, exchange }: SavedExchange, shop: string, phone: string): MessageSendRequest {
  const { id, number, customer, customerId, balanceAmount } = creditNote;
  const item = exchange?.lines
    ?.map(({ name, colour, size }) => `${name} ${colour} ${shownSize(size)}`.trim())
    .join(', ');
  return {
    template: 'EXCHANGE_DONE',
    refType: 'creditNote',
    refId: id,
    ...(customerId ? { customerId } : { to: phone }),
    params: {
      name: customer?.name ?? '',
      shop,
      number: exchange?.invoice?.number ?? number,
      ...(item && { item: item.slice(0, 200) }),
      ...(balanceAmount > 0 && { creditNote: formatRupees(balanceAmount) }),
    },
  };
}

function MessageAction({ result, phone }: { result: SavedExchange; phone: string }) {
  const t = useT();
  const shop = useCurrentShop().data;
  const { handOver, dialog } = useWhatsAppHandOver();

  async function sendExchangeMessage() {
    try {
      const answer = await sendMessage(exchangeMessage(result, shop?.name ?? '', phone));
      if (answer.mode === 'API') showToast(t('exchange.done.sent'));
      else if (answer.waLink) handOver(answer.waLink, answer);
      else showToast(t('exchange.done.notSent'), 'warning');
    } catch (error) {
      showToast(exchangeErrorText(error), 'error');
    }
  }

  return (
    <>
      <WhatsAppButton label={t('common.whatsapp')} onClick={sendExchangeMessage} />
      {dialog}
    </>
  );
}
