import { isRecord } from '#platform/record.ts';
import { deviceStorage } from '#platform/storage.ts';

const LAST_STATE_KEY = 'mirvo.display.last';
const CHANNEL_NAME = 'mirvo-customer-display';

export interface CustomerDisplayState {
  shopName: string;
  pairs: number;
  discount: number;
  total: number;
  /** `detail` is the colour and size. */
  lines: { name: string; detail: string; qty: number; total: number }[];
  /** Only from a save until the next bill starts. */
  done?: { number: string; total: number; change: number };
}

let channel: BroadcastChannel | undefined;

/** The counter works without a display, so a page that cannot make the channel simply goes without. */
function displayChannel(): BroadcastChannel | undefined {
  try {
    return (channel ??= new BroadcastChannel(CHANNEL_NAME));
  } catch {
    return undefined;
  }
}

const isDisplayState = (value: unknown): value is CustomerDisplayState => isRecord(value) && Array.isArray(value.lines);

/** The state is also stored, so that a display opened in the middle of a bill shows it at once. */
export function publishCustomerDisplay(state: CustomerDisplayState): void {
  deviceStorage.setJson(LAST_STATE_KEY, state);
  displayChannel()?.postMessage(state);
}

/** Hands over the last state and then each new one. Answers the function that stops it. */
export function followCustomerDisplay(show: (state: CustomerDisplayState) => void): () => void {
  const receive = (value: unknown) => isDisplayState(value) && show(value);
  const listener = (event: MessageEvent<unknown>) => receive(event.data);
  receive(deviceStorage.getJson(LAST_STATE_KEY));
  displayChannel()?.addEventListener('message', listener);
  return () => channel?.removeEventListener('message', listener);
}
