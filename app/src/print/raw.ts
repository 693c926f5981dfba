/*
 * Chooses between two routes for raw printer bytes: a printer written as host and port is reached
 * over TCP, and any other name goes to the Windows spooler. The refusals made here are returned as
 * failed outcomes, not thrown.
 */
import type { PrintOutcome, RawPrintJob } from '@mirvo/domain/bridge.ts';
import type { Host } from '../host.ts';
import { isLanHost, sendOverTcp } from './network.ts';
import { sendToSpooler } from './spooler.ts';

const NETWORK_PRINTER = /^([^:\s]+):(\d{2,5})$/;

/** Sends a tag printer its own commands byte for byte, past any driver. */
export async function printRaw(
  host: Pick<Host, 'platform' | 'folder'>,
  { printer = '', data = '', encoding }: Partial<RawPrintJob>,
): Promise<PrintOutcome> {
  const bytes = Buffer.from(data, encoding === 'base64' ? 'base64' : 'utf8');
  // "counter:9100" splits into "counter" and "9100". A name without a port does not match, which
  // leaves `address` undefined and selects the spooler.
  const [, address, port] = NETWORK_PRINTER.exec(printer) ?? [];
  if (address) {
    if (!isLanHost(address)) return { ok: false, error: 'Printer must be on the shop network' };
    return sendOverTcp(address, Number(port), bytes);
  }
  if (host.platform !== 'win32') {
    return { ok: false, error: 'Raw printing to a USB printer is supported on Windows only' };
  }
  return sendToSpooler(printer, bytes, host.folder('temp'));
}
