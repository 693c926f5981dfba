import { ApiError, isApiErrorCode } from './apiError.ts';
import { watchAttempts } from './attempts.ts';
import { knowsAdditions, takeCondition } from './booksState.ts';
import { currentVisit } from './pageVisit.ts';
import { isRecord } from './record.ts';
import { recoverSession } from './renewal.ts';
import { sessionStore, type SignInSession } from './session.ts';
import { transmit, type ApiRequest, type RequestOptions } from './transport.ts';

export type { RequestOptions };

/** Answers the approval's id, or null when none was given. */
export type ApprovalHandler = (kind: string, details: Record<string, unknown>) => Promise<string | null>;
/** `session` is the one that sent the request, which need not be the one that sees the answer. */
export type FinishedPost = { path: string; body: unknown; answer: unknown; session: SignInSession };
type PostObserver = (post: FinishedPost) => void;

let approvalHandler: ApprovalHandler | null = null;
const checksBeforeRepeat = new Set<() => Promise<void>>();
const postObservers = new Set<PostObserver>();

export function setApprovalHandler(handler: ApprovalHandler | null): void {
  approvalHandler = handler;
}

/** An approval takes minutes, and what it was asked for may have changed. `check` rejects to keep the request from going out again. */
export function checkBeforeRepeat(check: () => Promise<void>): () => void {
  checksBeforeRepeat.add(check);
  return () => checksBeforeRepeat.delete(check);
}

/** Tells the observer of every successful POST, before its caller. Answers the function that stops it. */
export function observePosts(observer: PostObserver): () => void {
  postObservers.add(observer);
  return () => postObservers.delete(observer);
}

function without(name: string, body: unknown): unknown {
  const { [name]: _own, ...rest } = isRecord(body) ? body : {};
  return rest;
}

const bearer = (token: string | null | undefined): Record<string, string> =>
  token ? { Authorization: `Bearer ${token}` } : {};

/** Nobody may be asked to approve what was begun on another page, by another person or before the lock. */
function mayAskFrom(visit: number, sentAs: SignInSession): boolean {
  const { locked, staff } = sessionStore.getState();
  return visit === currentVisit() && !locked && staff?.id === sentAs.staff?.id;
}

/**
 * Sends, and if that is refused for want of an approval, asks for it and sends once more. Whoever holds a lock while it
 * sends calls this around the lock and names the approval in the request: a person may take minutes to decide.
 */
export async function whenApproved<Answer>(send: (approvalId: string | null) => Promise<Answer>): Promise<Answer> {
  const visit = currentVisit();
  const sentAs = sessionStore.getState();
  try {
    return await send(null);
  } catch (error) {
    if (!isApiErrorCode(error, 'APPROVAL_REQUIRED') || !approvalHandler) throw error;
    const { details = {} } = error;
    const kind = typeof details.kind === 'string' ? details.kind : '';
    const approvalId = mayAskFrom(visit, sentAs) ? await approvalHandler(kind, details) : null;
    if (!approvalId) throw new ApiError('APPROVAL_CANCELLED', 403, details);
    await Promise.all([...checksBeforeRepeat].map((check) => check()));
    return send(approvalId);
  }
}

/** Sends as the signed-in staff. A request is renewed at most once. */
async function sendAsStaff<Answer>(request: ApiRequest, renewed = false): Promise<Answer> {
  const session = sessionStore.getState();
  const approval = request.approvalId && { 'X-Approval-Id': request.approvalId };
  const headers = { ...bearer(session.tokens?.accessToken), ...approval, ...request.headers };
  try {
    return await transmit({ ...request, headers });
  } catch (error) {
    const tokenRefused = error instanceof ApiError && error.status === 401 && !request.path.includes('/auth/');
    if (tokenRefused && !renewed && (await recoverSession(session))) return sendAsStaff(request, true);
    throw error;
  }
}

function apiClient<Answer>(request: ApiRequest): Promise<Answer> {
  if (request.approvalId !== undefined) return sendAsStaff(request);
  const condition = request.method === 'GET' ? {} : takeCondition();
  return whenApproved((approvalId) => {
    // Much is written while the owner is asked, and what matters is checked again then.
    const headers = { ...request.headers, ...(approvalId === null && condition) };
    return sendAsStaff<Answer>({ ...request, approvalId, headers });
  });
}

export function apiGet<Answer>(path: string, params?: object, options?: RequestOptions): Promise<Answer> {
  return apiClient({ method: 'GET', path, params, ...options });
}

export async function apiPost<Answer>(path: string, body?: unknown, options?: RequestOptions): Promise<Answer> {
  const session = sessionStore.getState();
  const send = (sent: unknown, headers?: Record<string, string>) =>
    apiClient<Answer>({ method: 'POST', path, body: sent, headers, ...options });
  const entry = options?.ownMember && !knowsAdditions() ? without(options.ownMember, body) : body;
  // Whoever asks for approvals itself stores what it sends, under an id of its own.
  const answer = await (options?.approvalId === undefined ? watchAttempts(path, entry, send) : send(entry));
  for (const observer of postObservers) observer({ path, body, answer, session });
  return answer;
}

export function apiPut<Answer>(path: string, body?: unknown): Promise<Answer> {
  return apiClient({ method: 'PUT', path, body });
}

export function apiDelete<Answer>(path: string, params?: object): Promise<Answer> {
  return watchAttempts(path, undefined, (_, headers) => apiClient({ method: 'DELETE', path, params, headers }));
}

// The Google user's token cannot be renewed, and its refusal says nothing about the staff's session.
const asUser = () => bearer(sessionStore.getState().userToken);

export function apiGetAsUser<Answer>(path: string): Promise<Answer> {
  return transmit({ method: 'GET', path, headers: asUser() });
}

export function apiPostAsUser<Answer>(path: string, body: unknown): Promise<Answer> {
  return transmit({ method: 'POST', path, body, headers: asUser() });
}
