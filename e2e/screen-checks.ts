import { AxeBuilder } from '@axe-core/playwright';
import type { Page, Request } from '@playwright/test';

/** Returns an array that collects the page's errors, except failed requests. */
export function collectErrors(page: Page): string[] {
  const errors: string[] = [];
  page.on('pageerror', (error) => errors.push(error.message));
  page.on('console', (message) => {
    if (message.type() === 'error' && !message.text().startsWith('Failed to load'))
      errors.push(message.text());
  });
  return errors;
}

/** Returns a function that waits until the page is idle. */
export async function createIdleWaiter(
  page: Page,
  animated = false,
  isLate = (_: Request) => false,
): Promise<() => Promise<void>> {
  await page.addInitScript(
    (animated) => Object.assign(window, { Ionic: { config: { animated } } }),
    animated,
  );
  const pending = new Set<Request>();
  page.on('request', (request) => isLate(request) || pending.add(request));
  page.on('requestfinished', (request) => pending.delete(request));
  page.on('requestfailed', (request) => pending.delete(request));
  return async () => {
    let isQuiet: boolean;
    do {
      isQuiet = !pending.size;
      await page.evaluate(() => new Promise((done) => requestIdleCallback(done, { timeout: 1000 })));
    } while (!isQuiet || pending.size);
  };
}

/** Enlarges all texts, as the phone's setting for the text size does. */
export async function enlargeTexts(page: Page, percent: number) {
  await page.addStyleTag({ content: `body { text-size-adjust: ${percent}% !important }` });
  // The app adapts its layout within two frames.
  await page.evaluate(() => new Promise((done) => requestAnimationFrame(() => requestAnimationFrame(done))));
}

/** Returns serious accessibility errors, small texts and buttons, missing pictures, and dead arrows. */
export async function findAccessibilityErrors(page: Page): Promise<string[]> {
  // Without this mode, the check would take three times as long.
  const { violations } = await new AxeBuilder({ page }).setLegacyMode().analyze();
  const broken = violations.filter(({ impact }) => impact === 'serious' || impact === 'critical');
  const others = await Promise.all([
    findSmallTextsAndButtons(page),
    findMissingPictures(page),
    findUntappableArrows(page),
  ]);
  return [...broken.map(({ id }) => id), ...others.flat()];
}

/** Returns arrows that catch a tap themselves, although a button behind them should open the row. */
function findUntappableArrows(page: Page): Promise<string[]> {
  return page.evaluate(() =>
    [...document.querySelectorAll('ion-icon[name=chevron-forward]')]
      .filter((it) => {
        const { x, y, width, height } = it.getBoundingClientRect();
        const isHit = document.elementFromPoint(x + width / 2, y + height / 2) === it;
        return isHit && !it.closest('button, a, .ion-activatable');
      })
      .map((it) => `${it.parentElement!.textContent.trim()}: a tap on the arrow does nothing`),
  );
}

function findSmallTextsAndButtons(page: Page): Promise<string[]> {
  return page.evaluate(() => {
    const inSight = (it: Element) =>
      it.checkVisibility({ visibilityProperty: true, opacityProperty: true }) &&
      !it.closest('.leaflet-container, .app-unseen, ion-tab-bar');
    const found = new Set<string>();
    const texts = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT);
    while (texts.nextNode()) {
      const text = texts.currentNode as Text;
      if (!text.data.trim() || !inSight(text.parentElement!)) continue;
      const size = parseFloat(getComputedStyle(text.parentElement!).fontSize);
      if (size < 15) found.add(`${text.data.trim()}: letters of ${size} px`);
    }
    for (const it of document.querySelectorAll('button, ion-button, ion-checkbox, ion-radio, ion-toggle')) {
      // Some small buttons have an `::after` that makes their whole row tappable.
      if (!inSight(it) || getComputedStyle(it, '::after').position === 'absolute') continue;
      const { width, height } = it.getBoundingClientRect();
      const name = it.ariaLabel || it.textContent.trim();
      if (Math.min(width, height) < 47.5)
        found.add(`${name}: ${Math.round(width)} x ${Math.round(height)} px`);
    }
    return [...found];
  });
}

function findMissingPictures(page: Page): Promise<string[]> {
  return page.evaluate(() =>
    [...document.images]
      .filter(({ src, complete, naturalWidth }) => src && complete && !naturalWidth)
      .map((it) => `${it.getAttribute('src')} is missing`),
  );
}

type ContentElement = HTMLElement & { getScrollElement(): Promise<HTMLElement> };

