const SAME_BOX_MS = 1500;
const SAME_BOX_BLANK_FRAMES = 12;

/** Tells a new box from the one that is still in front of the camera. Boxes of one size all bear the same code. */
export function createRepeatFilter() {
  let last = { code: '', at: 0 };
  let blankFrames = 0;
  return {
    blankFrame(): void {
      blankFrames += 1;
    },
    takes(code: string, now = Date.now()): boolean {
      const isNew = code !== last.code || now - last.at > SAME_BOX_MS || blankFrames > SAME_BOX_BLANK_FRAMES;
      blankFrames = 0;
      if (isNew) last = { code, at: now };
      return isNew;
    },
  };
}
