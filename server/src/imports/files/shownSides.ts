interface Part {
  name: string;
  xml: string;
}

const ENTITIES: Record<string, string> = { quot: '"', apos: "'", lt: '<', gt: '>', amp: '&', '#34': '"', '#39': "'" };
const attribute = (tag: string, name: string) =>
  new RegExp(`\\s${name}\\s*=\\s*(?:"([^"]*)"|'([^']*)')`)
    .exec(tag)
    ?.slice(1)
    .find((value) => value !== undefined)
    ?.replace(/&(#?\w+);/g, (whole, entity: string) => ENTITIES[entity] ?? whole);

/** What a number format writes around its figures, for which spaces stand. */
const wordsOf = (section: string) =>
  section.replace(
    /"([^"]*)"|\\(.)|\[\$([^\]-]*)[^\]]*\]|./gs,
    (_code, quoted?: string, escaped?: string, currency?: string) => quoted ?? escaped ?? currency ?? ' ',
  );
const sideOf = (section = '') => /\b([dc]r)\b/i.exec(wordsOf(section))?.[1];

const COMPARE: Record<string, (value: number, limit: number) => boolean> = {
  '<': (value, limit) => value < limit,
  '<=': (value, limit) => value <= limit,
  '>': (value, limit) => value > limit,
  '>=': (value, limit) => value >= limit,
  '=': (value, limit) => value === limit,
  '<>': (value, limit) => value !== limit,
};

/** A format has sections for amounts above, below and at 0, unless they name conditions of their own. */
function sectionFor(format: string, value: number): string | undefined {
  const sections = format.match(/(?:"[^"]*"|\\.|[^;"\\])+/g) ?? [];
  const conditions = sections.map((section) => /\[([<>=]+)(-?[\d.]+)\]/.exec(section));
  if (conditions.some(Boolean))
    return sections.find((_, index) => {
      const [, sign = '', limit] = conditions[index] ?? [];
      return COMPARE[sign]?.(value, Number(limit)) ?? true;
    });
  return (value < 0 ? sections[1] : value === 0 ? sections[2] : undefined) ?? sections[0];
}

/** The formats that write "Dr" or "Cr", by the number under which cells name them. */
function sidedFormats(styles: string): Map<string, string> {
  const formats = new Map(
    Array.from(styles.matchAll(/<(?:\w+:)?numFmt\s[^<>]*>/g), ([tag]) => [
      attribute(tag, 'numFmtId'),
      attribute(tag, 'formatCode') ?? '',
    ]),
  );
  const [, cellStyles = ''] = styles.split(/<\/?(?:\w+:)?cellXfs(?=[\s>])/);
  const used = Array.from(cellStyles.matchAll(/<(?:\w+:)?xf[\s/>][^>]*>?/g), ([tag], index) => {
    const format = formats.get(attribute(tag, 'numFmtId')) ?? '';
    return [String(index), format] as const;
  });
  return new Map(used.filter(([, format]) => sideOf(format)));
}

/** A cell with its content. It ends before the next one, so that a file of cells that never end is read in one pass. */
const CELL = /<(?:\w+:)?c(\s[^<>]*[^/<>])>((?:(?!<(?:\w+:)?c[\s>]).)*?)<\/(?:\w+:)?c>/gs;

/**
 * Accounting programs write a balance as a plain number, and have its cell's format add the "Dr" or "Cr" that a person
 * sees. Such a cell becomes the text that it shows, as the number alone would lose its side.
 */
export function withShownSides(parts: readonly Part[]): Part[] {
  const formats = sidedFormats(parts.find(({ name }) => name.endsWith('styles.xml'))?.xml ?? '');
  if (formats.size === 0) return [...parts];
  const shown = (cell: string, attributes: string, content: string) => {
    const format = formats.get(attribute(attributes, 's') ?? '');
    const [, figure] = /<(?:\w+:)?v>([^<]+)</.exec(content) ?? [];
    if (!format || !figure || (attribute(attributes, 't') ?? 'n') !== 'n') return cell;
    const side = sideOf(sectionFor(format, Number(figure)));
    if (!side) return cell;
    const text = `${Number(Number(figure).toPrecision(15))} ${side}`;
    return cell.replace(attributes, `${attributes.replace(/\st\s*=\s*["']n["']/, '')} t="str"`).replace(figure, text);
  };
  return parts.map(({ name, xml }) => ({
    name,
    xml: name.includes('worksheets/') ? xml.replace(CELL, shown) : xml,
  }));
}
