// Runs under whatever Node the machine has, before anything is installed: plain JavaScript, no dependencies.
import { spawnSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { existsSync, readFileSync, writeFileSync } from 'node:fs';

const STAMP = 'node_modules/.installed-from';
const wanted = createHash('sha256').update(readFileSync('package-lock.json')).digest('hex');

if (!existsSync(STAMP) || readFileSync(STAMP, 'utf8') !== wanted) {
  console.log('Installing dependencies…');
  // Where packages exist, the running Node is one of them and Windows would not let `npm ci` delete it.
  const command = existsSync('node_modules') ? 'install' : 'ci';
  const flags = '--include=dev --include=optional --no-audit --no-fund --loglevel=error';
  if (spawnSync(`npm ${command} ${flags}`, { shell: true, stdio: 'inherit' }).status !== 0) process.exit(1);
  writeFileSync(STAMP, wanted);
}
