import axios, { isAxiosError, type AxiosRequestConfig } from 'axios';
import { ApiError } from './apiError.ts';
import { isRecord, parseJson } from './record.ts';
import { apiBaseUrl } from './serverAddress.ts';

const TIMEOUT_MS = 30_000;

export interface RequestOptions {
  /** Milliseconds; 30 seconds when left out. */
  timeout?: number;
  headers?: Record<string, string>;
  /** Query parameters; null and missing values are left out of the address. */
  params?: object;
  responseType?: 'json' | 'blob';
}

export interface ApiRequest extends RequestOptions {
  method: 'GET' | 'POST' | 'PUT' | 'DELETE';
  path: string;
  body?: unknown;
}

async function toApiError(failure: unknown): Promise<ApiError> {
  if (!isAxiosError<unknown>(failure)) return new ApiError('UNKNOWN', 0);
  if (!failure.response) {
    return new ApiError(failure.code === 'ECONNABORTED' || failure.code === 'ETIMEDOUT' ? 'TIMEOUT' : 'NETWORK', 0);
  }
  const { status, data } = failure.response;
  // A refused download brings its JSON body as binary data.
  const body = data instanceof Blob ? parseJson(await data.text()) : data;
  const { code, details } = isRecord(body) ? body : {};
  const knownCode = typeof code === 'string' && code ? code : 'SERVER_ERROR';
  return new ApiError(knownCode, status, isRecord(details) ? details : undefined);
}

/** One exchange with the server, without renewal or approval. Fails only with an `ApiError`. */
export async function transmit<Answer>({ path, body, timeout = TIMEOUT_MS, ...rest }: ApiRequest): Promise<Answer> {
  const config: AxiosRequestConfig = { ...rest, url: apiBaseUrl() + path, data: body, timeout };
  try {
    return (await axios.request<Answer>(config)).data;
  } catch (failure) {
    throw await toApiError(failure);
  }
}
