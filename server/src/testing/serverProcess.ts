import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { join } from 'node:path';

/** Runs the server as its own process until it has started or given up. */
export async function launchServer(env: Record<string, string>) {
  const child = spawn(process.execPath, [join(import.meta.dirname, '../main.ts')], {
    env: { MIRVO_PORT: '0', ...env },
  });
  const closed = once(child, 'close');
  async function kill(): Promise<void> {
    child.kill('SIGKILL');
    await closed;
  }

  let output = '';
  await new Promise((resolve) => {
    for (const stream of [child.stdout, child.stderr]) {
      stream.on('data', (chunk: Buffer) => {
        output += chunk.toString();
        if (output.includes('is kept in')) resolve(null);
      });
    }
    void closed.then(resolve);
  });
  const [url = '', code = ''] = [/running at (\S+)/, /Sign-in code: (\S+)/].map((pattern) => pattern.exec(output)?.[1]);
  return { url, code, output, exitCode: child.exitCode, kill };
}
