declare global {
  /** Times are read inside the page, so that none includes the way to the browser and back. */
  var stopwatch: {
    /** When Enter was last pressed, however long the page then took to notice. */
    enterAt: number;
    found(selector: string): Promise<Element>;
    /** The time at which the first frame with this element has been laid out and painted. */
    shown(selector: string): Promise<number>;
  };
}

/** Runs in the page before its own scripts, so it can use nothing from outside its body. */
export function installStopwatch(): void {
  function found(selector: string): Promise<Element> {
    return new Promise((resolve, reject) => {
      const observer = new MutationObserver(look);
      const timer = setTimeout(() => reject(new Error(`The page never showed ${selector}`)), 30_000);
      function look() {
        const element = document.querySelector(selector);
        if (!element) return;
        observer.disconnect();
        clearTimeout(timer);
        resolve(element);
      }
      observer.observe(document, { subtree: true, childList: true, attributeFilter: ['disabled'] });
      look();
    });
  }

  // A message posted from an animation frame is delivered after that frame's layout and paint.
  function endOfNextFrame(): Promise<number> {
    return new Promise((resolve) => {
      const { port1, port2 } = new MessageChannel();
      port1.onmessage = () => {
        resolve(performance.now());
        port1.close();
      };
      requestAnimationFrame(() => port2.postMessage(null));
    });
  }

  globalThis.stopwatch = { enterAt: 0, found, shown: (selector) => found(selector).then(endOfNextFrame) };
  addEventListener('keydown', ({ key, timeStamp }) => key === 'Enter' && (stopwatch.enterAt = timeStamp), true);
}
