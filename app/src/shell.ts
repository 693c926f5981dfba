/*
 * Starts the desktop application on top of a `Host`, which supplies the platform's functions. The
 * order matters: the single-instance lock comes first, then the request handlers, then the window
 * with its guards, and the page is loaded last. The handlers share the `window` variable, which is
 * undefined until the window is created and again after it closes, so they read it anew at each
 * use. Window bounds are loaded at creation and saved at closing.
 */
import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
import { IDLE_EVENT } from './bridge.ts';
import { isCustomerDisplay, isHarmless, isOwnPage, isOwnSender, isWebAddress } from './guards.ts';
import type { Host, MainWindow, Sender } from './host.ts';
import { serveRequests } from './requests.ts';
import { loadState, saveState } from './windowState.ts';

export const APP_ID = 'in.brenvik.mirvo.desktop';

export interface ShellSettings {
  /** Holds `renderer` (the page), `build` (the icon) and `dist` (the scripts). */
  appFolder: string;
  devUrl?: string;
}

/** Runs the main process, and resolves when the page has loaded. */
export async function startShell(host: Host, { appFolder, devUrl }: ShellSettings): Promise<void> {
  // A packaged application ignores `devUrl` and loads the built page.
  const DEV_URL = host.isPackaged ? undefined : devUrl;
  const RENDERER = pathToFileURL(join(appFolder, 'renderer', 'index.html')).href;
  const pageUrl = DEV_URL || RENDERER;
  let window: MainWindow | undefined;
  const isOwn = (sender: Sender) => isOwnSender(sender, window?.id, pageUrl);
  const openExternal = (url: string) => {
    // An address that does not pass the check is dropped without a word, and so is a browser that
    // fails to open.
    if (isWebAddress(url)) host.openInBrowser(url).catch(() => {});
  };

  if (host.platform === 'win32') host.setAppUserModelId(APP_ID);
  // Date fields follow the browser's language, and papers read day first.
  host.setLocale('en-IN');
  // A second start ends here, before any store is created. The offline stores rely on this, since
  // they keep parsed files in memory and assume that no other process writes them.
  if (!host.takeSingleInstanceLock()) return host.quit();
  host.on('secondInstance', () => {
    if (window?.isMinimized()) window.restore();
    window?.focus();
  });
  host.on('allWindowsClosed', () => host.quit());
  // Registered before the page loads, so its first request already finds a handler.
  serveRequests(host, { isOwn, openExternal, window: () => window });

  await host.whenReady();
  host.filterPermissions((request) => isOwn(request.sender) && isHarmless(request));
  if (!DEV_URL || host.isStorePackage) host.removeMenu();
  window = createWindow(host, appFolder);
  window.onClose(() => (window = undefined));
  // Makes a guard from a check: an allowed address stays in the application, while any other is
  // handed to `openExternal` and refused with false.
  const orOutside = (isAllowed: (url: string, pageUrl: string) => boolean) => (url: string) => {
    if (isAllowed(url, pageUrl)) return true;
    openExternal(url);
    return false;
  };
  window.guardNewWindows(orOutside(isCustomerDisplay));
  window.guardNavigation(orOutside(isOwnPage));
  host.on('lockScreen', () => window?.push(IDLE_EVENT));
  host.on('suspend', () => window?.push(IDLE_EVENT));
  await window.load(pageUrl);
}

function createWindow(host: Host, appFolder: string): MainWindow {
  const userDir = host.folder('userData');
  // `maximized` is split off because it is applied by a call after creation, not passed as an
  // option. Without a readable state file the bounds are 1366 by 800 with no position.
  const { maximized, ...bounds } = loadState(userDir);
  const window = host.createMainWindow({
    ...bounds,
    minWidth: 1024,
    minHeight: 640,
    backgroundColor: '#FAF6F1',
    title: 'Mirvo',
    icon: join(appFolder, 'build', 'icon.png'),
    bridgeScript: join(appFolder, 'dist', 'preload.cjs'),
  });
  if (maximized) window.maximize();
  window.onClose(() => saveState(userDir, { ...window.normalBounds(), maximized: window.isMaximized() }));
  return window;
}
