import { randomUUID } from 'node:crypto';
import { writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { setTimeout as pause } from 'node:timers/promises';
import type { HtmlPrintOptions, PdfOutcome, PrintOutcome, SavePdfOutcome } from '@mirvo/domain/bridge.ts';
import type { Host, LayoutWindow, MainWindow, PAPER_NAMES, PdfSettings, PrintPaper } from '../host.ts';
import { withTempFile } from './tempFile.ts';

type LayoutHost = Pick<Host, 'createLayoutWindow' | 'folder'>;

const MM_PER_INCH = 25.4;
const MM_PX = 96 / MM_PER_INCH;
/** The logo comes from the server, and a bill made offline must not wait for a server that does not answer. */
const IMAGES_LIMIT_MS = 4000;
/** The spooler may still be reading the page when the print is answered. */
const LINGER_MS = 500;

const clamp = (value: number, least: number, most: number) => Math.min(most, Math.max(least, value));

function failure(error: unknown, fallback: string) {
  return { ok: false, error: (error instanceof Error && error.message) || fallback } as const;
}

/** Loads the whole document, but waits only so long for its images. */
async function loadDocument(window: LayoutWindow, path: string): Promise<void> {
  const parsed = Promise.withResolvers<void>();
  const loaded = window.loadFile(path, parsed.resolve);
  await Promise.race([loaded, parsed.promise.then(() => pause(IMAGES_LIMIT_MS))]);
  window.stopLoading();
}

async function htmlWindow(host: LayoutHost, html: string, widthMm: number | undefined): Promise<LayoutWindow> {
  const window = host.createLayoutWindow({ width: widthMm ? Math.round(widthMm * MM_PX) : 800, height: 600 });
  const path = join(host.folder('temp'), `mirvo-print-${randomUUID()}.html`);
  try {
    await withTempFile(path, html, async () => {
      await loadDocument(window, path);
      // Indian scripts come from web fonts; printing sooner would print the fallback's glyphs.
      await window.evaluate('document.fonts?.ready.then(() => true)').catch(() => {});
    });
    return window;
  } catch (error) {
    window.destroy();
    throw error;
  }
}

/**
 * A roll is cut right after its content, so the page is made as long as that. The root's own height is measured,
 * not its scroll height, which is never less than the window and would feed blank paper after a short slip.
 */
async function contentHeightMm(window: LayoutWindow): Promise<number> {
  const pixels = await window.evaluate(
    'Math.ceil(Math.max(document.documentElement.offsetHeight, document.body?.scrollHeight ?? 0))',
  );
  return clamp(Math.ceil(Number(pixels) / MM_PX) + 4, 40, 2000);
}

export async function printHtml(host: LayoutHost, html: string, options: HtmlPrintOptions = {}): Promise<PrintOutcome> {
  const { printer, silent, copies, pageWidthMm, pageHeightMm } = options;
  const micrometres = (mm: number) => Math.round(mm * 1000);
  let window: LayoutWindow | undefined;
  try {
    window = await htmlWindow(host, html, pageWidthMm);
    const paper: PrintPaper = pageWidthMm
      ? {
          pageSize: {
            width: micrometres(pageWidthMm),
            height: micrometres(pageHeightMm || (await contentHeightMm(window))),
          },
        }
      : { usePrinterDefaultPageSize: true };
    return await window.print({
      silent: Boolean(silent && printer),
      copies: clamp(Math.trunc(copies || 1), 1, 5),
      ...(printer && { deviceName: printer }),
      ...paper,
    });
  } catch (error) {
    return failure(error, 'print failed');
  } finally {
    void pause(LINGER_MS).then(() => window?.destroy());
  }
}

export async function htmlToPdf(
  host: LayoutHost,
  html: string,
  { pageWidthMm, pageSize = 'A4' }: { pageWidthMm?: number; pageSize?: (typeof PAPER_NAMES)[number] } = {},
): Promise<PdfOutcome> {
  let window: LayoutWindow | undefined;
  try {
    window = await htmlWindow(host, html, pageWidthMm);
    const settings: PdfSettings = pageWidthMm
      ? {
          pageSize: { width: pageWidthMm / MM_PER_INCH, height: (await contentHeightMm(window)) / MM_PER_INCH },
          preferCSSPageSize: false,
        }
      : { pageSize, preferCSSPageSize: true };
    return { ok: true, base64: (await window.toPdf(settings)).toString('base64') };
  } catch (error) {
    return failure(error, 'pdf failed');
  } finally {
    window?.destroy();
  }
}

export async function savePdf(
  host: Pick<Host, 'folder'>,
  window: MainWindow | undefined,
  base64: string,
  fileName?: string,
): Promise<SavePdfOutcome> {
  const offered = join(host.folder('documents'), (fileName || 'mirvo.pdf').replace(/[\\/:*?"<>|]/g, '-'));
  const path = await window?.askSavePath(offered, { name: 'PDF', extensions: ['pdf'] });
  if (!path) return { ok: false };
  await writeFile(path, Buffer.from(base64, 'base64'));
  return { ok: true, path };
}
