import { inflateSync } from 'node:zlib';

const millimetres = (points: string) => Math.round((Number(points) / 72) * 25.4);

/**
 * The width and height of each page of a PDF made by Chromium, and the letters that its fonts have glyphs for. A
 * letter that no font could draw prints as a box, and is missing from them.
 */
export function readPdf(bytes: Buffer): { pages: number[][]; letters: string } {
  const text = bytes.toString('latin1');
  const pages = [...text.matchAll(/\/MediaBox \[0 0 ([\d.]+) ([\d.]+)/g)].map((box) => box.slice(1).map(millimetres));
  const glyphMaps = [...text.matchAll(/\/FlateDecode[^>]*>> stream\n(.*?)\nendstream/gs)]
    .map(([, stream = '']) => inflateSync(Buffer.from(stream, 'latin1')).toString('latin1'))
    .filter((stream) => stream.includes('begincmap'));
  const codes = [...glyphMaps.join('').matchAll(/<(\w{4})>$/gm)].map(([, hex = '']) => parseInt(hex, 16));
  return { pages, letters: String.fromCharCode(...codes) };
}
