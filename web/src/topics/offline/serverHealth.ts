import { noteBooksState } from '#platform/booksState.ts';
import { apiBaseUrl, serverOrigin } from '#platform/serverAddress.ts';
import { followShopClock } from '#platform/shopClock.ts';

const HEALTH_TIMEOUT_MS = 5000;

/** Asked past the HTTP client: the question needs no token, and its failure must sign nobody out. */
export async function checkServerHealth(): Promise<boolean> {
  const server = serverOrigin();
  try {
    const signal = AbortSignal.timeout(HEALTH_TIMEOUT_MS);
    const answer = await fetch(`${apiBaseUrl()}/health`, { cache: 'no-store', signal });
    // Left unread, the answer would count as under way until its time is up.
    await answer.arrayBuffer();
    if (answer.ok) followShopClock(answer.headers.get('Date'));
    noteBooksState(server, answer.headers.get('Books-State'));
    return answer.ok;
  } catch {
    return false;
  }
}
