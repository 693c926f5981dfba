import { ApiError } from '#platform/apiError.ts';
import { fetchFile, saveBlob } from '#platform/files.ts';

const OBJECT_URL_LIFE_MS = 30_000;

/** For a server that refuses a download without saying why. */
const CODE_BY_STATUS: Partial<Record<number, string>> = {
  400: 'VALIDATION',
  403: 'FORBIDDEN',
  404: 'NOT_FOUND',
  409: 'GST_NOT_REGULAR',
};

/** Saves a file that the server builds, under the server's name for it when it gives one. */
export async function downloadExport(path: string, params: object | undefined, name: string): Promise<void> {
  try {
    const file = await fetchFile(path, params);
    saveBlob(file, file.name || name, OBJECT_URL_LIFE_MS);
  } catch (error) {
    if (!(error instanceof ApiError) || error.code !== 'SERVER_ERROR') throw error;
    throw new ApiError(CODE_BY_STATUS[error.status] ?? error.code, error.status);
  }
}
