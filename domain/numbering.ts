export interface BillNumberParts {
  prefix?: string | null;
  series: string;
  fyCode: string;
  serial: number;
  pad?: number;
}

/** GST allows an invoice number at most 16 characters: letters, digits, "/" and "-". */
const MAX_LENGTH = 16;

function joinParts(parts: (string | null | undefined)[]): string {
  return parts
    .filter(Boolean)
    .join('/')
    .toUpperCase()
    .replace(/[^A-Z0-9/-]/g, '');
}

/** MF/C2/26-27/0001, or the short C2/26-27/1 when that would be too long. */
export function composeBillNumber({ prefix, series, fyCode, serial, pad = 4 }: BillNumberParts): string {
  const full = joinParts([prefix, series, fyCode, String(serial).padStart(pad, '0')]);
  return full.length <= MAX_LENGTH ? full : joinParts([series, fyCode, String(serial)]).slice(0, MAX_LENGTH);
}
