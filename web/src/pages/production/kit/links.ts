/*
 * Builds the addresses of single production records, with the id set into the route through the
 * `path` tag.
 */
import { path } from '#platform/path.ts';

export const orderLink = (id: string) => path`/production/orders/${id}`;
export const materialLink = (id: string) => path`/production/materials/${id}`;
export const bomLink = (articleId: string) => path`/production/bom/${articleId}`;
export const karigarLink = (id: string) => path`/production/karigars/${id}`;
export const jobLink = (id: string) => path`/production/jobwork/${id}`;
