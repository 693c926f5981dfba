import { randomUUID } from 'node:crypto';
import { createWriteStream, mkdirSync, rmSync, statSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { pipeline } from 'node:stream/promises';
import { Busboy } from '@fastify/busboy';
import { oneForm } from '@mirvo/domain/text.ts';
import type { ZodType } from 'zod';
import { inOneForm } from './oneForm.ts';
import { Refusal, refusal } from './refusal.ts';
import type { UploadedFile, UploadTerms } from './route.ts';
import type { ShopServer } from './shopServer.ts';

const MAX_JSON_BYTES = 10 * 1024 * 1024;
const NO_FILE: UploadedFile = { name: '', path: '' };

/** Deeper than any request, and far from where reading it would run out of stack. */
const MAX_DEPTH = 50;

function isDeeperThan(value: unknown, levels: number): boolean {
  if (typeof value !== 'object' || value === null) return false;
  return levels === 0 || Object.values(value).some((member) => isDeeperThan(member, levels - 1));
}

/** The value as the schema reads it; `VALIDATION` names the members that it could not. */
export function checked<T>(schema: ZodType<T>, value: unknown): T {
  const result = schema.safeParse(value);
  if (result.success) return result.data;
  const issues = result.error.issues.slice(0, 10).map(({ path, message }) => ({ path: path.join('.'), message }));
  throw refusal('VALIDATION', { issues });
}

export function queryOf(request: Request): Record<string, string> {
  const given = [...new URL(request.url).searchParams].filter(([, value]) => value !== '');
  return Object.fromEntries(given.map(([name, value]) => [name, oneForm(value)]));
}

async function* chunksOf(request: Request, maxBytes: number): AsyncGenerator<Uint8Array> {
  let size = 0;
  for await (const chunk of request.body ?? []) {
    size += chunk.length;
    if (size > maxBytes) throw new Refusal('BAD_REQUEST', { maxBytes }, 413);
    yield chunk;
  }
}

function readJson(text: string): unknown {
  try {
    const body: unknown = JSON.parse(text);
    if (!isDeeperThan(body, MAX_DEPTH)) return inOneForm(body);
  } catch {
    // Refused like any other malformed body.
  }
  throw refusal('VALIDATION');
}

/** A request without a body reads as an empty object. */
export async function readBody(request: Request): Promise<unknown> {
  const chunks: Uint8Array[] = [];
  for await (const chunk of chunksOf(request, MAX_JSON_BYTES)) chunks.push(chunk);
  return chunks.length > 0 ? readJson(Buffer.concat(chunks).toString()) : {};
}

function formParser(request: Request) {
  try {
    return new Busboy({ headers: { 'content-type': request.headers.get('content-type') ?? '' } });
  } catch {
    throw refusal('UPLOAD_EMPTY');
  }
}

/** The form's file goes to the disk as it comes in: it may be larger than memory. */
async function readForm(request: Request, form: ReturnType<typeof formParser>, maxBytes: number, path: string) {
  const fields = new Map<string, string>();
  let name: string | undefined;
  let written = Promise.resolve();
  form.on('field', (field, value) => fields.set(field, value));
  form.on('file', (field, file, fileName) => {
    if (field !== 'file' || name !== undefined) return void file.resume();
    name = fileName;
    // Either of the two ends with the other.
    form.on('close', () => file.destroy());
    written = pipeline(file, createWriteStream(path, { mode: 0o600 }));
    written.catch((error: Error) => form.destroy(error));
  });
  try {
    await pipeline(chunksOf(request, maxBytes), form);
    await written;
  } catch (error) {
    await written.catch(() => undefined);
    // The parser's own errors have no code: what came was no whole form.
    throw error instanceof Error && 'code' in error ? error : refusal('UPLOAD_EMPTY');
  }
  if (name === undefined || statSync(path).size === 0) throw refusal('UPLOAD_EMPTY');
  return { body: Object.fromEntries(fields), file: { name, path } };
}

export const incomingFolder = (dataFolder: string) => join(dataFolder, 'incoming');

/** Its file is gone once the request is answered. */
export async function readInput(server: ShopServer, request: Request, upload?: UploadTerms) {
  if (!upload) return { body: await readBody(request), file: NO_FILE, [Symbol.dispose]: () => undefined };
  // No old copy goes for what is no form, or for more than may come in.
  const form = formParser(request);
  upload.makeRoom?.(server, Math.min(upload.maxBytes, Number(request.headers.get('content-length'))));
  const folder = server.dataFolder === null ? tmpdir() : incomingFolder(server.dataFolder);
  mkdirSync(folder, { recursive: true, mode: 0o700 });
  const path = join(folder, randomUUID());
  const forget = () => rmSync(path, { force: true });
  try {
    return { ...(await readForm(request, form, upload.maxBytes, path)), [Symbol.dispose]: forget };
  } catch (error) {
    forget();
    throw error;
  }
}
