/*
 * Takes in the files that belong to a shop's records and hands them out again. The route itself
 * admits any staff; the upload handler then looks up the right that the kind asks for, and stores
 * the bytes only after that. The answer is the stored name, by which the second route finds the
 * file within the shop.
 */
import { readFileSync } from 'node:fs';
import { makeRoom } from '#backup/shelf.ts';
import { fileAnswer } from '#core/answers.ts';
import { refusal } from '#core/refusal.ts';
import { requireRight, type Right } from '#core/rights.ts';
import { get, post } from '#core/route.ts';
import { storeUpload, uploads } from './uploads.ts';

/** Whoever may save the record may upload its photo. */
const KINDS = new Map<string, Right>([
  ['logo', ['settings', 'edit']],
  [
    'article',
    {
      any: [
        ['stock', 'create'],
        ['stock', 'edit'],
        ['purchases', 'create'],
      ],
    },
  ],
  [
    'claim',
    {
      any: [
        ['claims', 'create'],
        ['claims', 'edit'],
      ],
    },
  ],
  [
    'repair',
    {
      any: [
        ['repair', 'create'],
        ['repair', 'edit'],
      ],
    },
  ],
  ['receipt', ['expenses', 'create']],
]);

const upload = { maxBytes: 10 * 1024 * 1024, makeRoom };
post('/uploads/:kind', { right: 'anyStaff', upload }, ({ shop, params, file }) => {
  // A Map has no inherited keys, so a kind such as "constructor" finds nothing and is refused.
  const right = KINDS.get(params.kind);
  if (!right) throw refusal('UPLOAD_KIND');
  requireRight(shop, right);
  return { file: storeUpload(shop, params.kind, readFileSync(file.path)) };
});

get('/uploads/:file', { right: 'anyStaff', tokenInQuery: true }, ({ shop, params }) => {
  const { id, type, base64 } = uploads.get(shop, params.file);
  return fileAnswer({ name: id, type, body: Buffer.from(base64, 'base64'), inline: true });
});
