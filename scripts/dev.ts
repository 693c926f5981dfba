import { spawn } from 'node:child_process';
import { createServer } from 'vite';

const shopServer = spawn(process.execPath, ['--watch-preserve-output', '--watch', 'server/src/main.ts'], {
  stdio: 'inherit',
});
process.on('exit', () => shopServer.kill());

const page = await createServer({ root: 'web', clearScreen: false });
await page.listen();
console.log('The page with hot reload:');
page.printUrls();
