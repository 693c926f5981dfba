import { useEffect, useState } from 'react';

/** The event of a code read from the picture: for the quiet time it is work, as the keys of a barcode gun are. */
export const CODE_READ = 'mirvo-code-read';

function stopTracks(stream: MediaStream | undefined) {
  for (const track of stream?.getTracks() ?? []) track.stop();
}

function play(screen: HTMLVideoElement, stream: MediaStream): Promise<void> {
  screen.srcObject = stream;
  return screen.play();
}

/**
 * Plays the rear camera, where there is one, in the video element given to `attach`, and turns it off when that
 * element goes. `video` is set once the picture runs.
 */
export function useCamera(preferredWidth?: number) {
  const [element, attach] = useState<HTMLVideoElement | null>(null);
  const [video, setVideo] = useState<HTMLVideoElement | null>(null);
  const [failure, setFailure] = useState<unknown>(null);

  useEffect(() => {
    if (!element) return;
    let ended = false;
    let stream: MediaStream | undefined;

    async function start(screen: HTMLVideoElement) {
      stream = await navigator.mediaDevices.getUserMedia({
        audio: false,
        video: { facingMode: { ideal: 'environment' }, width: preferredWidth ? { ideal: preferredWidth } : undefined },
      });
      if (ended) return stopTracks(stream);
      await play(screen, stream);
      if (!ended) setVideo(screen);
    }

    start(element).catch((error: unknown) => !ended && setFailure(error));
    return () => {
      ended = true;
      stopTracks(stream);
    };
  }, [element, preferredWidth]);

  return { attach, video, failure };
}
