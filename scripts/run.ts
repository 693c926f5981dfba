import { spawnSync } from 'node:child_process';

/** Runs a command line with its output on the terminal, and tells whether it succeeded. */
export function run(command: string, env: NodeJS.ProcessEnv = {}): boolean {
  return spawnSync(command, { shell: true, stdio: 'inherit', env: { ...process.env, ...env } }).status === 0;
}

export function fail(sentence: string): never {
  console.error(sentence);
  process.exit(1);
}
