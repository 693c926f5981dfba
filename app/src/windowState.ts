import { readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { z } from 'zod';

const windowState = z.object({
  x: z.number().optional(),
  y: z.number().optional(),
  width: z.number(),
  height: z.number(),
  maximized: z.boolean().optional(),
});
type WindowState = z.infer<typeof windowState>;

const stateFile = (userDir: string) => join(userDir, 'window-state.json');

export function loadState(userDir: string): WindowState {
  try {
    return windowState.parse(JSON.parse(readFileSync(stateFile(userDir), 'utf8')));
  } catch {
    return { width: 1366, height: 800 };
  }
}

export function saveState(userDir: string, state: WindowState): void {
  try {
    // Written at once: the process ends right after its window.
    writeFileSync(stateFile(userDir), JSON.stringify(state));
  } catch {
    // The next start uses the older bounds.
  }
}
