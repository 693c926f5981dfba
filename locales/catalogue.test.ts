import { readdirSync, readFileSync } from 'node:fs';
import { basename, join } from 'node:path';
import { describe, expect, it } from 'vitest';

const SCRIPTS: Record<string, string> = { en: 'Latin', hi: 'Devanagari', bn: 'Bengali', ta: 'Tamil', ml: 'Malayalam' };

const languages = readdirSync(import.meta.dirname, { withFileTypes: true })
  .filter((entry) => entry.isDirectory())
  .map((entry) => entry.name);

/** An item of a list is keyed by its position, so lists of different lengths show as different keys. */
function leaves(node: unknown, key: string): [string, unknown][] {
  if (Array.isArray(node)) return node.flatMap((item, index) => leaves(item, `${key}[${index}]`));
  if (typeof node !== 'object' || node === null) return [[key, node]];
  return Object.entries(node).flatMap(([name, child]) => leaves(child, `${key}.${name}`));
}

function readCatalogue(language: string) {
  const folder = join(import.meta.dirname, language);
  const files = readdirSync(folder).toSorted();
  const entries = files.flatMap((file) =>
    leaves(JSON.parse(readFileSync(join(folder, file), 'utf8')), basename(file, '.json')),
  );
  return { files, texts: new Map(entries.map(([key, text]) => [key, typeof text === 'string' ? text : ''])) };
}

const placeholders = (text = '') => new Set(text.match(/\{\{.*?\}\}|\$t\(.*?\)/g));

const english = readCatalogue('en');

describe.each(languages)('the %s catalogue', (language) => {
  const { files, texts } = readCatalogue(language);
  const keysWhere = (isFaulty: (text: string, key: string) => boolean) =>
    [...texts].filter(([key, text]) => isFaulty(text, key)).map(([key]) => key);

  it('has the files, keys and list lengths of English', () => {
    expect(files).toEqual(english.files);
    expect({
      missing: [...english.texts.keys()].filter((key) => !texts.has(key)),
      extra: keysWhere((_text, key) => !english.texts.has(key)),
    }).toEqual({ missing: [], extra: [] });
  });

  it('keeps the placeholders of English', () => {
    const differing = keysWhere((text, key) => {
      const own = placeholders(text);
      const wanted = placeholders(english.texts.get(key));
      // Hindi and Bengali use the singular for zero too, so it may show a count where English writes "1".
      if (key.endsWith('_one') && own.has('{{count}}')) wanted.add('{{count}}');
      return own.size !== wanted.size || [...wanted].some((placeholder) => !own.has(placeholder));
    });
    expect(differing).toEqual([]);
  });

  it('has both forms of every plural', () => {
    const unpaired = keysWhere((_text, key) =>
      ['_one', '_other'].some((form) => !texts.has(key.replace(/_(one|other)$/, form))),
    );
    expect(unpaired).toEqual([]);
  });

  it('has no empty text', () => {
    expect(keysWhere((text) => text.trim() === '')).toEqual([]);
  });

  it("has no text in another language's script", () => {
    expect(SCRIPTS).toHaveProperty(language);
    // Latin serves every language, for words such as GST and UPI.
    const others = Object.values(SCRIPTS).filter((script) => script !== 'Latin' && script !== SCRIPTS[language]);
    const foreign = new RegExp(others.map((script) => `\\p{Script=${script}}`).join('|'), 'u');
    expect(keysWhere((text) => foreign.test(text))).toEqual([]);
  });
});
