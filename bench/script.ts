import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { gzipSync } from 'node:zlib';
import type { Figure } from './figures.ts';

const ASSETS = join(import.meta.dirname, '../app/renderer/assets');
const ROOTS = /^(index|counter)-.+\.js$/;
/** `import(...)` does not match: the screen shows without waiting for those. */
const STATIC_IMPORT = /(?:from|import)\s*["']\.\/([^"']+\.js)["']/g;

/** The entry script, the new-bill screen's, and all that they import, apart from the message catalogues. */
export function measureScript(): Figure[] {
  const needed = new Set(readdirSync(ASSETS).filter((name) => ROOTS.test(name)));
  let bytes = 0;
  for (const name of needed) {
    const code = readFileSync(join(ASSETS, name), 'utf8');
    bytes += gzipSync(code).length;
    for (const [, imported = ''] of code.matchAll(STATIC_IMPORT)) {
      if (!imported.startsWith('catalogues-')) needed.add(imported);
    }
  }
  const what = 'Script to show the new-bill screen, gzipped';
  return [{ what, value: bytes / 1024, aim: 300, unit: 'KiB', detail: `${needed.size} files` }];
}
