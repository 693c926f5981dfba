/** A refusal as a test sees it: `await expect(call).rejects.toMatchObject({ code: 'FORBIDDEN' })`. */
export class ApiFailure extends Error {
  readonly status: number;
  readonly code: string;
  readonly details: Record<string, unknown>;

  constructor(request: string, status: number, text: string) {
    super(`${request} answered ${status} ${text}`);
    const { code, details } = JSON.parse(text);
    this.status = status;
    this.code = code;
    this.details = details ?? {};
  }
}

type Values = Record<string, string | number | boolean | undefined>;

export type ApiClient = ReturnType<typeof apiClient>;

/** Calls the server at `url` over real HTTP. Paths leave out "/api"; the type argument names the answer. */
export function apiClient(url: string, headers: Record<string, string> = {}) {
  /** The answer as it comes, for files and statuses. */
  function send(method: string, path: string, body?: unknown): Promise<Response> {
    if (body instanceof FormData) return fetch(`${url}/api${path}`, { method, headers, body });
    return fetch(`${url}/api${path}`, {
      method,
      headers: { ...headers, 'Content-Type': 'application/json' },
      body: JSON.stringify(body),
    });
  }

  async function call<T>(method: string, path: string, body?: unknown): Promise<T> {
    const response = await send(method, path, body);
    const text = await response.text();
    if (!response.ok) throw new ApiFailure(`${method} ${path}`, response.status, text);
    return JSON.parse(text);
  }

  function withQuery(path: string, values: Values): string {
    const given = Object.entries(values).filter(([, value]) => value !== undefined);
    const query = new URLSearchParams(given.map(([key, value]): [string, string] => [key, String(value)])).toString();
    return query ? `${path}?${query}` : path;
  }

  return {
    send,
    get: <T>(path: string, query: Values = {}) => call<T>('GET', withQuery(path, query)),
    post: <T>(path: string, body?: unknown) => call<T>('POST', path, body),
    put: <T>(path: string, body: unknown) => call<T>('PUT', path, body),
    delete: <T>(path: string, query: Values = {}) => call<T>('DELETE', withQuery(path, query)),
    upload<T>(path: string, file: File, fields: Record<string, string> = {}): Promise<T> {
      const form = new FormData();
      for (const [name, value] of Object.entries({ ...fields, file })) form.set(name, value);
      return call<T>('POST', path, form);
    },
  };
}

export const bearer = (token: string) => ({ Authorization: `Bearer ${token}` });

/** The refusal of a call that must be refused. */
export async function failureOf(call: Promise<unknown>): Promise<ApiFailure> {
  const outcome = await call.catch((error: unknown) => error);
  if (outcome instanceof ApiFailure) return outcome;
  throw new Error(
    `Expected a refusal, but got ${outcome instanceof Error ? outcome.message : JSON.stringify(outcome)}`,
  );
}

export const codeOf = async (call: Promise<unknown>) => (await failureOf(call)).code;
