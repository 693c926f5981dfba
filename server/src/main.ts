/*
 * Reads the settings from the environment, starts the server and tells the person at the terminal
 * how to reach it and sign in. Settings are checked before anything starts, and an expected
 * failure ends as one sentence and exit code 1.
 */
import { existsSync } from 'node:fs';
import { join, resolve } from 'node:path';
import { randomCode } from '#core/secrets.ts';
import { StartFailure, startServer, type ServerOptions } from '#core/startServer.ts';

const PROJECT_ROOT = join(import.meta.dirname, '../..');
/** The sign-in screen sends no shorter code. */
const MIN_CODE_LENGTH = 12;

/**
 * Four groups of four with dashes make 19 characters, well over the minimum. Letters and digits
 * that look alike, such as l, 1, o and 0, are left out.
 */
const newReviewCode = () => [1, 2, 3, 4].map(() => randomCode('abcdefghjkmnpqrstuvwxyz23456789', 4)).join('-');

function readSettings(env: NodeJS.ProcessEnv): ServerOptions {
  // An empty variable counts as unset, and text that is no number becomes NaN, which the next
  // check refuses.
  const port = Number(env.MIRVO_PORT || 4320);
  if (!Number.isInteger(port) || port < 0 || port > 65_535)
    throw new StartFailure('MIRVO_PORT must be a port number, such as 4320.');
  const reviewCode = env.MIRVO_REVIEW_CODE?.trim() || newReviewCode();
  if (reviewCode.length < MIN_CODE_LENGTH)
    throw new StartFailure(`MIRVO_REVIEW_CODE must have at least ${MIN_CODE_LENGTH} characters.`);
  const pageFolder = resolve(env.MIRVO_PAGE || join(PROJECT_ROOT, 'app/renderer'));
  return {
    host: env.MIRVO_HOST || '127.0.0.1',
    port,
    reviewCode,
    dataFolder: resolve(env.MIRVO_DATA || join(PROJECT_ROOT, 'data')),
    pageFolder: existsSync(pageFolder) ? pageFolder : null,
  };
}

try {
  const settings = readSettings(process.env);
  const running = await startServer(settings);
  // A code that was set is a lasting secret, and whoever set it knows it.
  const code = process.env.MIRVO_REVIEW_CODE?.trim() ? 'the one set in MIRVO_REVIEW_CODE' : settings.reviewCode;
  console.log(`Mirvo is running at ${running.url}`);
  if (running.networkUrls.length > 0) console.log(`For phones on this network: ${running.networkUrls.join(' or ')}`);
  console.log(`Sign-in code: ${code}`);
  console.log('On the welcome screen choose "Sign in with a review code" and type it.');
  console.log(`The shop's data is kept in ${settings.dataFolder}`);
  console.log('Backups open only with the backup.key there, which the first one makes: keep a copy of it elsewhere.');
  if (!settings.pageFolder) console.log('The page is not built, so only the API is served.');
  // The process exits only after close has finished.
  for (const signal of ['SIGINT', 'SIGTERM'])
    process.once(signal, () => void running.close().then(() => process.exit()));
} catch (error) {
  // Any other error is thrown on, so its stack trace is not lost.
  if (!(error instanceof StartFailure)) throw error;
  console.error(error.message);
  process.exitCode = 1;
}
