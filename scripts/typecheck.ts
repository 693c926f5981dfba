import { run } from './run.ts';

// Each workspace has its own libraries, so that domain cannot see the DOM nor the page Node.
const PROJECTS = ['domain', 'server', 'web', 'app', '.'];

process.exitCode = PROJECTS.map((project) => run(`tsc -p ${project}`)).every(Boolean) ? 0 : 1;
