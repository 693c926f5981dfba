import { existsSync, readFileSync } from 'node:fs';
import react from '@vitejs/plugin-react';
import { defineConfig, type Plugin } from 'vite';
import { VitePWA } from 'vite-plugin-pwa';

const localServer = `http://127.0.0.1:${process.env.MIRVO_PORT ?? 4320}`;
const CATALOGUE_TEXT = /[\\/]locales[\\/].+\.json\?raw$/;
const PUSH_WORKER = 'push-sw.js';

/** The catalogues are built in as JSON text, which the minifier leaves alone: this drops its indentation. */
const compactCatalogues: Plugin = {
  name: 'compact-catalogues',
  apply: 'build',
  enforce: 'pre',
  load: {
    filter: { id: CATALOGUE_TEXT },
    handler(id) {
      const compact = JSON.stringify(JSON.parse(readFileSync(id.replace('?raw', ''), 'utf8')));
      return { code: `export default ${JSON.stringify(compact)}`, moduleType: 'js' };
    },
  },
};

/** Without a list of what each page imports, nothing is there to preload. */
const plainImports: Plugin = {
  name: 'plain-imports',
  apply: 'build',
  enforce: 'pre',
  load: {
    filter: { id: /vite\/preload-helper\.js$/ },
    handler: () => 'export const __vitePreload = (load) => load();',
  },
};

/**
 * Chromium compiles a script with this first line while it loads it, on another thread. Otherwise the page's own
 * thread stops for each of the two thousand functions that a start calls.
 */
const compileEagerly: Plugin = {
  name: 'compile-eagerly',
  generateBundle: {
    order: 'post',
    handler(_, bundle) {
      for (const file of Object.values(bundle)) {
        if (file.type !== 'chunk' || !['index', 'libraries', 'counter'].includes(file.name)) continue;
        file.code = `//# allFunctionsCalledOnLoad\n${file.code}`;
      }
    },
  },
};

const installable = VitePWA({
  // The page registers the worker itself, because the desktop's file:// page cannot have one.
  injectRegister: false,
  manifest: {
    name: 'Mirvo',
    short_name: 'Mirvo',
    description: 'Footwear shop billing and stock',
    display: 'standalone',
    theme_color: '#6B3E26',
    background_color: '#FAF6F1',
    icons: [
      { src: 'icon-192.png', sizes: '192x192', type: 'image/png' },
      { src: 'icon-512.png', sizes: '512x512', type: 'image/png' },
      { src: 'icon-maskable-512.png', sizes: '512x512', type: 'image/png', purpose: 'maskable' },
    ],
  },
  workbox: {
    globPatterns: ['**/*.{html,js,css,svg,png,woff2,wasm}'],
    maximumFileSizeToCacheInBytes: 8 * 1024 * 1024,
    // Only the page's own address is answered from the cache; a link to /api must reach the server.
    navigateFallbackDenylist: [/^\/(?!(index\.html)?(\?|$))/],
    importScripts: existsSync(new URL(`public/${PUSH_WORKER}`, import.meta.url)) ? [PUSH_WORKER] : [],
    clientsClaim: true,
  },
});

export default defineConfig({
  // Relative, because the desktop shell loads the page from file://.
  base: './',
  envPrefix: 'MIRVO_DEFAULT_SERVER',
  plugins: [react(), compactCatalogues, plainImports, compileEagerly, installable],
  server: { proxy: { '/api': localServer, '/ws': { target: localServer, ws: true } } },
  build: {
    outDir: '../app/renderer',
    emptyOutDir: true,
    reportCompressedSize: false,
    // A list of what each page imports, and of its styles, would be a good part of the first script.
    modulePreload: false,
    cssCodeSplit: false,
    chunkSizeWarningLimit: 4096,
    rolldownOptions: {
      output: {
        codeSplitting: {
          groups: [
            // With the list of them all, for which the start would otherwise import each by name.
            {
              name: 'catalogues',
              test: /[\\/]locales[\\/].+\.json\?raw$|[\\/]platform[\\/]catalogue\.ts$/,
              priority: 3,
            },
            // Compiled beside the start's own script, on another thread.
            { name: 'libraries', test: /[\\/]node_modules[\\/]/, tags: ['$initial'], priority: 3 },
            { name: 'start', tags: ['$initial'], priority: 2 },
            // With all that they import, which would otherwise be some ninety small files to fetch at each start.
            { name: 'counter', test: /NewBillPage\.tsx$/, priority: 1 },
            { name: 'laterDialogs', test: /LaterDialog\.tsx$/, priority: 0 },
          ],
        },
      },
    },
  },
});
