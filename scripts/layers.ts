import { posix } from 'node:path';

/** A folder of the client may import from its own rank and from those after it. */
const CLIENT_RANKS = ['frame', 'pages', 'topics', 'ui', 'hands', 'platform'];
const PLATFORM_PACKAGES = ['socket.io-client', 'idb-keyval'];
const BARRELS = ['@mui/material', '@mui/icons-material'];
const ELECTRON_ADAPTER = 'app/src/electron.ts';
const WORKSPACES = ['app', 'domain', 'server', 'web'];

function rankOf(file: string): number {
  const folder = file.split('/')[2] ?? '';
  if (folder.includes('.')) return 0;
  return CLIENT_RANKS.indexOf(folder);
}

function resolve(file: string, source: string): string | null {
  if (source.startsWith('#')) return `${file.split('/')[0]}/src/${source.slice(1)}`;
  if (source.startsWith('@mirvo/')) return source.slice('@mirvo/'.length);
  return source.startsWith('.') ? posix.join(posix.dirname(file), source) : null;
}

function packageProblem(file: string, source: string): string | null {
  if (BARRELS.includes(source)) return `Import from ${source} by path: the barrel is slow.`;
  if (/\.test\.tsx?$/.test(file)) return null;
  if (file.startsWith('domain/') && source !== 'zod' && source !== 'uqr') return 'domain holds pure rules only.';
  if (source === 'electron' && file !== ELECTRON_ADAPTER) return `Only ${ELECTRON_ADAPTER} loads Electron.`;
  if (file.startsWith('web/src/') && !file.startsWith('web/src/platform/') && PLATFORM_PACKAGES.includes(source)) {
    return `Only platform may use ${source}.`;
  }
  return null;
}

function clientProblem(file: string, target: string): string | null {
  if (rankOf(target) < rankOf(file)) return 'Imports run frame → pages → topics → ui → hands → platform → domain.';
  const [from, to] = [file, target].map((path) => /^web\/src\/pages\/([^/]+)/.exec(path)?.[1]);
  return from && to && from !== to ? 'A page module never imports another: move what they share into a topic.' : null;
}

/** Why `file` (a path from the repository's root) may not import `source`, or null when it may. */
export function importProblem(file: string, source: string, typesOnly: boolean): string | null {
  const workspace = file.split('/')[0] ?? '';
  if (!WORKSPACES.includes(workspace)) return null;
  const target = resolve(file, source);
  if (target === null) return typesOnly ? null : packageProblem(file, source);

  if (workspace === 'web' && target.startsWith('domain/api/') && !typesOnly) {
    return 'Use `import type` for domain/api, so that zod stays out of the page; value lists live beside the rules.';
  }
  if (/^domain\/(?!api\/)/.test(file) && target.startsWith('domain/api/') && !typesOnly) {
    return 'Rules take only types from domain/api, because the page loads them.';
  }
  if (target.startsWith('domain/') || target.startsWith('locales/')) return null;
  if (!target.startsWith(`${workspace}/`)) return `${workspace} may import only itself and domain.`;
  return file.startsWith('web/src/') && target.startsWith('web/src/') ? clientProblem(file, target) : null;
}
