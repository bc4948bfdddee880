import type { Page } from '@playwright/test';

/** A text that can't be read properly. */
export type TextFault = { fault: 'cut' | 'broken' | 'overlaps'; texts: string[] };

/**
 * Scrolls the page from top to end, and returns the texts in front that are cut off, broken within a word, or overlap.
 * It runs in the page.
 */
const findTextFaults = async () => {
  type Text = { box: HTMLElement; text: string; lines: DOMRect[] };
  const faults = new Map<string, TextFault>();
  const brush = document.createElement('canvas').getContext('2d') as CanvasRenderingContext2D;
  const clips = (overflow: string) => overflow === 'hidden' || overflow === 'clip';

  /** Returns the texts on the screen that nothing covers, with the rectangles of their lines. */
  const textsInView = (): Text[] =>
    [...document.querySelectorAll<HTMLElement>('body *')].flatMap((box) => {
      const nodes = [...box.childNodes].filter((node) => node.nodeType === Node.TEXT_NODE && node.textContent?.trim());
      if (!nodes.length || !box.checkVisibility({ opacityProperty: true, visibilityProperty: true })) return [];
      const lines = nodes.flatMap((node) => {
        const range = document.createRange();
        range.selectNodeContents(node);
        return [...range.getClientRects()];
      });
      const firstLine = lines.find(({ width, height }) => width > 1 && height > 1);
      if (!firstLine || box.closest('svg, script, style, noscript')) return [];
      const [x, y] = [Math.max(firstLine.left + 2, 1), firstLine.top + firstLine.height / 2];
      const isInFront =
        document.elementsFromPoint(x, y)[0]?.contains(box) || box.contains(document.elementFromPoint(x, y));
      return isInFront ? [{ box, text: box.textContent ?? '', lines }] : [];
    });

  /** Tells whether the line hides the upper or lower parts of its letters. */
  const isLow = (box: HTMLElement, text: string) => {
    const { fontWeight, fontSize, fontFamily, lineHeight } = getComputedStyle(box);
    // Small letters are measured in whole pixels only, so measure large ones.
    const scale = 100 / parseFloat(fontSize);
    brush.font = `${fontWeight} 100px ${fontFamily}`;
    const ink = brush.measureText(text);
    const line = parseFloat(lineHeight) * scale;
    const above = (line + ink.fontBoundingBoxAscent - ink.fontBoundingBoxDescent) / 2;
    const hidden = Math.max(ink.actualBoundingBoxAscent - above, ink.actualBoundingBoxDescent - (line - above));
    return hidden > 1.5 * scale;
  };

  /** Tells whether a text doesn't fit into its box, or reaches beyond the screen. */
  const isCut = ({ box, text, lines }: Text) => {
    if (clips(getComputedStyle(box).overflowX)) {
      return box.scrollWidth > box.clientWidth + 1 || box.scrollHeight > box.clientHeight + 3 || isLow(box, text);
    }
    const [left, right] = [Math.min(...lines.map((line) => line.left)), Math.max(...lines.map((line) => line.right))];
    for (let container = box.parentElement; container; container = container.parentElement) {
      const { overflowX } = getComputedStyle(container);
      // The user can scroll sideways to read on.
      if (overflowX !== 'visible' && !clips(overflowX) && container.scrollWidth > container.clientWidth + 1)
        return false;
      const edge = container.getBoundingClientRect();
      if (clips(overflowX) && (left < edge.left - 1 || right > edge.right + 1)) return true;
    }
    return left < -1 || right > innerWidth + 1;
  };

  /** Tells whether a line ends within a word. */
  const isBroken = ({ box }: Text) =>
    [...box.childNodes].some((node) =>
      [
        ...(node.nodeType === Node.TEXT_NODE ? (node.textContent ?? '') : '').matchAll(
          /[\p{Script=Latin}\p{Script=Cyrillic}]{4,}/gu,
        ),
      ].some(({ 0: word, index }) => {
        const range = document.createRange();
        range.setStart(node, index);
        range.setEnd(node, index + word.length);
        return new Set([...range.getClientRects()].map(({ top }) => Math.round(top))).size > 1;
      }),
    );

  /** Tells whether two texts cover each other, with nothing between them that hides the lower one. */
  const isOverlapping = (text: Text, otherText: Text) =>
    !text.box.contains(otherText.box) &&
    !otherText.box.contains(text.box) &&
    text.lines.some((a) =>
      otherText.lines.some((b) => {
        const [left, right] = [Math.max(a.left, b.left), Math.min(a.right, b.right)];
        const [top, bottom] = [Math.max(a.top, b.top), Math.min(a.bottom, b.bottom)];
        if (right - left < 3 || bottom - top < 5) return false;
        // An element between them may hide the lower one.
        const layers = document.elementsFromPoint((left + right) / 2, (top + bottom) / 2);
        const places = [layers.indexOf(text.box), layers.indexOf(otherText.box)].sort(
          (first, second) => first - second,
        );
        const between = places[0] === -1 ? undefined : layers.slice(places[0], places[1]);
        return !!between?.every((layer) => /rgba\(.* 0\)/.test(getComputedStyle(layer).backgroundColor));
      }),
    );

  const addFault = (fault: TextFault['fault'], ...texts: Text[]) => {
    const textFault = { fault, texts: texts.map(({ text }) => text) };
    faults.set(JSON.stringify(textFault), textFault);
  };

  const scrolledElement = document
    .elementsFromPoint(innerWidth / 2, innerHeight / 2)
    .find((part) => /auto|scroll/.test(getComputedStyle(part).overflowY) && part.scrollHeight > part.clientHeight + 1);
  for (let top = 0; ; top += (scrolledElement?.clientHeight ?? 0) * 0.8) {
    if (scrolledElement) scrolledElement.scrollTop = top;
    await new Promise((drawn) => requestAnimationFrame(() => requestAnimationFrame(drawn)));
    const texts = textsInView();
    texts.forEach((text, index) => {
      if (isCut(text)) addFault('cut', text);
      if (isBroken(text)) addFault('broken', text);
      for (const otherText of texts.slice(index + 1))
        if (isOverlapping(text, otherText)) addFault('overlaps', text, otherText);
    });
    if (!scrolledElement || top + scrolledElement.clientHeight >= scrolledElement.scrollHeight - 1) break;
  }
  if (scrolledElement) scrolledElement.scrollTop = 0;
  return [...faults.values()];
};

/** Returns the texts of the page in front that are cut, break within a word or overlap. */
export const textFaults = (scrolledElement: Page): Promise<TextFault[]> => scrolledElement.evaluate(findTextFaults);
