import { useEffect, useEffectEvent, useState } from 'react';
import { CODE_READ, useCamera } from '#ui/useCamera.ts';
import type { BarcodeDecoder } from './barcodeDecoder.ts';

export type CameraErrorKey = 'noCamera' | 'denied' | 'inUse' | 'failed';

const ERROR_KEYS: Record<string, CameraErrorKey> = {
  NotFoundError: 'noCamera',
  OverconstrainedError: 'noCamera',
  NotAllowedError: 'denied',
  SecurityError: 'denied',
  NotReadableError: 'inUse',
};

const cameraErrorKey = (error: unknown): CameraErrorKey =>
  (error instanceof Error && ERROR_KEYS[error.name]) || 'failed';

/** The reader is large, so it is fetched with the first camera scan rather than at start-up. */
async function loadBarcodeDecoder(): Promise<BarcodeDecoder> {
  const { createBarcodeDecoder, prepareReader } = await import('./barcodeDecoder.ts');
  await prepareReader();
  return createBarcodeDecoder();
}

export function vibrate(pattern: VibratePattern): void {
  try {
    navigator.vibrate(pattern);
  } catch {
    // Most counters and all iPhones cannot vibrate.
  }
}

/**
 * Reads codes from the camera that plays in the video element given to `attach`. `onRead` gets every read, so the same
 * tag again while it stays in view, and answers `'stop'` to end the reading. `onBlankFrame` hears of each frame
 * without a code.
 */
export function useCameraScan(onRead: (code: string) => 'stop' | 'continue', onBlankFrame?: () => void) {
  const { attach, video, failure } = useCamera(1280);
  const [decoderFailure, setDecoderFailure] = useState<unknown>(null);
  const deliver = useEffectEvent(onRead);
  const reportBlank = useEffectEvent(() => onBlankFrame?.());

  useEffect(() => {
    if (!video) return;
    let ended = false;
    let timer: ReturnType<typeof setTimeout> | undefined;

    async function step(decoder: BarcodeDecoder, source: HTMLVideoElement) {
      const hasFrame = source.readyState >= source.HAVE_CURRENT_DATA;
      const code = hasFrame ? (await decoder.decode(source).catch(() => null))?.trim() : null;
      if (ended) return;
      if (code) source.dispatchEvent(new Event(CODE_READ));
      if (code && deliver(code) === 'stop') return;
      if (!code) reportBlank();
      timer = setTimeout(() => void step(decoder, source), decoder.frameGapMs);
    }

    loadBarcodeDecoder().then((decoder) => step(decoder, video), setDecoderFailure);
    return () => {
      ended = true;
      clearTimeout(timer);
    };
  }, [video]);

  const error = failure ?? decoderFailure;
  return { attach, starting: !video, errorKey: error ? cameraErrorKey(error) : null };
}
