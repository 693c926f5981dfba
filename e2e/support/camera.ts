import { rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { encodeCode128 } from '../../domain/code128.ts';
import { findBrowser } from '../../scripts/browser.ts';

const FILM = join(tmpdir(), `mirvo-camera-${process.pid}.y4m`);
const WIDTH = 1280;
const HEIGHT = 720;
const MODULE_PX = 4;
const [BLACK, WHITE, NO_COLOUR] = [16, 235, 128];

process.once('exit', () => rmSync(FILM, { force: true }));

/** For `test.use` at the top of a file: a browser whose camera films what `holdUpTag` shows it. */
export const WITH_CAMERA = {
  launchOptions: {
    executablePath: findBrowser(),
    args: [
      '--use-fake-device-for-media-stream',
      '--use-fake-ui-for-media-stream',
      `--use-file-for-fake-video-capture=${FILM}`,
    ],
  },
};

/** Puts a Code 128 tag in front of the camera, from its next start on. */
export function holdUpTag(code: string): void {
  const bars = Array.from(encodeCode128(code) ?? '').flatMap((bit) =>
    Array(MODULE_PX).fill(bit === '1' ? BLACK : WHITE),
  );
  const left = (WIDTH - bars.length) / 2;
  const brightness = Buffer.alloc(WIDTH * HEIGHT, WHITE);
  for (let row = HEIGHT / 3; row < (HEIGHT * 2) / 3; row++) brightness.set(bars, row * WIDTH + left);
  const head = Buffer.from(`YUV4MPEG2 W${WIDTH} H${HEIGHT} F10:1 Ip A1:1 C420jpeg\nFRAME\n`);
  writeFileSync(FILM, Buffer.concat([head, brightness, Buffer.alloc((WIDTH * HEIGHT) / 2, NO_COLOUR)]));
}
