import type { TokenPair } from '@mirvo/domain/api/auth.ts';
import { isOutcomeUnknown } from './apiError.ts';
import { sessionStore, type SignInSession } from './session.ts';
import { transmit } from './transport.ts';

let underWay: { refreshToken: string; outcome: Promise<boolean> } | null = null;

async function renew(sent: string): Promise<boolean> {
  try {
    const { accessToken, refreshToken } = await transmit<TokenPair>({
      method: 'POST',
      path: '/auth/refresh',
      body: { refreshToken: sent },
    });
    const session = sessionStore.getState();
    // Somebody may have signed out, or in, while the answer was on its way.
    if (session.tokens?.refreshToken !== sent || !accessToken) return false;
    session.setTokens({ accessToken, refreshToken });
    return true;
  } catch (error) {
    // Without an answer the tokens may still be good, and nobody could sign in again before the server is back.
    if (isOutcomeUnknown(error)) throw error;
    return false;
  } finally {
    // Only once everybody who waited for this renewal has been answered may another begin.
    setTimeout(() => {
      if (underWay?.refreshToken === sent) underWay = null;
    });
  }
}

/** Renews the staff's tokens. Callers that ask meanwhile share the one request. */
function refreshAccessToken(): Promise<boolean> {
  const refreshToken = sessionStore.getState().tokens?.refreshToken;
  if (!refreshToken) return Promise.resolve(false);
  if (underWay?.refreshToken !== refreshToken) underWay = { refreshToken, outcome: renew(refreshToken) };
  return underWay.outcome;
}

/**
 * Deals with a 401 on a request sent under the session `sentAs`, and answers whether to repeat it. A request is
 * only ever repeated for the person who made it, and only that person is signed out when renewal fails.
 */
export async function recoverSession(sentAs: SignInSession): Promise<boolean> {
  const tokensUnchanged = () => sessionStore.getState().tokens === sentAs.tokens;
  if (tokensUnchanged() && !(await refreshAccessToken()) && tokensUnchanged()) sessionStore.getState().logout();
  const { staff, tokens } = sessionStore.getState();
  return tokens !== null && staff?.id === sentAs.staff?.id;
}
