import { appendFileSync } from 'node:fs';
import { type Page, test } from '@playwright/test';

/** One jump of a page's layout, as the page notes it. */
type Jump = {
  /** The heading of the screen in front. */
  title?: string;
  /** Milliseconds since the page has shown the answer to the last press, key or scroll; absent if there was none. */
  sinceInput?: number;
  /** It belongs to the answer to the last press, key or scroll. */
  isAnswer: boolean;
  /** Buttons and fields that moved, in points. */
  moved: { what: string; dx: number; dy: number }[];
  /** What came and went just before, which is mostly the cause. */
  came: string[];
  went: string[];
};

const PREFIX = 'JUMP ';

/** What has moved in each test that is running since `takeMoves`, by the test's id. */
const moves = new Map<string, string[]>();
/** What may move in each test that is running, by the test's id. */
const mayMoveIn = new Map<string, RegExp[]>();

/**
 * Lets buttons and fields with such a name move by themselves in the test that is running. `reason` says why they have
 * to.
 */
export const mayMove = (name: RegExp, reason: string) => {
  const info = test.info();
  info.annotations.push({ type: 'may move', description: `${name}: ${reason}` });
  mayMoveIn.set(info.testId, [...(mayMoveIn.get(info.testId) ?? []), name]);
};

/** Returns what has moved by itself in the test that is running since the last call. */
export const takeMoves = (): string[] => {
  const { testId } = test.info();
  const taken = moves.get(testId) ?? [];
  moves.delete(testId);
  return taken;
};

/**
 * Notes each time that something that can be pressed moves on the screen by itself: a finger that is on its way presses
 * something else then. Call it before the page is opened. With MOVES=<file> it also adds a line to that file for each
 * jump.
 */
