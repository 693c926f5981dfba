/*
 * Signals a scan by vibration and a short square tone, with one audio context created at the first
 * beep and shared by later ones.
 */
import { vibrate } from '#topics/footwear/useCameraScan.ts';

const FEEDBACK = {
  ok: { pattern: 40, hertz: 1320, seconds: 0.07 },
  bad: { pattern: [80, 60, 80], hertz: 330, seconds: 0.28 },
};

let scanBeepContext: AudioContext | undefined;

export function playScanBeep(kind: keyof typeof FEEDBACK): void {
  const { pattern, hertz, seconds } = FEEDBACK[kind];
  // Vibration comes before the audio, so it does not depend on sound working.
  vibrate(pattern);
  try {
    const context = (scanBeepContext ??= new AudioContext());
    const tone = new OscillatorNode(context, { type: 'square', frequency: hertz });
    tone.connect(new GainNode(context, { gain: 0.06 })).connect(context.destination);
    tone.start();
    tone.stop(context.currentTime + seconds);
  } catch {
    // A device without sound still counts.
  }
}
