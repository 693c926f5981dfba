import { apiGet, apiPost } from './http.ts';
import { isDotSegment, path } from './path.ts';
import { apiBaseUrl } from './serverAddress.ts';
import { sessionStore } from './session.ts';

const DOWNLOAD_TIMEOUT_MS = 120_000;
const OBJECT_URL_LIFE_MS = 10_000;

/** Answers the name under which the server stored the file. */
export async function uploadFile(kind: string, file: Blob, fileName = 'photo.jpg'): Promise<string> {
  const form = new FormData();
  form.append('file', file, fileName);
  return (await apiPost<{ file: string }>(path`/uploads/${kind}`, form)).file;
}

/** For links and images, which cannot carry a header. An expired token is not renewed this way. */
export function withAccessToken(address: string): string {
  const token = encodeURIComponent(sessionStore.getState().tokens?.accessToken ?? '');
  return `${address}${address.includes('?') ? '&' : '?'}access_token=${token}`;
}

export const urlWithAccessToken = (requestPath: string): string => withAccessToken(apiBaseUrl() + requestPath);

/** The address of a stored upload. Its name may hold folders, but none that leads out of the uploads. */
export function buildUploadUrl(storedName: string | null | undefined): string | undefined {
  const segments = storedName?.split('/') ?? [];
  if (!storedName || segments.some(isDotSegment)) return undefined;
  return urlWithAccessToken(`/uploads/${segments.map(encodeURIComponent).join('/')}`);
}

/** Hands the data to the browser as a download. */
export function saveBlob(data: Blob, fileName: string, lifeMs = OBJECT_URL_LIFE_MS): void {
  const link = document.createElement('a');
  link.href = URL.createObjectURL(data);
  link.download = fileName;
  document.body.append(link);
  link.click();
  link.remove();
  setTimeout(() => URL.revokeObjectURL(link.href), lifeMs);
}

export function fetchFile(requestPath: string, params?: object, timeout = DOWNLOAD_TIMEOUT_MS): Promise<File> {
  return apiGet(requestPath, params, { responseType: 'blob', timeout });
}

export async function downloadFile(
  requestPath: string,
  fileName: string,
  params?: object,
  timeout?: number,
): Promise<void> {
  saveBlob(await fetchFile(requestPath, params, timeout), fileName);
}
