import { randomUUID } from 'node:crypto';
import { collection } from '#core/collection.ts';
import type { Scope } from '#core/database.ts';
import { refusal } from '#core/refusal.ts';

/** Kept with the records, so that a backup holds them and no request ever names a path. */
export const uploads = collection<{ id: string; type: string; base64: string }>('uploads', { what: 'file' });

/** A file is known by how it begins, never by the name or type that its sender claims. */
const FORMATS = [
  { extension: 'jpg', type: 'image/jpeg', start: /^ffd8ff/ },
  { extension: 'png', type: 'image/png', start: /^89504e470d0a1a0a/ },
  { extension: 'webp', type: 'image/webp', start: /^52494646.{8}57454250/ },
  { extension: 'pdf', type: 'application/pdf', start: /^255044462d/ },
];

/** Answers the name that the file is stored under. */
export function storeUpload(shop: Scope, kind: string, bytes: Buffer): string {
  const format = FORMATS.find(({ start }) => start.test(bytes.toString('hex', 0, 12)));
  if (!format) throw refusal('UPLOAD_TYPE');
  return uploads.insert(shop, {
    id: `${kind}-${randomUUID()}.${format.extension}`,
    type: format.type,
    base64: bytes.toString('base64'),
  }).id;
}

export function requireUploads(shop: Scope, names: readonly string[]): void {
  if (uploads.count(shop, { where: { id: { in: names } } }) < new Set(names).size) throw refusal('ATTACHMENT_INVALID');
}
