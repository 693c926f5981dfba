import { encode } from 'uqr';

const BORDER_MODULES = 2;
const UPI_TEXT_LIMIT = 40;

export function qrSvg(text: string, sizeMm = 28): string {
  const { data, size } = encode(text, { ecc: 'M', border: 0 });
  const path = data.flatMap((modules, row) => modules.map((dark, column) => (dark ? `M${column} ${row}h1v1h-1z` : '')));
  const corner = -BORDER_MODULES;
  const side = size + 2 * BORDER_MODULES;
  return (
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="${corner} ${corner} ${side} ${side}" ` +
    `width="${sizeMm}mm" height="${sizeMm}mm" shape-rendering="crispEdges">` +
    `<rect x="${corner}" y="${corner}" width="${side}" height="${side}" fill="#fff"/>` +
    `<path d="${path.join('')}" fill="#000"/></svg>`
  );
}

/** The symbol as an address for an image on screen. */
export function qrImageDataUrl(text: string): string {
  return `data:image/svg+xml;utf8,${encodeURIComponent(qrSvg(text, 40))}`;
}

/** Cuts between whole characters: half of an emoji cannot be percent-encoded. */
function upiText(text: string): string {
  return encodeURIComponent(Array.from(text).slice(0, UPI_TEXT_LIMIT).join('').toWellFormed());
}

/** The link that opens a UPI app ready to pay; null without an id or with nothing to pay. */
export function upiPayLink(
  upiId: string | null | undefined,
  payeeName: string,
  paise: number,
  note?: string | null,
): string | null {
  const id = upiId?.trim();
  if (!id || paise <= 0) return null;
  const link = `upi://pay?pa=${encodeURIComponent(id)}&pn=${upiText(payeeName)}&am=${(paise / 100).toFixed(2)}&cu=INR`;
  return note ? `${link}&tn=${upiText(note)}` : link;
}