/** Returns the texts that are cut off, and '…' if the screen itself doesn't fit. */
export function findCutTexts(page: Page): Promise<string[]> {
  return page.evaluate(async () => {
    const inSight = (it: Element) =>
      it.checkVisibility({ visibilityProperty: true, opacityProperty: true }) &&
      !it.closest('[aria-hidden=true], .leaflet-container');
    const parentOf = (it: Node): Element | undefined =>
      (it as Text).assignedSlot ?? it.parentElement ?? (it.getRootNode() as ShadowRoot).host;

    function isCut(text: Text) {
      const range = document.createRange();
      range.selectNodeContents(text);
      const box = range.getBoundingClientRect();
      // The empty space above and below the letters may be cut off.
      const margin = box.height / 4;
      let [fixedX, fixedY] = [true, true];
      for (let it = parentOf(text); it && box.width; it = parentOf(it)) {
        const { overflowX, overflowY, webkitLineClamp } = getComputedStyle(it);
        if (overflowX === 'visible' && overflowY === 'visible') continue;
        const edge = it.getBoundingClientRect();
        if (edge.width <= 1 || webkitLineClamp !== 'none') return false;
        fixedX &&= !/auto|scroll/.test(overflowX);
        fixedY &&= !/auto|scroll/.test(overflowY);
        if (fixedX && (box.left < edge.left - 1 || box.right > edge.right + 1)) return true;
        if (fixedY && (box.top < edge.top - margin || box.bottom > edge.bottom + margin)) return true;
      }
      return false;
    }

    const contents = [...document.querySelectorAll<ContentElement>('ion-content')].filter(inSight);
    const scrolled = await Promise.all(contents.map((it) => it.getScrollElement()));
    const isWide = [document.documentElement, ...scrolled].some((it) => it.scrollWidth > it.clientWidth);
    const isFlat = scrolled.some((it) => it.clientHeight < 100);
    const endOf = (it?: Element | null) => it?.getBoundingClientRect().bottom ?? Infinity;
    const isBelow = contents.some((it) => endOf(it) > endOf(it.closest('ion-router-outlet')) + 1);
    const found = new Set(isWide || isFlat || isBelow ? ['…'] : []);
    const texts = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT);
    while (texts.nextNode()) {
      const text = texts.currentNode as Text;
      if (text.data.trim() && inSight(text.parentElement!) && isCut(text)) found.add(text.data.trim());
    }
    return [...found];
  });
}

/** Returns words that are broken across two lines, except e-mail addresses and long decimals. */
export function findBrokenWords(page: Page): Promise<string[]> {
  return page.evaluate(() => {
    const found = new Set<string>();
    const range = document.createRange();
    const texts = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT);
    while (texts.nextNode()) {
      const text = texts.currentNode as Text;
      const holder = text.parentElement!;
      if (holder.clientWidth === 1 || holder.closest('.leaflet-container')) continue;
      for (const { index, 1: word } of text.data.matchAll(/\S+@\S+|\d+\.\d{9,}|([\p{L}\p{M}\d]+)/gu)) {
        if (!word) continue;
        range.setStart(text, index);
        range.setEnd(text, index + word.length);
        const tops = [...range.getClientRects()].filter(({ width }) => width).map(({ top }) => top);
        if (Math.max(...tops) - Math.min(...tops) > 5) found.add(`${word} is broken`);
      }
    }
    return [...found];
  });
}

/** Returns buttons, links and fields that an iPhone's notch or home bar covers. */
export async function findControlsUnderNotch(page: Page): Promise<string[]> {
  const phone = await page.context().newCDPSession(page);
  const [notch, bar] = [59, 21];
  const insets = { left: notch, right: notch, bottom: bar };
  await phone.send('Emulation.setSafeAreaInsetsOverride', { insets });
  const found = await page.evaluate(
    ([notch, bar]) =>
      [...document.querySelectorAll<HTMLElement>('a, button, input, textarea, ion-button')]
        .filter((it) => it.checkVisibility({ visibilityProperty: true, opacityProperty: true }))
        .filter((it) => {
          const { left, right, bottom } = it.getBoundingClientRect();
          const isFixed = !it.closest('ion-content, .ion-content-scroll-host');
          return left < notch || right > innerWidth - notch || (isFixed && bottom > innerHeight - bar);
        })
        .map((it) => `${it.ariaLabel || it.textContent.trim() || it.tagName} lies below the notch`),
    [notch, bar],
  );
  await phone.send('Emulation.setSafeAreaInsetsOverride', { insets: {} });
  return found;
}
