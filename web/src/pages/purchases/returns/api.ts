/*
 * Reads, previews and saves debit notes over HTTP. Both query keys start with the same word, so
 * one refresh by that prefix reaches the lists and the single notes alike.
 */
import type {
  DebitNote,
  DebitNoteDetailView,
  DebitNotePreview,
  DebitNotePreviewRequest,
  SaveDebitNoteRequest,
} from '@mirvo/domain/api/debitNotes.ts';
import { queryOptions } from '@tanstack/react-query';
import { apiGet, apiPost } from '#platform/http.ts';
import { path } from '#platform/path.ts';

/**
 * The supplier is part of the key, which keeps each supplier's list cached separately; at most 100
 * notes are asked for.
 */
export const debitNotesQuery = (supplierId: string) =>
  queryOptions({
    queryKey: ['purchase-returns', 'list', { supplierId }],
    queryFn: () => apiGet<{ rows: DebitNote[] }>('/purchase-returns', { supplierId, limit: 100 }),
  });

export const debitNoteQuery = (id: string) =>
  queryOptions({
    queryKey: ['purchase-returns', id],
    queryFn: () => apiGet<DebitNoteDetailView>(path`/purchase-returns/${id}`),
  });

export const previewDebitNote = (request: DebitNotePreviewRequest) =>
  apiPost<DebitNotePreview>('/purchase-returns/preview', request);

/**
 * Only the new id is typed in the answer, which is enough to open the saved note.
 */
export const saveDebitNote = (request: SaveDebitNoteRequest) =>
  apiPost<{ return: { id: string } }>('/purchase-returns', request);
