const LONGEST_WAIT_MS = 200;
/** Safari cannot tell when it is idle. */
const THREE_FRAMES_MS = 50;

/**
 * Answers a function that has the job done once the page has drawn what it is busy with: as a rule one frame later.
 * However often it is called meanwhile, the job is done once.
 */
export function whenIdle(job: () => void): () => void {
  let due = false;
  function run() {
    due = false;
    job();
  }
  return () => {
    if (due) return;
    due = true;
    if (typeof requestIdleCallback === 'function') requestIdleCallback(run, { timeout: LONGEST_WAIT_MS });
    else setTimeout(run, THREE_FRAMES_MS);
  };
}
