const IMAGES_LIMIT_MS = 4000;
const LOOK_EVERY_MS = 50;
const BEFORE_DIALOG_MS = 250;
const AFTER_DIALOG_MS = 1000;

const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

/** Only then is every row of a long paper there. */
async function whenRead(frame: HTMLIFrameElement): Promise<void> {
  const isRead = () => frame.contentDocument?.URL === 'about:srcdoc' && frame.contentDocument.readyState !== 'loading';
  while (!isRead()) await pause(LOOK_EVERY_MS);
}

async function whenLaidOut(frame: HTMLIFrameElement): Promise<void> {
  await new Promise((resolve) => frame.addEventListener('load', resolve, { once: true }));
  await frame.contentDocument?.fonts.ready;
}

/** A browser's way to print: the document goes into a hidden frame, whose print dialog opens. */
export async function printThroughFrame(html: string): Promise<void> {
  const frame = document.createElement('iframe');
  frame.style.cssText = 'position: fixed; right: 0; bottom: 0; width: 0; height: 0; border: 0';
  frame.ariaHidden = 'true';
  frame.tabIndex = -1;
  frame.srcdoc = html;
  const laidOut = whenLaidOut(frame);
  document.body.append(frame);

  try {
    // The logo comes from the server, and a bill made offline must not wait for a server that does not answer.
    await Promise.race([laidOut, whenRead(frame).then(() => pause(IMAGES_LIMIT_MS))]);
    frame.contentWindow?.stop();
    await pause(BEFORE_DIALOG_MS);

    const focused = document.activeElement;
    frame.contentWindow?.focus();
    frame.contentWindow?.print();
    // Keys and scans would otherwise go to the frame.
    window.focus();
    if (focused instanceof HTMLElement) focused.focus();
    await pause(AFTER_DIALOG_MS);
  } finally {
    frame.remove();
  }
}
