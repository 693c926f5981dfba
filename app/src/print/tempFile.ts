import { rm, writeFile } from 'node:fs/promises';

/** Holds `content` in a private file for as long as `work` runs. */
export async function withTempFile<Result>(
  path: string,
  content: string | Buffer,
  work: () => Promise<Result>,
): Promise<Result> {
  try {
    await writeFile(path, content, { flag: 'wx', mode: 0o600 });
    return await work();
  } finally {
    await rm(path, { force: true }).catch(() => {});
  }
}