export const watchMoves = async (page: Page) => {
  const info = test.info();
  // A page may stay open after its test, and its world is gone then.
  const isOver = () => {
    try {
      return test.info() !== info;
    } catch {
      return true;
    }
  };
  page.on('console', (message) => {
    const text = message.text();
    if (!text.startsWith(PREFIX) || isOver()) return;
    const jump: Jump = JSON.parse(text.slice(PREFIX.length));
    if (jump.isAnswer) return;
    const moved = jump.moved.filter(({ what }) => !mayMoveIn.get(info.testId)?.some((name) => name.test(what)));
    if (!moved.length) return;
    const names = moved.map(({ what, dx, dy }) => `${what} by ${dx}, ${dy}`).join('; ');
    const cause = [...jump.came.map((text) => `came: ${text}`), ...jump.went.map((text) => `went: ${text}`)].join('; ');
    const line = `${jump.title}: ${names}, ${jump.sinceInput} ms after the last press. ${cause}`;
    moves.set(info.testId, [...(moves.get(info.testId) ?? []), line]);
    const { MOVES } = process.env;
    if (MOVES) appendFileSync(MOVES, `${JSON.stringify({ test: info.titlePath.join(' › '), ...jump })}\n`);
  });
  await page.addInitScript((prefix) => {
    const controls = '[role=button],[role=tab],[role=radio],[role=checkbox],[role=switch],[role=link],input,textarea';
    // While a form is being saved, nothing in it can be pressed.
    const pressable = `:is(${controls}):not([aria-disabled=true],:disabled,[readonly])`;
    const MIN_DISTANCE = 8;
    const CAUSE_MS = 150;
    /**
     * What moves within 100 ms after the first frame that follows a press belongs to its answer. They are counted in
     * frames that are on time, since a busy phone draws an answer bit by bit.
     */
    const ANSWER_FRAMES = 6;
    const FRAME_MS = 25;
    const MAX_ANSWER_MS = 600;
    // The application may replace it.
    const say = console.debug.bind(console);

    let lastInputAt: number | undefined;
    /** How many inputs have not been answered by a frame yet. */
    let openInputs = 0;
    /** When the answer to the last input was complete. */
    let answeredAt = 0;
    let inputCount = 0;
    const followAnswer = () => {
      const input = inputCount;
      const startedAt = performance.now();
      let lastFrameAt = startedAt;
      let framesInTime = 0;
      const countFrame = () => {
        if (input !== inputCount) return;
        const now = performance.now();
        if (now - lastFrameAt < FRAME_MS) framesInTime += 1;
        lastFrameAt = now;
        if (framesInTime < ANSWER_FRAMES && now - startedAt < MAX_ANSWER_MS) requestAnimationFrame(countFrame);
        else answeredAt = now;
      };
      requestAnimationFrame(countFrame);
    };
    for (const kind of ['pointerdown', 'pointerup', 'keydown', 'input', 'wheel', 'scroll', 'resize']) {
      const note = () => {
        lastInputAt = performance.now();
        openInputs += 1;
        inputCount += 1;
        answeredAt = Number.POSITIVE_INFINITY;
        // A slow phone needs longer for its answer. The message arrives once the frame is drawn.
        requestAnimationFrame(() => {
          const { port1, port2 } = new MessageChannel();
          port1.onmessage = () => {
            openInputs -= 1;
            lastInputAt = performance.now();
            if (!openInputs) followAnswer();
          };
          port2.postMessage('drawn');
        });
      };
      window.addEventListener(kind, note, true);
    }

    const changes: { at: number; kind: 'came' | 'went'; text: string }[] = [];
    /** When the second frame with a new node began. Until then the node has only appeared. */
    const secondFrames = new WeakMap<Node, number>();
    const hasJustAppeared = (element: Element, container: Element, time: number) => {
      for (let part: Element | null = element; part && part !== container; part = part.parentElement) {
        if ((secondFrames.get(part) ?? 0) > time) return true;
      }
      return false;
    };
    new MutationObserver((records) => {
      const at = performance.now();
      const note = (kind: 'came' | 'went') => (node: Node) =>
        changes.push({ at, kind, text: (node.textContent ?? '').slice(0, 60) });
      const newNodes = records.flatMap(({ addedNodes }) => [...addedNodes]);
      const noteFrame = (time: number) => {
        for (const node of newNodes) secondFrames.set(node, time);
      };
      noteFrame(Number.POSITIVE_INFINITY);
      // The frame's own time may lie before the first frame was complete.
      requestAnimationFrame(() => requestAnimationFrame(() => noteFrame(performance.now())));
      for (const { addedNodes, removedNodes } of records) {
        addedNodes.forEach(note('came'));
        removedNodes.forEach(note('went'));
      }
      changes.splice(0, changes.length - 200);
    }).observe(document, { childList: true, subtree: true });

    /** Whether something else lies over an element, such as a dialog. */
    const isCovered = (element: Element) => {
      const { x, y, width, height } = element.getBoundingClientRect();
      const top = document.elementFromPoint(x + width / 2, y + height / 2);
      return !!top && !element.contains(top) && !top.contains(element);
    };

    const nameOf = (element: Element) => {
      const name = element.getAttribute('aria-label') ?? element.textContent ?? '';
      return `${element.getAttribute('role') ?? element.tagName.toLowerCase()} ${name.slice(0, 40)}`;
    };

    /** A button that grows or shrinks at one side, because its text changes, hasn't moved. */
    const shiftOf = (before: DOMRectReadOnly, after: DOMRectReadOnly) => {
      const [left, right] = [after.left - before.left, after.right - before.right];
      return Math.round(Math.abs(left) < Math.abs(right) ? left : right);
    };

    type Source = { node: Node | null; previousRect: DOMRectReadOnly; currentRect: DOMRectReadOnly };
    type LayoutShift = PerformanceEntry & { sources: Source[] };
    new PerformanceObserver((list) => {
      for (const { startTime, sources } of list.getEntries() as LayoutShift[]) {
        // What lies in a scrolling part is reported as it has moved within that part, so the moves of both are added
        // up.
        const distances = new Map<Element, { dx: number; dy: number }>();
        // What appears or disappears doesn't move.
        const hasNoMove = ({ previousRect, currentRect }: Source) => !previousRect.width || !currentRect.width;
        // What was there before has moved within a scrolling part, from beyond the edge of the window. It may stand where
        // it stood.
        const vagueNodes = sources.filter(hasNoMove).flatMap(({ node }) => {
          const wasThere = node instanceof Element && !hasJustAppeared(node, document.documentElement, startTime);
          return wasThere ? node : [];
        });
        const isVague = (element: Element) =>
          vagueNodes.some((node) => node.contains(element) || element.contains(node));
        for (const source of sources) {
          const { node, previousRect, currentRect } = source;
          if (!(node instanceof Element) || !node.isConnected || hasNoMove(source)) continue;
          // A label that moves within its button moves no button.
          const inside = node.closest(pressable)
            ? undefined
            : [...node.querySelectorAll(pressable)].find(
                (part) => !hasJustAppeared(part, node, startTime) && !isVague(part),
              );
          const element = node.matches(pressable) ? node : inside;
          if (!element || isCovered(element)) continue;
          const { dx, dy } = distances.get(element) ?? { dx: 0, dy: 0 };
          distances.set(element, {
            dx: dx + shiftOf(previousRect, currentRect),
            dy: dy + Math.round(currentRect.y - previousRect.y),
          });
        }
        const movedElements = [...distances]
          .filter(([, { dx, dy }]) => Math.max(Math.abs(dx), Math.abs(dy)) >= MIN_DISTANCE)
          .map(([element, distance]) => ({ what: nameOf(element), ...distance }));
        if (!movedElements.length) continue;
        const titles = [...document.querySelectorAll<HTMLElement>('h1,[role=heading][aria-level="1"]')];
        const title = titles.find((heading) => heading.offsetParent)?.textContent;
        const nearChanges = changes.filter(({ at, text }) => text && Math.abs(startTime - at) < CAUSE_MS);
        const textsOf = (kind: 'came' | 'went') =>
          [...new Set(nearChanges.filter((change) => change.kind === kind).map(({ text }) => text))].slice(0, 4);
        // The jumps of a frame may be reported before the message that it is drawn.
        const sinceAnswer = openInputs ? 0 : Math.round(startTime - (lastInputAt ?? 0));
        const sinceInput = lastInputAt === undefined ? undefined : sinceAnswer;
        const isAnswer = startTime <= answeredAt;
        const [came, went] = [textsOf('came'), textsOf('went')];
        say(prefix + JSON.stringify({ title, sinceInput, isAnswer, moved: movedElements, came, went }));
      }
    }).observe({ type: 'layout-shift', buffered: true });
  }, PREFIX);
};
