import { refusal } from '#core/refusal.ts';

/** Excel writes UTF-16 for "Unicode text", and the Windows code page for a plain "CSV". */
function decode(bytes: Buffer): string {
  if (bytes[0] === 0xff && bytes[1] === 0xfe) return new TextDecoder('utf-16le').decode(bytes);
  if (bytes.includes(0)) throw refusal('IMPORT_FILE_TYPE');
  try {
    return new TextDecoder('utf-8', { fatal: true }).decode(bytes);
  } catch {
    return new TextDecoder('windows-1252').decode(bytes);
  }
}

/** The mark that is most frequent outside quotes near the top of the file. */
function separatorOf(text: string): string {
  const top = text.slice(0, 4000).replace(/"[^"]*"/g, '');
  return [',', ';', '\t'].reduce((best, mark) => (top.split(mark).length > top.split(best).length ? mark : best));
}

function closingQuote(text: string, opening: number): number {
  let at = text.indexOf('"', opening + 1);
  while (at >= 0 && text[at + 1] === '"') at = text.indexOf('"', at + 2);
  if (at < 0) throw refusal('IMPORT_FILE_UNREADABLE');
  return at;
}

/** A quote counts only at the start of a cell, so that `Boot 6"` reads as it stands. */
export function* readCsv(bytes: Buffer): Generator<string[]> {
  const text = decode(bytes);
  const separator = separatorOf(text);
  const restOfCell = new RegExp(`([^${separator}\\r\\n]*)(${separator}|\\r\\n?|\\n|$)`, 'y');
  let cells: string[] = [];
  while (restOfCell.lastIndex < text.length || cells.length > 0) {
    const start = restOfCell.lastIndex;
    let quoted = '';
    if (text[start] === '"') {
      const end = closingQuote(text, start);
      quoted = text.slice(start + 1, end).replaceAll('""', '"');
      restOfCell.lastIndex = end + 1;
    }
    const [, plain = '', ending] = restOfCell.exec(text) ?? [];
    cells.push(quoted + plain);
    if (ending === separator) continue;
    yield cells;
    cells = [];
  }
}
