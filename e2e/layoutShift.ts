import type { Page } from '@playwright/test';

/** Good web pages stay below this: https://web.dev/articles/cls */
const MAX_LAYOUT_SHIFT = 0.1;

/**
 * These screens may move, by their titles. On the tab "Family", the children's devices stand above the tiles, but are
 * read later. "Clients" begins with the weakest signals, which change. "Prefer 5 GHz" may ask a question above its
 * charts.
 */
const EXCEPTED_SCREENS = ['Scene', 'Clients', 'Prefer 5 GHz'];

const shifts = new Map<string, string>();

/** Returns the cumulative layout shift of each screen that has moved too much since the last call. */
export const takeShifts = () => {
  const result = Object.fromEntries(shifts);
  shifts.clear();
  return result;
};

/**
 * Measures the cumulative layout shift of each screen, as browsers define it: the largest sum of shifts that follow each
 * other within a second, for at most five seconds. What an input causes within half a second doesn't count. Here, that
 * also holds for scrolling, and for work whose progress the screen shows: it may move until half a second after the end.
 * Call it before the page is opened.
 */
export const watchShifts = async (page: Page) => {
  await page.exposeFunction('noteShift', (title: string, sum: number, moved: string) => {
    if (sum <= MAX_LAYOUT_SHIFT || EXCEPTED_SCREENS.includes(title)) return;
    shifts.set(title, `${sum.toFixed(2)}, last moved: ${moved}`);
  });
  await page.addInitScript(() => {
    // Not the web pages that a page shows.
    if (window !== top) return;
    type Shift = PerformanceEntry & { value: number; hadRecentInput: boolean; sources: { node: Node | null }[] };
    let busyAt = Number.NEGATIVE_INFINITY;
    const noteBusy = () => {
      busyAt = performance.now();
    };
    // Long lists then draw other rows.
    addEventListener('wheel', noteBusy, { capture: true, passive: true });
    const noteProgress = () => {
      // Not the steps of a wizard, which are counted from 1.
      const rings = [...document.querySelectorAll('[role=progressbar][aria-valuemin="0"]')];
      if (rings.some((ring) => ring.checkVisibility())) noteBusy();
    };
    setInterval(noteProgress, 100);
    let [title, sum, startedAt, lastAt] = ['', 0, 0, 0];
    new PerformanceObserver((list) => {
      // On a busy machine, the interval may be late.
      noteProgress();
      for (const { value, startTime, hadRecentInput, sources } of list.getEntries() as Shift[]) {
        if (hadRecentInput || startTime - busyAt < 500) continue;
        if (title !== document.title || startTime - lastAt > 1000 || startTime - startedAt > 5000) {
          [title, sum, startedAt] = [document.title, 0, startTime];
        }
        lastAt = startTime;
        sum += value;
        Object(window).noteShift(title, sum, sources[0]?.node?.textContent?.slice(0, 60));
      }
    }).observe({ type: 'layout-shift', buffered: true });
  });
};
