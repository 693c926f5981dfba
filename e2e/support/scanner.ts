import { readFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import type { Locator, Page } from '@playwright/test';
import { prepareZXingModule, readBarcodes } from 'zxing-wasm/reader';

const wasm = readFileSync(fileURLToPath(import.meta.resolve('zxing-wasm/reader/zxing_reader.wasm')));
prepareZXingModule({ overrides: { wasmBinary: new Uint8Array(wasm).buffer } });

/** What an independent decoder reads on a page, or on one part of it. */
export async function scan(paper: Page | Locator): Promise<string[]> {
  const picture = await ('goto' in paper ? paper.screenshot({ fullPage: true }) : paper.screenshot());
  const symbols = await readBarcodes(picture, { formats: ['Code128', 'QRCode'] });
  return symbols.map((symbol) => symbol.text);
}
