import { once } from 'node:events';
import { existsSync, mkdirSync, readdirSync, rmSync } from 'node:fs';
import { createServer } from 'node:http';
import { networkInterfaces } from 'node:os';
import { join } from 'node:path';
import { DatabaseSync } from 'node:sqlite';
import { pathToFileURL } from 'node:url';
import { getRequestListener } from '@hono/node-server';
import { startChores } from './chores.ts';
import { Database } from './database.ts';
import { createHttpApp } from './httpApp.ts';
import { bringToOneForm } from './oneForm.ts';
import { incomingFolder } from './requestInput.ts';
import type { ShopServer } from './shopServer.ts';
import { createSocketChannel } from './sockets.ts';

export interface ServerOptions {
  host: string;
  /** 0 takes any free port. */
  port: number;
  reviewCode: string;
  /** null keeps everything in memory. */
  dataFolder: string | null;
  /** The built client; null serves the API alone. */
  pageFolder: string | null;
  now?: () => Date;
}

/** A step of the start failed for a reason that the person starting it can mend. */
export class StartFailure extends Error {}

/** Loading a module's routes.ts declares its routes, collections and search sources. */
export async function loadModules(): Promise<void> {
  const root = join(import.meta.dirname, '..');
  const files = readdirSync(root)
    .toSorted()
    .map((module) => join(root, module, 'routes.ts'));
  for (const file of files.filter((path) => existsSync(path))) await import(pathToFileURL(file).href);
}

const reasonOf = (error: unknown) => (error instanceof Error ? error.message : String(error));

const SQLITE_BUSY = 5;

/** Two servers would undo each other's changes. The lock ends with its process, however that ends. */
function lockFolder(folder: string): DatabaseSync {
  // A server that has just been told to stop needs a moment.
  const lock = new DatabaseSync(join(folder, 'mirvo.lock'), { timeout: 2000 });
  try {
    lock.exec('BEGIN EXCLUSIVE');
    return lock;
  } catch (error) {
    if (!(error instanceof Error && 'errcode' in error && error.errcode === SQLITE_BUSY)) throw error;
    throw new StartFailure(
      `Another Mirvo server is using the data in ${folder}; stop it, or set MIRVO_DATA to another folder.`,
    );
  }
}

function openData(folder: string | null): { db: Database; lock?: DatabaseSync } {
  if (folder === null) return { db: new Database(':memory:') };
  try {
    mkdirSync(folder, { recursive: true, mode: 0o700 });
    const lock = lockFolder(folder);
    // A power cut has left these behind.
    rmSync(incomingFolder(folder), { recursive: true, force: true });
    const db = new Database(join(folder, 'mirvo.sqlite'));
    // A read-only file opens without complaint, but refuses a transaction.
    db.transaction(() => bringToOneForm(db));
    return { db, lock };
  } catch (error) {
    if (error instanceof StartFailure) throw error;
    throw new StartFailure(
      `Mirvo cannot keep its data in ${folder} (${reasonOf(error)}); set MIRVO_DATA to a folder that it may write to.`,
    );
  }
}

function listenFailure(error: unknown, { host, port }: ServerOptions): StartFailure {
  const inUse = error instanceof Error && 'code' in error && error.code === 'EADDRINUSE';
  return new StartFailure(
    inUse
      ? `Port ${port} is already in use; stop the other program, or set MIRVO_PORT to a free port.`
      : `Mirvo cannot listen on ${host}:${port} (${reasonOf(error)}); check MIRVO_HOST and MIRVO_PORT.`,
  );
}

/** This machine's addresses in the shop's network. */
function ownAddresses(): string[] {
  const addresses = Object.values(networkInterfaces()).flatMap((list) => list ?? []);
  return addresses.filter(({ family, internal }) => family === 'IPv4' && !internal).map(({ address }) => address);
}

export async function startServer(options: ServerOptions) {
  await loadModules();
  const { host, reviewCode, dataFolder, pageFolder, now = () => new Date() } = options;
  const { db, lock } = openData(dataFolder);
  const server: ShopServer = { db, reviewCode, dataFolder, now, announce: (...event) => channel.announce(...event) };
  const channel = createSocketChannel(server);

  const listener = getRequestListener(createHttpApp(server, pageFolder).fetch, { overrideGlobalObjects: false });
  const http = createServer(
    {
      // Longer than any client keeps an idle connection, so that none is closed under a new request.
      keepAliveTimeout: 10 * 60_000,
      // As long as the client gives the upload of a backup.
      requestTimeout: 60 * 60_000,
    },
    (request, response) => void listener(request, response),
  );
  channel.io.attach(http);
  try {
    await once(http.listen(options.port, host), 'listening');
  } catch (error) {
    db.close();
    lock?.close();
    throw listenFailure(error, options);
  }

  const stopChores = startChores(server);
  const address = http.address();
  const port = typeof address === 'object' && address ? address.port : options.port;
  const isOpenToAll = ['0.0.0.0', '::'].includes(host);
  const urlOf = (name: string) => `http://${name.includes(':') ? `[${name}]` : name}:${port}`;
  return {
    server,
    // To a browser, `localhost` would be another site, without the session and the unsent bills of this one.
    url: urlOf(isOpenToAll ? '127.0.0.1' : host),
    /** For other devices. */
    networkUrls: isOpenToAll ? ownAddresses().map(urlOf) : [],
    async close(): Promise<void> {
      stopChores();
      const closed = channel.io.close();
      http.closeAllConnections();
      await closed;
      db.close();
      lock?.close();
    },
  };
}
