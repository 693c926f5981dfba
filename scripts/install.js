// Runs under whatever Node the machine has, before anything is installed: plain JavaScript, no dependencies.
import { spawnSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { existsSync, readFileSync, writeFileSync } from 'node:fs';

const STAMP = 'node_modules/.installed-from';

function npm(command) {
  if (spawnSync(`npm ${command} --no-audit --no-fund --loglevel=error`, { shell: true, stdio: 'inherit' }).status !== 0)
    process.exit(1);
}

// The build tool's own limits, and npm leaves out what it needs where they aren't kept.
const [major, minor] = process.versions.node.split('.').map(Number);
if (major < 20 || major === 21 || (major === 20 && minor < 19) || (major === 22 && minor < 12)) {
  console.error(`Mirvo needs Node 20.19, 22.12 or later, and this is ${process.versions.node}: see https://nodejs.org`);
  process.exit(1);
}

const wanted = createHash('sha256').update(readFileSync('package-lock.json')).digest('hex');
if (!existsSync(STAMP) || readFileSync(STAMP, 'utf8') !== wanted) {
  console.log('Installing dependencies…');
  // Where packages exist, the running Node is one of them and Windows would not let `npm ci` delete it.
  npm(`${existsSync('node_modules') ? 'install' : 'ci'} --include=dev --include=optional`);
  writeFileSync(STAMP, wanted);
}

// npm 10 leaves out the Node packages of other systems, and with them deletes the link to this system's Node.
if (!existsSync('node_modules/.bin/node')) {
  const { optionalDependencies } = JSON.parse(readFileSync('package.json', 'utf8'));
  const ownNode = Object.keys(optionalDependencies).find((name) => existsSync(`node_modules/${name}`));
  if (ownNode) npm(`rebuild ${ownNode}`);
}
