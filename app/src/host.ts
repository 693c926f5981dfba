import type { PrinterInfo, PrintOutcome } from '@mirvo/domain/bridge.ts';

/** All that the shell needs of the program that runs it. A host carries orders out and decides nothing. */
export interface Host {
  platform: string;
  isPackaged: boolean;
  isStorePackage: boolean;
  folder(name: 'userData' | 'temp' | 'documents'): string;
  setAppUserModelId(id: string): void;
  /** The language of the browser itself. It is read when that starts. */
  setLocale(tag: string): void;
  takeSingleInstanceLock(): boolean;
  whenReady(): Promise<void>;
  quit(): void;
  on(event: HostEvent, listener: () => void): void;
  removeMenu(): void;
  openInBrowser(url: string): Promise<void>;
  encryption: Encryption;
  serve(channel: string, handler: (sender: Sender, args: unknown[]) => Promise<unknown>): void;
  serveBlocking(channel: string, handler: (sender: Sender) => unknown): void;
  filterPermissions(isGranted: (request: PermissionRequest) => boolean): void;
  createMainWindow(options: MainWindowOptions): MainWindow;
  /** A window that is never shown and has no bridge; the size is that of its content. */
  createLayoutWindow(size: Size): LayoutWindow;
}

export type HostEvent = 'secondInstance' | 'allWindowsClosed' | 'lockScreen' | 'suspend';

/** The operating system's encryption for the current user. */
export interface Encryption {
  isAvailable(): boolean;
  encrypt(text: string): Buffer;
  decrypt(bytes: Buffer): string;
}

export interface Sender {
  windowId: number | undefined;
  isTopFrame: boolean;
  url: string;
}

export interface PermissionRequest {
  sender: Sender;
  permission: string;
  mediaTypes: readonly string[];
}

interface Size {
  width: number;
  height: number;
}

export interface Bounds extends Size {
  x?: number;
  y?: number;
}

export interface MainWindowOptions extends Bounds {
  minWidth: number;
  minHeight: number;
  backgroundColor: string;
  title: string;
  icon: string;
  bridgeScript: string;
}

export interface MainWindow {
  id: number;
  load(url: string): Promise<void>;
  maximize(): void;
  isMaximized(): boolean;
  /** The bounds that the window has when it is not maximised. */
  normalBounds(): Bounds;
  isMinimized(): boolean;
  restore(): void;
  focus(): void;
  push(channel: string): void;
  onClose(listener: () => void): void;
  /** What may open has no bridge, opens no further window and stays on its page. */
  guardNewWindows(isAllowed: (url: string) => boolean): void;
  guardNavigation(isAllowed: (url: string) => boolean): void;
  printers(): Promise<PrinterInfo[]>;
  /** Answers null when the person cancels. */
  askSavePath(defaultPath: string, fileType: { name: string; extensions: string[] }): Promise<string | null>;
}

/** A page of this size in micrometres, or the printer's own paper. With neither, Electron would print on A4. */
export type PrintPaper = { pageSize: Size } | { usePrinterDefaultPageSize: true };

export type PrintSettings = PrintPaper & {
  silent: boolean;
  deviceName?: string;
  copies: number;
};

export const PAPER_NAMES = ['A3', 'A4', 'A5', 'A6', 'Legal', 'Letter'] as const;

export interface PdfSettings {
  /** A paper, or a size in inches. */
  pageSize: (typeof PAPER_NAMES)[number] | Size;
  preferCSSPageSize: boolean;
}

/** Prints with backgrounds and without margins. */
export interface LayoutWindow {
  /** Resolves once the page has loaded with its images; `onParsed` is called as soon as its text stands. */
  loadFile(path: string, onParsed: () => void): Promise<void>;
  stopLoading(): void;
  /** Waits until the page has loaded, or its loading was stopped. */
  evaluate(expression: string): Promise<unknown>;
  print(settings: PrintSettings): Promise<PrintOutcome>;
  toPdf(settings: PdfSettings): Promise<Buffer>;
  destroy(): void;
}
