import type { DesktopBridge } from '@mirvo/domain/bridge.ts';

/** The requests that the page may make of the main process. */
export interface Requests {
  'printers:list': DesktopBridge['listPrinters'];
  'print:html': DesktopBridge['printHtml'];
  'print:raw': DesktopBridge['printRaw'];
  'print:pdf': DesktopBridge['htmlToPdf'];
  'pdf:save': DesktopBridge['savePdf'];
  'shell:open': DesktopBridge['openExternal'];
  'auth:google': DesktopBridge['googleSignIn'];
  'secure:get': DesktopBridge['secureGet'];
  'secure:set': DesktopBridge['secureSet'];
  'session:save': DesktopBridge['session']['save'];
  'offline:put': DesktopBridge['offline']['put'];
  'offline:get': DesktopBridge['offline']['get'];
  'offline:all': DesktopBridge['offline']['all'];
  'offline:del': DesktopBridge['offline']['del'];
}

export type Answer<Channel extends keyof Requests> = Awaited<ReturnType<Requests[Channel]>>;

export const BRIDGE_NAME = 'mirvoDesktop';
export const SESSION_LOAD = 'session:load';
export const IDLE_EVENT = 'app:idle';

/** How messages travel between the bridge script and the main process. */
export interface Transport {
  request<Channel extends keyof Requests>(channel: Channel, args: unknown[]): Promise<Answer<Channel>>;
  requestBlocking(channel: typeof SESSION_LOAD): string | null;
  /** Returns the function that removes the listener again. */
  listen(channel: string, listener: () => void): () => void;
}

export function createBridge(transport: Transport, platform: string, version = '1.0.0'): DesktopBridge {
  const forward =
    <Channel extends keyof Requests>(channel: Channel) =>
    (...args: unknown[]) =>
      transport.request(channel, args);

  return {
    platform,
    version,
    listPrinters: forward('printers:list'),
    printHtml: forward('print:html'),
    printRaw: forward('print:raw'),
    htmlToPdf: forward('print:pdf'),
    savePdf: forward('pdf:save'),
    openExternal: forward('shell:open'),
    googleSignIn: forward('auth:google'),
    secureGet: forward('secure:get'),
    secureSet: forward('secure:set'),
    session: { load: () => transport.requestBlocking(SESSION_LOAD), save: forward('session:save') },
    offline: {
      put: forward('offline:put'),
      get: forward('offline:get'),
      all: forward('offline:all'),
      del: forward('offline:del'),
    },
    // The wrapper keeps the host's event object, which reaches the main process, away from the page.
    onIdle: (callback) => transport.listen(IDLE_EVENT, () => callback()),
  };
}
