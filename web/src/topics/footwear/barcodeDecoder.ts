import { prepareZXingModule, purgeZXingModule, readBarcodes, type ReaderOptions } from 'zxing-wasm/reader';
import readerUrl from 'zxing-wasm/reader/zxing_reader.wasm?url';

export interface BarcodeDecoder {
  /** The pause between two attempts. */
  frameGapMs: number;
  decode: (video: HTMLVideoElement) => Promise<string | null>;
}

const MAX_DECODE_WIDTH = 1280;
const READER: ReaderOptions = {
  formats: ['Code128', 'Code39', 'EAN13', 'EAN8', 'UPCA', 'ITF', 'QRCode', 'DataMatrix'],
  tryHarder: true,
  maxNumberOfSymbols: 1,
  textMode: 'Plain',
};
/** The other formats have a weak check digit or none, so a blurred frame can read as another valid code. */
const SELF_CHECKING: readonly string[] = ['Code128', 'QRCode', 'DataMatrix'];
// The reader would fetch itself from a public address, which a shop without internet cannot reach.
const OVERRIDES = { locateFile: () => readerUrl };

/** Fetches and compiles the reader. After a failure the next call tries again. */
export async function prepareReader(): Promise<void> {
  try {
    await prepareZXingModule({ overrides: OVERRIDES, fireImmediately: true });
  } catch (error) {
    purgeZXingModule();
    throw error;
  }
}

export function createBarcodeDecoder(): BarcodeDecoder {
  const canvas = document.createElement('canvas');
  const context = canvas.getContext('2d', { willReadFrequently: true });
  let candidate: string | null = null;

  async function decode(video: HTMLVideoElement): Promise<string | null> {
    if (!context || !video.videoWidth || !video.videoHeight) return null;
    const scale = Math.min(1, MAX_DECODE_WIDTH / video.videoWidth);
    const width = Math.round(video.videoWidth * scale);
    const height = Math.round(video.videoHeight * scale);
    if (canvas.width !== width || canvas.height !== height) Object.assign(canvas, { width, height });
    context.drawImage(video, 0, 0, width, height);

    const [read] = await readBarcodes(context.getImageData(0, 0, width, height), READER);
    if (!read?.text) return null;
    // A UPC-A code is reported with a leading 0, but the box shows and a gun types its twelve digits.
    const text = read.symbology === 'EANUPC' ? read.text.replace(/^0(?=\d{12}$)/, '') : read.text;
    const confirmed = SELF_CHECKING.includes(read.format) || text === candidate;
    candidate = confirmed ? null : text;
    return confirmed ? text : null;
  }

  return { frameGapMs: 120, decode };
}
