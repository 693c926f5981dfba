import type { ShopServer } from './shopServer.ts';

type TimedJob = (server: ShopServer) => void;

const jobs: TimedJob[] = [];

/** Called in a module's routes.ts, for work that no request starts. The job decides whether its time has come. */
export function everyMinute(job: TimedJob): void {
  jobs.push(job);
}

/** Answers the function that stops them. */
export function startTimedJobs(server: ShopServer): () => void {
  const timer = setInterval(() => {
    for (const job of jobs) {
      try {
        job(server);
      } catch (error) {
        // oxlint-disable-next-line no-console -- Nobody waits for an answer, and the counter must keep running.
        console.error(error);
      }
    }
  }, 60_000);
  return () => clearInterval(timer);
}
