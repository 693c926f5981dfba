import { oneForm } from '@mirvo/domain/text.ts';
import type { ZodType } from 'zod';
import { inOneForm } from './oneForm.ts';
import { Refusal, refusal } from './refusal.ts';
import type { UploadedFile } from './route.ts';

const MAX_JSON_BYTES = 10 * 1024 * 1024;
const NO_FILE: UploadedFile = { name: '', bytes: Buffer.alloc(0) };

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

async function readBytes(request: Request, maxBytes: number): Promise<Buffer<ArrayBuffer>> {
  const chunks: Uint8Array[] = [];
  let size = 0;
  for await (const chunk of request.body ?? []) {
    size += chunk.length;
    if (size > maxBytes) throw new Refusal('BAD_REQUEST', { maxBytes }, 413);
    chunks.push(chunk);
  }
  return Buffer.concat(chunks);
}

async function readForm(request: Request, bytes: Buffer<ArrayBuffer>) {
  const form = await new Response(bytes, { headers: request.headers }).formData().catch(() => new FormData());
  const { file, ...body } = Object.fromEntries(form);
  if (!(file instanceof File) || file.size === 0) throw refusal('UPLOAD_EMPTY');
  return { body, file: { name: file.name, bytes: Buffer.from(await file.arrayBuffer()) } };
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
export async function readInput(
  request: Request,
  upload?: { maxBytes: number },
): Promise<{ body: unknown; file: UploadedFile }> {
  const bytes = await readBytes(request, upload?.maxBytes ?? MAX_JSON_BYTES);
  if (upload) return readForm(request, bytes);
  return { body: bytes.length ? readJson(bytes.toString()) : {}, file: NO_FILE };
}
