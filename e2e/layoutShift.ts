import type { Page } from '@playwright/test';

const shifts: string[] = [];

/** Returns which pages have moved too much since the last call. */
export const takeShifts = () => shifts.splice(0);

/**
 * Notes pages that move by themselves more than good web pages do: their cumulative layout shift is above 0.1. That is
 * the sum of a burst of shifts, each at most a second after the last, for at most five seconds. What follows an input
 * within half a second doesn't count. Call it before the page is opened.
 */
export const watchShifts = async (page: Page) => {
  await page.exposeFunction('noteShift', (text: string) => shifts.push(text));
  await page.addInitScript(() => {
    // Not the web pages that a page shows.
    if (window !== top) return;
    type Shift = PerformanceEntry & { value: number; hadRecentInput: boolean; sources: { node: Node | null }[] };
    // Short messages lie above the page, and make way for dialogs.
    const isMessage = ({ node }: Shift['sources'][number]) =>
      node instanceof Element && !!(node.closest('[role=status]') ?? node.querySelector('[role=status]'));
    let [sum, startedAt, lastAt] = [0, 0, 0];
    new PerformanceObserver((list) => {
      for (const { value, startTime, hadRecentInput, sources } of list.getEntries() as Shift[]) {
        if (hadRecentInput || sources.some(isMessage)) continue;
        if (startTime - lastAt > 1000 || startTime - startedAt > 5000) [sum, startedAt] = [0, startTime];
        lastAt = startTime;
        sum += value;
        const what = `${document.title}: ${sources[0]?.node?.textContent?.slice(0, 60)}`;
        if (sum > 0.1) Object(window).noteShift(`${sum.toFixed(2)} ${what}`);
      }
    }).observe({ type: 'layout-shift', buffered: true });
  });
};
