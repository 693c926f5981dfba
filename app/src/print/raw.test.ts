import { once } from 'node:events';
import { readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { createServer, type Socket } from 'node:net';
import { delimiter, join } from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import { scratchFolder } from '../scratchFolder.ts';
import { isLanHost, sendOverTcp } from './network.ts';
import { printRaw } from './raw.ts';

const linux = { platform: 'linux', folder: () => '' };

async function tagPrinter(onConnection: (socket: Socket) => void) {
  const server = createServer({ allowHalfOpen: true }, onConnection).listen(0, '127.0.0.1');
  onTestFinished(() => void server.close());
  await once(server, 'listening');
  const address = server.address();
  return { server, port: typeof address === 'object' && address ? address.port : 0 };
}

test('the shop network is the private ranges and single names', () => {
  const inside = ['LOCALHOST', '127.0.0.1', '10.1.2.3', '172.31.0.9', '192.168.1.50', '169.254.1.1', 'tsc-244'];
  const outside = ['8.8.8.8', '172.32.0.1', '10.999.1.1', '010.1.1.1', '134744072', '0x8080808', 'a.example', '-a'];
  expect([...inside, ...outside].filter(isLanHost)).toEqual(inside);
});

test('bytes reach a network printer unchanged, also one that answers', async () => {
  const received: Buffer[] = [];
  const { port } = await tagPrinter((socket) =>
    socket.on('data', (chunk: Buffer) => received.push(chunk)).on('end', () => socket.end('ready')),
  );
  const bytes = Buffer.from([0, 255, 13, 10, 128]);
  const job = { printer: `127.0.0.1:${port}`, data: bytes.toString('base64'), encoding: 'base64' };

  expect(await printRaw(linux, job)).toEqual({ ok: true });
  expect(Buffer.concat(received)).toEqual(bytes);
});

test('a silent printer times out and a closed port is refused', async () => {
  const { server, port } = await tagPrinter((socket) => onTestFinished(() => void socket.destroy()));
  expect(await sendOverTcp('127.0.0.1', port, Buffer.from('x'), 100)).toEqual({ ok: false, error: 'timeout' });
  server.close();
  expect(await printRaw(linux, { printer: `127.0.0.1:${port}` })).toEqual({
    ok: false,
    error: expect.stringContaining('ECONNREFUSED'),
  });
});

test.each([
  ['printer.example:9100', 'Printer must be on the shop network'],
  ['localhost:99999', 'Port should be'],
  ['TSC TE244', 'supported on Windows only'],
])('%s is refused', async (printer, error) => {
  expect(await printRaw(linux, { printer })).toEqual({ ok: false, error: expect.stringContaining(error) });
});

test.skipIf(process.platform === 'win32')('the spooler script gets its inputs by environment only', async () => {
  const [tools, temp] = [scratchFolder(), scratchFolder()];
  const standIn = `#!/bin/sh
echo "$@" > "${tools}/arguments"; cp "$MIRVO_FILE" "${tools}/data"
[ "$MIRVO_PRINTER" = "TSC'; evil" ] || { echo "OpenPrinter failed" >&2; exit 1; }`;
  writeFileSync(join(tools, 'powershell.exe'), standIn, { mode: 0o755 });
  vi.stubEnv('PATH', `${tools}${delimiter}${process.env.PATH}`);
  const windows = { platform: 'win32', folder: () => temp };

  expect(await printRaw(windows, { printer: "TSC'; evil", data: 'PRINT ₹' })).toEqual({ ok: true });
  expect(readFileSync(join(tools, 'data'), 'utf8')).toBe('PRINT ₹');
  expect(readFileSync(join(tools, 'arguments'), 'utf8')).not.toContain('evil');
  expect(await printRaw(windows, { printer: 'Unknown' })).toEqual({ ok: false, error: 'OpenPrinter failed\n' });
  expect(readdirSync(temp)).toEqual([]);
});
