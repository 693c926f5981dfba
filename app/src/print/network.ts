import { BlockList, isIPv4, Socket } from 'node:net';
import type { PrintOutcome } from '@mirvo/domain/bridge.ts';

const SHOP_NETWORK = new BlockList();
SHOP_NETWORK.addAddress('127.0.0.1');
SHOP_NETWORK.addSubnet('10.0.0.0', 8);
SHOP_NETWORK.addSubnet('172.16.0.0', 12);
SHOP_NETWORK.addSubnet('192.168.0.0', 16);
SHOP_NETWORK.addSubnet('169.254.0.0', 16);

const SINGLE_NAME = /^[a-z0-9][a-z0-9-]*$/i;
/** The resolver reads "134744072" and "0x8080808" as addresses, and those can lie anywhere. */
const NUMBER = /^(\d+|0x[0-9a-f]*)$/i;

export function isLanHost(host: string): boolean {
  return isIPv4(host) ? SHOP_NETWORK.check(host) : SINGLE_NAME.test(host) && !NUMBER.test(host);
}

export function sendOverTcp(host: string, port: number, bytes: Buffer, quietMs = 8000): Promise<PrintOutcome> {
  const socket = new Socket();
  const outcome = new Promise<PrintOutcome>((settle) => {
    const fail = (error: Error) => settle({ ok: false, error: error.message || String(error) });
    socket.setTimeout(quietMs, () => fail(new Error('timeout')));
    socket.on('error', fail).on('close', () => settle({ ok: true }));
    try {
      // A printer may answer with its status; unread, that would keep the connection from closing.
      socket.connect(port, host, () => socket.end(bytes)).resume();
    } catch (error) {
      fail(error instanceof Error ? error : new Error(String(error)));
    }
  });
  return outcome.finally(() => socket.destroy());
}
