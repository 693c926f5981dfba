import { BRIDGE_NAME, createBridge, type Transport } from '../../app/src/bridge.ts';

declare global {
  interface Window {
    askMainProcess: Transport['request'];
  }
}

/** The real bridge, carried by what a plain browser has: a binding, a blocking request and window events. */
const transport: Transport = {
  request: (channel, args) => window.askMainProcess(channel, args),
  requestBlocking(channel) {
    const request = new XMLHttpRequest();
    request.open('GET', `http://main-process.invalid/${channel}`, false);
    request.send();
    return JSON.parse(request.responseText);
  },
  listen(channel, listener) {
    window.addEventListener(channel, listener);
    return () => window.removeEventListener(channel, listener);
  },
};

if (window === window.top) Object.defineProperty(window, BRIDGE_NAME, { value: createBridge(transport, 'win32') });
