import { z } from 'zod';

export const searchQuery = z.object({ q: z.string().trim().max(200).default('') });

export interface SearchHit {
  /** INVOICE, CUSTOMER, ARTICLE and so on. A type that the client does not know needs `path`. */
  type: string;
  id: string;
  title: string;
  subtitle?: string | null;
  match: 'EXACT' | 'PARTIAL';
  status?: string | null;
  path?: string | null;
}

export interface SearchAnswer {
  q: string;
  groups: { type: string; hits: SearchHit[] }[];
  results: SearchHit[];
}
