import { tabStorage } from './storage.ts';
import { randomUuid } from './uuid.ts';
import { keepWindowLock } from './windowLock.ts';

const TAB_KEY = 'mirvo.tab';

async function claimTab(): Promise<void> {
  const owner = tabStorage.get(TAB_KEY);
  if (owner && (await keepWindowLock(`tab.${owner}`))) return;
  if (owner) tabStorage.clear();
  const tab = randomUuid();
  tabStorage.set(TAB_KEY, tab);
  await keepWindowLock(`tab.${tab}`);
}

let claimed: Promise<void> | undefined;

/**
 * A duplicated tab starts with a copy of the other's storage. What is typed there is the other tab's, and so are its ids,
 * so this one begins afresh. To be awaited before a screen first opens that keeps what is typed in the tab.
 */
const ownTab = () => (claimed ??= claimTab());

/** Loads a screen that keeps what is typed in the tab. */
export const entryScreen =
  <Screen>(load: () => Promise<Screen>) =>
  async () => {
    const [screen] = await Promise.all([load(), ownTab()]);
    return screen;
  };
