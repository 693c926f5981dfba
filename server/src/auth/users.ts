import type { SignedInUser, UserSignIn } from '@mirvo/domain/api/auth.ts';
import { refusal } from '#core/refusal.ts';
import type { PublicRequest } from '#core/route.ts';
import { sameSecret } from '#core/secrets.ts';
import { staffMembers } from '#core/shopRecords.ts';
import { bearerOf, tokenStore } from '#core/tokens.ts';
import { limitedGuess } from './attempts.ts';

const userTokens = tokenStore<SignedInUser>('userTokens', 3_600_000);

/** Whoever knows the review code is this one person, so the same shops open after a restart with a new code. */
const REVIEW_USER: SignedInUser = { name: 'Owner', email: 'owner@mirvo.local', photoUrl: null };

export function signInWithReviewCode(request: PublicRequest<{ code: string }>): UserSignIn {
  const { server, body } = request;
  const user = limitedGuess(request, refusal('REVIEW_CODE_INVALID'), () =>
    sameSecret(body.code.trim(), server.reviewCode) ? REVIEW_USER : undefined,
  );
  return { userToken: userTokens.issue(server, user), user };
}

export function requireUser({ server, header }: PublicRequest<unknown>): SignedInUser {
  const user = userTokens.holderOf(server, bearerOf(header('authorization')));
  if (!user) throw refusal('UNAUTHORIZED');
  return user;
}

/** The shops in which the signed-in person's address belongs to an active member of staff. */
export function membershipsOf(request: PublicRequest<unknown>) {
  return staffMembers.acrossShops(request.server.db, { email: requireUser(request).email, active: true });
}
