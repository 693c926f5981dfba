type Entry = string | string[] | { [name: string]: Entry };
type Texts = ReadonlyMap<string, string | string[]>;

// Every language is in memory as unparsed text, so switching needs no network, and a namespace
// costs nothing until a screen first asks for it in that language.
const MESSAGE_CATALOGUE_FILES = import.meta.glob<string>('../../../locales/*/*.json', {
  eager: true,
  query: '?raw',
  import: 'default',
});

const files = Object.entries(MESSAGE_CATALOGUE_FILES)
  .map(([path, json]) => {
    const [language = '', name = ''] = path
      .replace(/\.json$/, '')
      .split('/')
      .slice(-2);
    return { language, name, namespace: name.startsWith('errors') ? 'errors' : name, json };
  })
  .sort((a, b) => Number(a.name > b.name) - Number(a.name < b.name));

const parsed = new Map<string, Texts>();

function flatten(entry: Entry, key: string): [string, string | string[]][] {
  if (typeof entry === 'string' || Array.isArray(entry)) return [[key, entry]];
  return Object.entries(entry).flatMap(([name, child]) => flatten(child, `${key}.${name}`));
}

function textsOf(language: string, field: 'name' | 'namespace', value: string): Texts {
  const id = `${language}/${field}/${value}`;
  let texts = parsed.get(id);
  if (!texts) {
    const sources = files.filter((file) => file.language === language && file[field] === value);
    texts = new Map(sources.flatMap((file) => flatten(JSON.parse(file.json), file.namespace)));
    parsed.set(id, texts);
  }
  return texts;
}

/** A namespace's texts by whole key. The error files form one namespace, in which the later file wins. */
export const namespaceTexts = (language: string, namespace: string) => textsOf(language, 'namespace', namespace);

/** One file's texts by whole key. */
export const fileTexts = (language: string, name: string) => textsOf(language, 'name', name);
