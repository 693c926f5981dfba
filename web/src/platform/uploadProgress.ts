import type { RequestOptions } from './transport.ts';

/**
 * A stand-in for `fetch`, which cannot tell how far an upload has got. `onPercent` gets a whole number, or null when
 * the browser does not know the size.
 */
export function sendWithProgress(onPercent: (percent: number | null) => void): RequestOptions['send'] {
  return (address, { method = 'POST', headers, body, signal }) =>
    new Promise((resolve, reject) => {
      const request = new XMLHttpRequest();
      request.open(method, address);
      new Headers(headers).forEach((value, name) => request.setRequestHeader(name, value));
      request.upload.addEventListener('progress', ({ lengthComputable, loaded, total }) =>
        onPercent(lengthComputable ? Math.round((loaded / total) * 100) : null),
      );
      request.addEventListener('loadend', () => {
        if (request.status === 0) reject(new Error('The server did not answer'));
        else resolve(new Response(request.responseText || null, { status: request.status }));
      });
      signal?.addEventListener('abort', () => request.abort());
      request.send(body instanceof ReadableStream ? null : body);
    });
}
