import { spawnSync } from 'node:child_process';
import { bundle } from './bundle.ts';
import { fail, run } from './run.ts';

const NO_ELECTRON = 'Electron could not be downloaded. The desktop shell needs a machine that can reach its releases.';
const NO_INSTALLER = 'The installer was not made. Packaging needs Windows (or Wine) and access to Electron’s releases.';

if (!run('npm run -s build')) process.exit(1);
await bundle('app/src/main.ts', 'app/dist');
await bundle('app/src/preload.ts', 'app/dist');

if (process.argv.includes('--package')) {
  if (!run('electron-builder --projectDir app --win --x64')) fail(NO_INSTALLER);
} else {
  if (spawnSync('install-electron', { shell: true }).status !== 0) fail(NO_ELECTRON);
  process.exitCode = run('electron app') ? 0 : 1;
}
