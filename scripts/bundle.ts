import { basename } from 'node:path';
import { build } from 'vite';

/** Bundles a script with all that it imports into one CommonJS file: a sandboxed bridge script can load no other. */
export async function bundle(entry: string, outDir: string): Promise<void> {
  await build({
    configFile: false,
    logLevel: 'warn',
    ssr: { noExternal: true },
    build: {
      ssr: entry,
      outDir,
      emptyOutDir: false,
      rolldownOptions: {
        external: ['electron'],
        output: { format: 'cjs', entryFileNames: `${basename(entry, '.ts')}.cjs` },
      },
    },
  });
}
