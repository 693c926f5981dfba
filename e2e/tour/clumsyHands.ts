import type { Page, Request } from '@playwright/test';
import { fireGun } from '../support/gun.ts';

const NOBODYS_CODE = '4006381333931';

declare global {
  interface Window {
    hands: ReturnType<typeof watchHands>;
  }
}

/** Runs in the page: tells what a hand can reach there, and what has come of it. */
function watchHands() {
  const LAYER = '.MuiModal-root:not(.MuiModal-hidden)';
  let layersOpened = 0;
  let pressed: string[] = [];
  let before: { front?: Element; states: string[] } = { states: [] };
  const frontLayer = () => [...document.querySelectorAll(LAYER)].at(-1);

  const traits = (element: Element, names: string[]) => names.map((name) => Reflect.get(element, name) ?? '').join(' ');
  const kindOf = (element: Element) => traits(element, ['localName', 'type', 'role', 'inputMode']);
  function nameOf(element: Element): string {
    const label = element instanceof HTMLInputElement && element.labels?.[0]?.textContent;
    return (element.ariaLabel || label || element.textContent).replace(/\d/g, '').trim();
  }

  /** One element for each answer of `sort`, in the dialog or menu in front, if any. The first row stands for its list. */
  function oneOfEach(selector: string, sort: (element: Element) => string): Map<string, Element> {
    const place = frontLayer() ?? document.querySelector('main');
    const found = [...(place?.querySelectorAll(selector) ?? [])].filter(
      (element) =>
        element.checkVisibility() &&
        !element.matches(':disabled, [aria-disabled=true], [tabindex="-1"]') &&
        !element.closest('li, tr')?.previousElementSibling,
    );
    return new Map(found.toReversed().map((element) => [sort(element), element]));
  }

  const choices = {
    kinds: () => oneOfEach('input, textarea, button, a, [tabindex="0"]', kindOf),
    buttons: () => oneOfEach('button:not([aria-pressed])', nameOf),
  };

  /** Whatever a scan may not change: figures, choices, open lists, the address. Fields made for codes may take it. */
  const look = () => [
    location.hash.replace(/\?.*/, ''),
    ...[...document.querySelectorAll('input, textarea, [aria-pressed], [aria-expanded]')]
      .filter((element) => element.checkVisibility() && !element.matches('[data-code]'))
      .map((element) => `${nameOf(element)} ${traits(element, ['value', 'checked', 'ariaPressed', 'ariaExpanded'])}`),
  ];

  new MutationObserver((changes) => {
    for (const node of changes.flatMap(({ addedNodes }) => [...addedNodes]))
      if (node instanceof Element && node.matches(LAYER)) layersOpened++;
  }).observe(document, { childList: true, subtree: true });
  window.addEventListener(
    'click',
    ({ target }) => {
      // A field made for looking codes up may press the button that does it.
      if (target instanceof Element && !document.querySelector('[data-aim][data-code=find]'))
        pressed.push(nameOf(target));
    },
    true,
  );

  return {
    list: (choice: keyof typeof choices) => [...choices[choice]().keys()].toReversed(),
    /** Puts the cursor there, and marks it for the journey's own hand. */
    aimAt(choice: keyof typeof choices, name: string): boolean {
      const target = choices[choice]().get(name);
      document.querySelector('[data-aim]')?.removeAttribute('data-aim');
      target?.setAttribute('data-aim', '');
      if (target instanceof HTMLElement) target.focus();
      return target !== undefined;
    },
    remember() {
      before = { front: frontLayer(), states: look() };
      pressed = [];
    },
    harm: () => [
      ...look().filter((state) => !before.states.includes(state)),
      ...pressed.map((name) => `pressed ${name}`),
      ...(before.front && !before.front.checkVisibility() ? ['the dialog is gone'] : []),
    ],
    layers: () => ({
      opened: layersOpened,
      front: (frontLayer()?.querySelector('h2, li') ?? frontLayer())?.textContent,
    }),
  };
}

/** A stock count sends each scan, which is what it's there for. */
const isWrite = (request: Request) =>
  request.method() !== 'GET' &&
  !/\/auth\/|\/preview$|\/prices$|\/scans$/.test(request.url()) &&
  !request.postData()?.includes('"preview":true');

/**
 * Somebody whose gun goes off at each kind of control, and who double-clicks every button. Nothing they do reaches the
 * books. Answers a function that tries the screen in front, and tells what harm was done.
 */
export async function clumsyHands(page: Page, loaded: () => Promise<void>) {
  let writes: string[] = [];
  /**
   * What needs no second try: dialogs, buttons that open nothing else, and all kinds of control but fields. The camera
   * takes codes itself.
   */
  const known = new Set(['Scan with camera']);
  await page.addInitScript(`window.hands = (${watchHands.toString()})()`);
  await page.route('**/api/**', (route, request) => {
    if (!isWrite(request)) return route.continue();
    writes.push(`sent ${request.method()} ${new URL(request.url()).pathname}`);
    return route.fulfill({ status: 400, json: { code: 'VALIDATION' } });
  });

  // Behind another tab the page is hardly drawn, so each wait for it would take a second.
  page.on('popup', (tab) => void tab.close());

  const layers = () => page.evaluate(() => window.hands.layers());

  /** Starting the application anew takes seconds, so that is for what Escape does not close. */
  async function comeBackTo(address: string) {
    if ((await layers()).front !== undefined) {
      await page.keyboard.press('Escape');
      await loaded();
      if ((await layers()).front !== undefined) await page.goto('about:blank');
    }
    if (page.url() === address) return;
    await page.goto(address);
    await loaded();
  }

  async function scanAtEachKind(place: string): Promise<string[]> {
    writes = [];
    await page.evaluate(() => window.hands.remember());
    for (const kind of await page.evaluate(() => window.hands.list('kinds'))) {
      if (known.has(kind) || !(await page.evaluate((name) => window.hands.aimAt('kinds', name), kind))) continue;
      await fireGun(page, NOBODYS_CODE);
      if (!/^input|^textarea/.test(kind)) known.add(kind);
    }
    await loaded();
    const harm = [...(await page.evaluate(() => window.hands.harm())), ...writes];
    return harm.length > 0 ? [`${place}: scans do harm: ${harm.join(', ')}`] : [];
  }

  return async function tryScreen(name: string): Promise<string[]> {
    const address = page.url();
    const harm = await scanAtEachKind(name);
    await comeBackTo(address);
    for (const button of await page.evaluate(() => window.hands.list('buttons'))) {
      if (known.has(button) || !(await page.evaluate((name) => window.hands.aimAt('buttons', name), button))) continue;
      const before = await layers();
      await page.locator('[data-aim]').dblclick();
      await loaded();
      const { front, opened } = await layers();
      if (front === undefined && opened > before.opened)
        harm.push(`${name}: a double click on ${button} closes what it opens`);
      // Elsewhere, the same word may open another dialog.
      if (front === undefined || known.has(front)) known.add(button);
      else harm.push(...(await scanAtEachKind(`${name}, ${button}`)));
      if (front !== undefined) known.add(front);
      await comeBackTo(address);
    }
    return harm;
  };
}
