let visit = 0;
const watchers = new Set<() => void>();

/** Tells one stay on a page from the next, even on the same one, so that work begun on a page does not end on another. */
export const currentVisit = (): number => visit;

/** The frame calls this when another page takes the place of the one on screen. */
export function endVisit(): void {
  visit++;
  for (const watcher of watchers) watcher();
}

/** Answers the function that stops watching. */
export function onVisitEnd(watcher: () => void): () => void {
  watchers.add(watcher);
  return () => void watchers.delete(watcher);
}
