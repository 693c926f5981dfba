const CODE128_TO_C = 99;
const CODE128_TO_B = 100;
const CODE128_START_B = 104;
const CODE128_START_C = 105;
const CODE128_STOP = '1100011101011';
const QUIET_ZONE_MODULES = 10;

/** The modules of the values 0 to 106 in ISO/IEC 15417, 1 for a bar and 0 for a space. */
const CODE128_PATTERNS = `
  11011001100 11001101100 11001100110 10010011000 10010001100 10001001100 10011001000 10011000100
  10001100100 11001001000 11001000100 11000100100 10110011100 10011011100 10011001110 10111001100
  10011101100 10011100110 11001110010 11001011100 11001001110 11011100100 11001110100 11101101110
  11101001100 11100101100 11100100110 11101100100 11100110100 11100110010 11011011000 11011000110
  11000110110 10100011000 10001011000 10001000110 10110001000 10001101000 10001100010 11010001000
  11000101000 11000100010 10110111000 10110001110 10001101110 10111011000 10111000110 10001110110
  11101110110 11010001110 11000101110 11011101000 11011100010 11011101110 11101011000 11101000110
  11100010110 11101101000 11101100010 11100011010 11101111010 11001000010 11110001010 10100110000
  10100001100 10010110000 10010000110 10000101100 10000100110 10110010000 10110000100 10011010000
  10011000010 10000110100 10000110010 11000010010 11001010000 11110111010 11000010100 10001111010
  10100111100 10010111100 10010011110 10111100100 10011110100 10011110010 11110100100 11110010100
  11110010010 11011011110 11011110110 11110110110 10101111000 10100011110 10001011110 10111101000
  10111100010 11110101000 11110100010 10111011110 10111101110 11101011110 11110101110 11010000100
  11010010000 11010011100 11000111010`
  .trim()
  .split(/\s+/);

function countDigitsAt(text: string, position: number): number {
  return text.slice(position).search(/\D|$/);
}

/** Code set C packs two digits into a symbol, which pays for the switch only on a long run of whole pairs. */
function digitPairsAt(text: string, position: number, atLeast: number): boolean {
  const digits = countDigitsAt(text, position);
  return digits >= atLeast && digits % 2 === 0;
}

/** The symbol values from the start symbol on, or null when the text holds a character that code set B lacks. */
export function code128Symbols(text: string): number[] | null {
  let inSetC = digitPairsAt(text, 0, 4);
  const symbols = [inSetC ? CODE128_START_C : CODE128_START_B];
  let position = 0;
  while (position < text.length) {
    if (inSetC ? countDigitsAt(text, position) < 2 : digitPairsAt(text, position, 6)) {
      inSetC = !inSetC;
      symbols.push(inSetC ? CODE128_TO_C : CODE128_TO_B);
    } else if (inSetC) {
      symbols.push(Number(text.slice(position, position + 2)));
      position += 2;
    } else {
      const code = text.charCodeAt(position);
      if (code < 32 || code > 127) return null;
      symbols.push(code - 32);
      position += 1;
    }
  }
  return symbols;
}

function code128Checksum(symbols: number[]): number {
  return symbols.reduce((sum, value, position) => sum + value * Math.max(position, 1), 0) % 103;
}

/** The whole barcode as modules, without its quiet zones; null for an empty text or one that cannot be encoded. */
export function encodeCode128(text: string): string | null {
  const value = text.trim();
  const symbols = value ? code128Symbols(value) : null;
  if (!symbols) return null;
  return [...symbols, code128Checksum(symbols)].map((symbol) => CODE128_PATTERNS[symbol]).join('') + CODE128_STOP;
}

const XML_ENTITIES: Record<string, string> = { '<': '&lt;', '>': '&gt;', '&': '&amp;', "'": '&apos;', '"': '&quot;' };

function escapeXml(text: string): string {
  return text.replace(/[<>&'"]/g, (character) => XML_ENTITIES[character] ?? character);
}

/** The barcode as an SVG image with its quiet zones, or the empty text when there is nothing to encode. */
export function barcodeSvg(
  text: string | null | undefined,
  width: number,
  barHeight: number,
  showText = true,
  fontSize = 11,
): string {
  const value = text?.trim() ?? '';
  const modules = encodeCode128(value);
  if (!modules) return '';

  const moduleWidth = width / (modules.length + 2 * QUIET_ZONE_MODULES);
  const span = (count: number) => (count * moduleWidth).toFixed(2);
  const bars = Array.from(
    modules.matchAll(/1+/g),
    (run) =>
      `<rect x="${span(QUIET_ZONE_MODULES + run.index)}" y="0" width="${span(run[0].length)}" height="${barHeight}"/>`,
  );
  const height = showText ? barHeight + fontSize + 4 : barHeight;
  const textLine =
    `<text x="${(width / 2).toFixed(2)}" y="${height - 2}" text-anchor="middle" font-family="monospace" ` +
    `font-size="${fontSize}" fill="#000">${escapeXml(value)}</text>`;

  return (
    `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}" ` +
    `shape-rendering="crispEdges"><rect width="${width}" height="${height}" fill="#fff"/>` +
    `<g fill="#000">${bars.join('')}</g>${showText ? textLine : ''}</svg>`
  );
}
