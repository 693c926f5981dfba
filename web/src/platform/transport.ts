import { ApiError } from './apiError.ts';
import { noteBooksState } from './booksState.ts';
import { isRecord, parseJson } from './record.ts';
import { apiBaseUrl, serverOrigin } from './serverAddress.ts';

const TIMEOUT_MS = 30_000;
/** For the look-up of a code or an article: somebody stands there with the pair, and can scan it again. */
export const PAIR_IN_HAND = { timeout: 8000 };

/**
 * For an entry to which the client adds an `id` of its own, or the total that its person saw. Only a server that has shown
 * that it knows such additions is sent them.
 */
export const WITH_OWN_ID = { ownMember: 'id' };
export const WITH_OWN_TOTAL = { ownMember: 'expectTotal' };

export interface RequestOptions {
  /** Milliseconds until the whole answer has arrived; 30 seconds when left out. */
  timeout?: number;
  headers?: Record<string, string>;
  /** Query parameters; null and missing values are left out of the address. */
  params?: object;
  responseType?: 'json' | 'blob';
  /** For a caller that asks for approvals itself (`whenApproved`): the one it was given, or null. */
  approvalId?: string | null;
  ownMember?: string;
  /** Sends in place of `fetch`. */
  send?: (address: string, init: RequestInit) => Promise<Response>;
}

export interface ApiRequest extends RequestOptions {
  method: 'GET' | 'POST' | 'PUT' | 'DELETE';
  path: string;
  /** Sent as JSON, unless it is a form or binary data. */
  body?: unknown;
}

function addressOf({ path, params = {} }: ApiRequest): string {
  const given = Object.entries(params).filter(([, value]) => value != null);
  const query = new URLSearchParams(given.map(([name, value]) => [name, String(value)])).toString();
  return apiBaseUrl() + path + (query && (path.includes('?') ? '&' : '?') + query);
}

function contentOf({ body, headers }: ApiRequest): RequestInit {
  if (body === undefined || body instanceof FormData || body instanceof Blob) return { body, headers };
  return { body: JSON.stringify(body), headers: { 'Content-Type': 'application/json', ...headers } };
}

function refusalOf(status: number, text: string): ApiError {
  const body = parseJson(text);
  const { code, details } = isRecord(body) ? body : {};
  const knownCode = typeof code === 'string' && code ? code : 'SERVER_ERROR';
  return new ApiError(knownCode, status, isRecord(details) ? details : undefined);
}

/** Its name is the one that the server gave, or empty. */
async function fileOf(response: Response): Promise<File> {
  const name = /filename="?([^";]+)/i.exec(response.headers.get('Content-Disposition') ?? '')?.[1] ?? '';
  const data = await response.blob();
  return new File([data], name, { type: data.type });
}

async function exchange(request: ApiRequest): Promise<unknown> {
  const content = contentOf(request);
  const signal = AbortSignal.timeout(request.timeout ?? TIMEOUT_MS);
  const noAnswer = (): never => {
    throw new ApiError(signal.aborted ? 'TIMEOUT' : 'NETWORK', 0);
  };

  const { send = fetch } = request;
  const server = serverOrigin();
  const response = await send(addressOf(request), { method: request.method, ...content, signal }).catch(noAnswer);
  if (response.ok && request.responseType === 'blob') return fileOf(response).catch(noAnswer);
  const text = await response.text().catch(noAnswer);
  noteBooksState(server, response.headers.get('Books-State'));
  if (!response.ok) throw refusalOf(response.status, text);
  try {
    return text ? JSON.parse(text) : undefined;
  } catch {
    // A page in place of data comes from something in between, such as a Wi-Fi login: the server was not reached.
    // A plain word is a server's own way to say that a write went through.
    return /^\s*[<{[]/.test(text) ? noAnswer() : text;
  }
}

/** One exchange with the server, without renewal or approval. The caller names the answer's type from domain/api. */
export const transmit = <Answer>(request: ApiRequest) => exchange(request) as Promise<Answer>;
