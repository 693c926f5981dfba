import { packAnswer } from './packedCatalogue.ts';

/** Answers null when the text cannot be read. */
self.addEventListener('message', (event: MessageEvent<Blob>) => {
  void packAnswer(event.data)
    .catch(() => null)
    .then((packed) => self.postMessage(packed));
});
