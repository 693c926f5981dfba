import { spawnSync } from 'node:child_process';

// Each workspace has its own libraries, so that domain cannot see the DOM nor the page Node.
const PROJECTS = ['domain', 'server', 'web', 'app', '.'];

const results = PROJECTS.map((project) => spawnSync(`tsc -p ${project}`, { shell: true, stdio: 'inherit' }));
process.exitCode = results.some((result) => result.status !== 0) ? 1 : 0;
