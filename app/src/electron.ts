import type { IpcMainEvent, IpcMainInvokeEvent, WebContents } from 'electron';
import * as electron from 'electron';
import type { Transport } from './bridge.ts';
import type { Host, HostEvent, LayoutWindow, MainWindow, MainWindowOptions, Sender } from './host.ts';

const SANDBOXED = { sandbox: true, contextIsolation: true, nodeIntegration: false };

function senderOf({ sender, senderFrame }: IpcMainEvent | IpcMainInvokeEvent): Sender {
  return { windowId: sender.id, isTopFrame: senderFrame?.parent === null, url: senderFrame?.url ?? '' };
}

function askerOf(contents: WebContents | null, details: { isMainFrame: boolean; requestingUrl?: string }): Sender {
  return { windowId: contents?.id, isTopFrame: details.isMainFrame, url: details.requestingUrl ?? '' };
}

function guardNavigation(page: WebContents, isAllowed: (url: string) => boolean): void {
  const guard = (event: { url: string; preventDefault(): void }) => {
    if (!isAllowed(event.url)) event.preventDefault();
  };
  page.on('will-navigate', guard).on('will-redirect', guard);
}

function createMainWindow({ bridgeScript, ...options }: MainWindowOptions): MainWindow {
  const webPreferences = { ...SANDBOXED, preload: bridgeScript, spellcheck: false };
  const window = new electron.BrowserWindow({ ...options, webPreferences });
  const page = window.webContents;
  return {
    id: page.id,
    load: (url) => window.loadURL(url),
    maximize: () => window.maximize(),
    isMaximized: () => window.isMaximized(),
    normalBounds: () => window.getNormalBounds(),
    isMinimized: () => window.isMinimized(),
    restore: () => window.restore(),
    focus: () => window.focus(),
    push: (channel) => page.send(channel),
    onClose: (listener) => void window.on('close', listener),
    guardNewWindows(isAllowed) {
      const overrideBrowserWindowOptions = { autoHideMenuBar: true, icon: options.icon, webPreferences: SANDBOXED };
      page.setWindowOpenHandler(({ url }) =>
        isAllowed(url) ? { action: 'allow', overrideBrowserWindowOptions } : { action: 'deny' },
      );
      page.on('did-create-window', ({ webContents }) => {
        webContents.setWindowOpenHandler(() => ({ action: 'deny' }));
        guardNavigation(webContents, () => false);
      });
    },
    guardNavigation: (isAllowed) => guardNavigation(page, isAllowed),
    printers: async () =>
      (await page.getPrintersAsync()).map(({ name, options: traits }) => ({
        name,
        isDefault: Object.entries(traits).some(([key, value]) => key.endsWith('is-default') && value === 'true'),
      })),
    async askSavePath(defaultPath, fileType) {
      const choice = await electron.dialog.showSaveDialog(window, { defaultPath, filters: [fileType] });
      return choice.canceled ? null : choice.filePath;
    },
  };
}

function createLayoutWindow(size: { width: number; height: number }): LayoutWindow {
  const window = new electron.BrowserWindow({ ...size, show: false, useContentSize: true, webPreferences: SANDBOXED });
  const page = window.webContents;
  return {
    loadFile(path, onParsed) {
      page.once('dom-ready', onParsed);
      return window.loadFile(path);
    },
    stopLoading: () => page.stop(),
    evaluate: (expression) => page.executeJavaScript(expression),
    print: (settings) =>
      new Promise((resolve) => {
        page.print({ ...settings, printBackground: true, margins: { marginType: 'none' } }, (ok, error) =>
          resolve(ok ? { ok } : { ok, error }),
        );
      }),
    toPdf: (settings) =>
      page.printToPDF({ ...settings, printBackground: true, margins: { top: 0, right: 0, bottom: 0, left: 0 } }),
    destroy() {
      if (!window.isDestroyed()) window.destroy();
    },
  };
}

/** The main process's side of Electron. */
export function electronHost(): Host {
  const { app, ipcMain, safeStorage } = electron;
  const subscribe: Record<HostEvent, (listener: () => void) => unknown> = {
    secondInstance: (listener) => app.on('second-instance', listener),
    allWindowsClosed: (listener) => app.on('window-all-closed', listener),
    lockScreen: (listener) => electron.powerMonitor.on('lock-screen', listener),
    suspend: (listener) => electron.powerMonitor.on('suspend', listener),
  };
  return {
    platform: process.platform,
    isPackaged: app.isPackaged,
    isStorePackage: Boolean(process.windowsStore),
    folder: (name) => app.getPath(name),
    setAppUserModelId: (id) => app.setAppUserModelId(id),
    setLocale: (tag) => app.commandLine.appendSwitch('lang', tag),
    takeSingleInstanceLock: () => app.requestSingleInstanceLock(),
    whenReady: () => app.whenReady(),
    quit: () => app.quit(),
    on: (event, listener) => void subscribe[event](listener),
    removeMenu: () => electron.Menu.setApplicationMenu(null),
    openInBrowser: (url) => electron.shell.openExternal(url),
    encryption: {
      isAvailable: () => safeStorage.isEncryptionAvailable(),
      encrypt: (text) => safeStorage.encryptString(text),
      decrypt: (bytes) => safeStorage.decryptString(bytes),
    },
    serve: (channel, handler) => ipcMain.handle(channel, (event, ...args) => handler(senderOf(event), args)),
    serveBlocking(channel, handler) {
      ipcMain.on(channel, (event) => {
        event.returnValue = handler(senderOf(event));
      });
    },
    filterPermissions(isGranted) {
      const session = electron.session.defaultSession;
      session.setPermissionRequestHandler((contents, permission, answer, details) => {
        const mediaTypes = ('mediaTypes' in details && details.mediaTypes) || [];
        answer(isGranted({ sender: askerOf(contents, details), permission, mediaTypes }));
      });
      session.setPermissionCheckHandler((contents, permission, _origin, details) => {
        const mediaTypes = details.mediaType ? [details.mediaType] : [];
        return isGranted({ sender: askerOf(contents, details), permission, mediaTypes });
      });
    },
    createMainWindow,
    createLayoutWindow,
  };
}

/** The bridge script's side of Electron. */
export const electronTransport: Transport = {
  request: (channel, args) => electron.ipcRenderer.invoke(channel, ...args),
  requestBlocking: (channel) => electron.ipcRenderer.sendSync(channel),
  listen(channel, listener) {
    electron.ipcRenderer.on(channel, listener);
    return () => void electron.ipcRenderer.removeListener(channel, listener);
  },
};

export function exposeToPage(name: string, value: object): void {
  electron.contextBridge.exposeInMainWorld(name, value);
}
