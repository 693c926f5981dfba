import {
  importCommitRequest,
  importMappingRequest,
  importTemplateQuery,
  importUploadRequest,
} from '@mirvo/domain/api/imports.ts';
import {
  ARTICLE_IMPORT_LAYOUTS,
  IMPORT_KINDS,
  IMPORT_MAX_FILE_BYTES,
  importTemplateName,
} from '@mirvo/domain/imports.ts';
import { makeRoom } from '#backup/shelf.ts';
import { afterCommit } from '#core/answers.ts';
import { refusal } from '#core/refusal.ts';
import type { Right } from '#core/rights.ts';
import { get, post } from '#core/route.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { spreadsheetAnswer } from '#core/spreadsheet.ts';
import { importFields } from './fields.ts';
import { readWorkbook } from './files/readWorkbook.ts';
import { commitImport, continueImport, listImports, rematchImport, requireKindRight, startImport } from './jobs.ts';
import { matchSheet } from './matchColumns.ts';
import { importTemplate } from './templates.ts';
import { undoImport } from './undoImport.ts';

const right: Right = ['settings', 'edit'];

/** The form around the file counts towards the size of the request. */
const upload = { maxBytes: IMPORT_MAX_FILE_BYTES + 64 * 1024, makeRoom };

function allowedKind(shop: ShopContext, params: { kind: string }) {
  const kind = IMPORT_KINDS.find((known) => known === params.kind);
  if (!kind) throw refusal('NOT_FOUND', { what: 'import' });
  requireKindRight(shop, kind);
  return kind;
}

get('/imports/fields/:kind', { right }, ({ shop, params }) => ({
  fields: importFields(shop, allowedKind(shop, params)),
}));

get('/imports/templates/:kind', { right, query: importTemplateQuery }, ({ shop, params, query }) => {
  const kind = allowedKind(shop, params);
  const layout = ARTICLE_IMPORT_LAYOUTS.find((known) => known === query.layout);
  if (!layout) throw refusal('IMPORT_LAYOUT_UNKNOWN');
  return spreadsheetAnswer(importTemplateName(kind, layout, query.lang), [importTemplate(kind, layout, query.lang)]);
});

const hide = { cost: ['stockValue'], totals: ['stockValue'] };

post('/imports/:kind/preview', { right, hide, upload, body: importUploadRequest }, ({ shop, params, body, file }) => {
  const kind = allowedKind(shop, params);
  return afterCommit(async (transact) => {
    const workbook = await readWorkbook(file);
    return transact((books) => startImport(books, kind, file.name, matchSheet(books, kind, workbook, body.sheet)));
  });
});

get('/imports/jobs', { right }, ({ shop }) => listImports(shop));

get('/imports/jobs/:id', { right, hide }, ({ shop, params }) => continueImport(shop, params.id));

post('/imports/jobs/:id/preview', { right, hide, body: importMappingRequest }, ({ shop, params, body }) =>
  rematchImport(shop, params.id, body.mapping),
);

post('/imports/jobs/:id/commit', { right, hide, body: importCommitRequest }, ({ shop, params, body }) =>
  commitImport(shop, params.id, body.skipErrors),
);

post('/imports/jobs/:id/undo', { right }, ({ shop, params }) => undoImport(shop, params.id));
