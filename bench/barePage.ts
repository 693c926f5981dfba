import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { createInterface } from 'node:readline';
import { findBrowser } from '../scripts/browser.ts';

const FLAGS = ['--headless=new', '--no-sandbox', '--no-first-run', '--force-prefers-reduced-motion'];

/** Answers where the browser lets its first page be asked things. */
async function debuggerOf(output: NodeJS.ReadableStream): Promise<string> {
  for await (const line of createInterface(output)) {
    const address = /^DevTools listening on ws:\/\/([^/]+)/.exec(line)?.[1];
    if (!address) continue;
    const list = await (await fetch(`http://${address}/json/list`)).text();
    const targets: { type: string; webSocketDebuggerUrl: string }[] = JSON.parse(list);
    const page = targets.find(({ type }) => type === 'page');
    if (page) return page.webSocketDebuggerUrl;
  }
  throw new Error('The browser did not start');
}

/**
 * A page that Playwright does not drive. Whoever drives one listens to its requests, of which the browser then keeps a
 * record in the page's own memory.
 */
export async function openBarePage(profile: string, address: string, firstScript: string) {
  const wanted = [...FLAGS, '--remote-debugging-port=0', `--user-data-dir=${profile}`, 'about:blank'];
  const browser = spawn(findBrowser() ?? 'chromium', wanted, { stdio: ['ignore', 'ignore', 'pipe'] });
  const socket = new WebSocket(await debuggerOf(browser.stderr));
  browser.stderr.resume();
  await once(socket, 'open');

  let asked = 0;
  function ask<Answer>(method: string, params = {}): Promise<Answer> {
    const id = ++asked;
    socket.send(JSON.stringify({ id, method, params }));
    return new Promise((resolve) => {
      socket.addEventListener('message', function take({ data }) {
        const reply: { id: number; result: Answer } = JSON.parse(String(data));
        if (reply.id !== id) return;
        socket.removeEventListener('message', take);
        resolve(reply.result);
      });
    });
  }

  await ask('Page.enable');
  await ask('Page.addScriptToEvaluateOnNewDocument', { source: firstScript });
  await ask('Page.navigate', { url: address });

  return {
    /** Runs a script in the page, and waits for its promise. */
    async run(expression: string): Promise<void> {
      const { exceptionDetails } = await ask<{ exceptionDetails?: { exception?: { description?: string } } }>(
        'Runtime.evaluate',
        { expression, awaitPromise: true },
      );
      if (exceptionDetails) throw new Error(exceptionDetails.exception?.description);
    },

    /** What scripts and the document hold after a garbage collection. */
    async megabytesHeld(): Promise<number> {
      await ask('HeapProfiler.collectGarbage');
      const held = await ask<{ usedSize: number; embedderHeapUsedSize: number }>('Runtime.getHeapUsage');
      return (held.usedSize + held.embedderHeapUsedSize) / 2 ** 20;
    },

    async [Symbol.asyncDispose](): Promise<void> {
      socket.close();
      browser.kill();
      if (browser.exitCode === null) await once(browser, 'exit');
    },
  };
}
