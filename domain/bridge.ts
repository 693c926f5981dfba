/** What the desktop shell offers the page, as `window.mirvoDesktop`. A browser has no such object. */
export interface DesktopBridge {
  platform: string;
  version: string;
  listPrinters(): Promise<PrinterInfo[]>;
  printHtml(html: string, options?: HtmlPrintOptions): Promise<PrintOutcome>;
  printRaw(job: RawPrintJob): Promise<PrintOutcome>;
  htmlToPdf(html: string, options?: PdfRenderOptions): Promise<PdfOutcome>;
  savePdf(base64: string, fileName?: string): Promise<SavePdfOutcome>;
  openExternal(url: string): Promise<void>;
  googleSignIn(clientId: string): Promise<GoogleAuthCode | null>;
  secureGet(key: string): Promise<string | null>;
  secureSet(key: string, value: string | null): Promise<void>;
  session: {
    /** Blocks the page until the shell has answered, so that the first screen already knows who is signed in. */
    load(): string | null;
    /** Answers false when the operating system cannot encrypt; nothing is stored then. */
    save(json: string | null): Promise<boolean>;
  };
  offline: {
    put(store: string, key: string, value: unknown): Promise<void>;
    get(store: string, key: string): Promise<unknown>;
    all(store: string): Promise<OfflineStoreEntry[]>;
    del(store: string, key: string): Promise<void>;
  };
  /** Calls back when Windows locks or sleeps. Returns the function that ends the subscription. */
  onIdle(callback: () => void): () => void;
}

export interface PrinterInfo {
  name: string;
  isDefault: boolean;
}

export interface HtmlPrintOptions {
  printer?: string;
  /** Honoured only together with a printer. */
  silent?: boolean;
  copies?: number;
  pageWidthMm?: number;
  /** Only with a width; without it the page is as long as its content. */
  pageHeightMm?: number;
}

export interface PdfRenderOptions {
  pageWidthMm?: number;
  pageSize?: string;
}

export interface RawPrintJob {
  /** "host:port" of a printer on the shop network, or the name of a Windows printer. */
  printer: string;
  data: string;
  encoding?: string;
}

export type PrintOutcome = { ok: true } | { ok: false; error: string };
export type PdfOutcome = { ok: true; base64: string } | { ok: false; error: string };
export type SavePdfOutcome = { ok: true; path: string } | { ok: false };

export interface GoogleAuthCode {
  code: string;
  codeVerifier: string;
  redirectUri: string;
}

export interface OfflineStoreEntry {
  key: string;
  value: unknown;
}
