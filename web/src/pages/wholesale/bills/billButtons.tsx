/*
 * Provides two actions for a bill: downloading its e-way data as a JSON file and sending the party
 * a dispatch message on WhatsApp. The export asks the server for the data, saves the file and then
 * reports any missing fields. The message is built from the bill view and handed to the shared
 * wholesale sender, which also supplies a dialog to render.
 */
import type { MessageSendRequest } from '@mirvo/domain/api/messages.ts';
import type { WholesaleBillView } from '@mirvo/domain/api/wholesale/bills.ts';
import DownloadIcon from '@mui/icons-material/Download';
import Button from '@mui/material/Button';
import { saveBlob } from '#platform/files.ts';
import { t, useT } from '#platform/messages.ts';
import { showToast } from '#platform/toast.ts';
import { WhatsAppButton } from '#topics/whatsapp/WhatsAppButton.tsx';
import { translateCodeOrWords } from '#ui/codeLabels.ts';
import { formatDateOrBlank } from '#ui/format.ts';
import { usePosting } from '#ui/usePosting.ts';
import { wholesaleApi } from '../api.ts';
import { useWholesaleWhatsAppSender } from '../kit/useWholesaleWhatsAppSender.ts';

/**
 * The file is saved before the missing fields are looked at, so gaps in the data bring a warning
 * but do not stop the download. If the request fails, nothing is saved, no toast is shown from
 * here, and the rejection passes to the caller.
 */
async function exportEwayData(ids: string[]): Promise<void> {
  const { json, fileName, bills } = await wholesaleApi.eway(ids);
  saveBlob(new Blob([JSON.stringify(json, null, 1)], { type: 'application/json' }), fileName);
  // Several bills can lack the same field, so the names are made unique: [a, b] and [b] give a, b.
  // An empty result makes `list` an empty string, which selects the plain success message.
  const missing = [...new Set(bills.flatMap((bill) => bill.missing))];
  const list = missing.map((field) => translateCodeOrWords('wholesale.eway.field', field)).join(', ');
  if (list) showToast(t('wholesale.eway.missing', { list }), 'warning');
  else showToast(t('wholesale.eway.saved'));
}

export function EwayButton({ invoiceId, label }: { invoiceId: string; label: string }) {
  // The export takes a list of ids, and this button passes just one. The button is disabled while
  // the export is busy, which holds off a second click.
  const exporting = usePosting(() => exportEwayData([invoiceId]));
  return (
    <Button
      variant="outlined"
      startIcon={<DownloadIcon />}
      disabled={exporting.busy}
      onClick={() => void exporting.run()}
    >
      {label}
    </Button>
  );
}

/**
 * The params are filled with strings, so absent values become empty text. Cartons entered with the
 * transport win over the packing count: with none entered and 4 packed the text is "4", but an
 * entered 0 is kept by `??` and then becomes blank. The date is the LR date if there is one,
 * otherwise the invoice date.
 */
function dispatchMessage({ invoice, transport, packing, shop }: WholesaleBillView): MessageSendRequest {
  return {
    template: 'ORDER_DISPATCHED',
    customerId: invoice.customerId,
    refType: 'invoice',
    refId: invoice.id,
    params: {
      name: invoice.customer?.name ?? '',
      shop: shop.name,
      number: invoice.number,
      cartons: String((transport?.cartons ?? packing.cartons) || ''),
      pairs: String(packing.pairs),
      transporter: transport?.transporter ?? '',
      lrNo: transport?.lrNo ?? '',
      date: formatDateOrBlank(transport?.lrDate ?? invoice.date),
    },
  };
}

/**
 * The button is disabled for a bill without a customer id. The sender's dialog has to be rendered
 * next to the button, or whatever it needs to show would never appear.
 */
export function DispatchMessageButton({ view }: { view: WholesaleBillView }) {
  const t = useT();
  const { send, dialog } = useWholesaleWhatsAppSender();
  const sendDispatchMessage = () => send(dispatchMessage(view));
  return (
    <>
      <WhatsAppButton
        label={t('wholesale.bill.dispatchMsg')}
        disabled={!view.invoice.customerId}
        onClick={sendDispatchMessage}
      />
      {dialog}
    </>
  );
}
