export const PAGE_SIZE = 50;

/** The query of one page of a list: the filter's fields that are filled in, and the size of a page. */
export function pageParams(filter: { page: number }, pageSize = PAGE_SIZE): object {
  const fields: [string, unknown][] = Object.entries(filter);
  const trimmed = fields.map(([name, value]) => [name, typeof value === 'string' ? value.trim() : value]);
  return { ...Object.fromEntries(trimmed.filter(([, value]) => value !== '')), pageSize };
}
