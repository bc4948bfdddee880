import { I18n } from '#/core/text/I18n';
import type { Fault, SentRequest } from '#/model/faultyLine.fixture';
import type { Button, Change, Changes } from './Change';
import { type Difference, differencesOf, lostOf } from './differences';
import { isReading, nameOf, useStage } from './stage';

export type { Button, Change, Changes, Sim } from './Change';

type Disturbance = {
  /** Describes it in the report. */
  description: string;
  /** What happens to one request. */
  first: Fault;
  /** What happens to all requests after it, until the user has read the result. */
  later?: Fault;
};

const DISTURBANCES: Disturbance[] = [
  { description: 'it is refused', first: { code: 1, msg: 'busy', error: 'busy', result: 'busy' } },
  { description: 'it gets lost', first: 'cut' },
  { description: 'its answer is lost', first: 'lost' },
  { description: 'the line is cut before it', first: 'cut', later: 'cut' },
  { description: 'the line is cut after it', first: 'lost', later: 'cut' },
];

/** Two, because what a form shows is read again before it is changed. */
const DISTURBED_READS_PER_NAME = 2;

/** A change may have many writes, and the machine may be busy. */
const TEST_TIMEOUT_MS = 120000;
const MAX_SHOWN_DIFFERENCES = 6;

/** Tells whether a message says that the result can't be seen yet. */
const isUnseen = (message: string) => message.includes(I18n.t('common.notSeenYet'));
/** Tells whether a message leaves open what was done. */
const leavesOpen = (message: string) => isUnseen(message) || /^No answer|n't known/.test(message);

/** One request of a change: the nth of that name, from 0. */
type Request = { name: string; nth: number };

/** Returns a function that numbers requests. It has to be called once for each request that is sent. */
const countRequests = () => {
  const counts: Record<string, number> = {};
  return (sentRequest: SentRequest): Request => {
    const name = nameOf(sentRequest);
    const nth = counts[name] ?? 0;
    counts[name] = nth + 1;
    return { name, nth };
  };
};

const isSameRequest = (a: Request, b: Request) => a.name === b.name && a.nth === b.nth;

/** Without this error, a request whose name differs in each try would never be disturbed. */
const notSentAgain = (requests: Request[]) => {
  const names = requests.map(({ name }) => name).join(', ');
  return new Error(
    `The same change doesn't send these again: ${names}. Does \`nameOf\` call them the same in each try?`,
  );
};

/** A fault in one line, and the differences that show it. */
type Finding = { what: string; where: Difference[] };

const textOf = ({ what, where }: Finding) => {
  const lines = where.slice(0, MAX_SHOWN_DIFFERENCES).map(({ place, how }) => `${place} ${how}`);
  const more = where.length > MAX_SHOWN_DIFFERENCES ? [`… and ${where.length - MAX_SHOWN_DIFFERENCES} more`] : [];
  return [what, ...lines, ...more].join('\n        ');
};

/**
 * Defines a test for each change. The test makes the change undisturbed first. Then it disturbs each of its writes in
 * every way, each time in a new world. What the user reads has to be true. After a failure he presses again, and the
 * result has to be the same as undisturbed. Reads that fail or lack a part must not be taken for empty ones.
 */
export const testEveryCut = (changes: Changes): void => {
  const { sim, open, press, disturb, state, trace } = useStage();

  /** Makes a change while nothing fails. Returns its reads and writes, and the state of the world before and after. */
  const makeUndisturbed = async (change: Change) => {
    const button = await open(change);
    const formerState = state();
    const writes: Request[] = [];
    const reads: Request[] = [];
    const numbered = countRequests();
    disturb((sentRequest) => {
      const request = numbered(sentRequest);
      if (isReading(sentRequest)) return void reads.push(request);
      const before = trace();
      return async () => {
        if (trace() !== before) writes.push(request);
      };
    });
    const message = await press(button);
    if (message) throw new Error(`It fails though nothing is disturbed: "${message}"`);
    if (!writes.length)
      throw new Error('It changes nothing. An order that leaves no trace has to be named in `orders`.');
    const expectedState = state();
    change.colleague?.(sim.world);
    /** `sharedState`: the state with the colleague's change, too. */
    return { reads, writes, formerState, expectedState, sharedState: state() };
  };
  type Expected = Awaited<ReturnType<typeof makeUndisturbed>>;

  /**
   * Presses while one request fails in this way, and those after it in the way of `later`. Returns the error message, or
   * '' after a success.
   */
  const pressWithDisturbedWrite = async (
    button: Button,
    write: Request,
    { first, later }: Pick<Disturbance, 'first' | 'later'>,
  ) => {
    const numbered = countRequests();
    let isSent = false;
    disturb((sentRequest) => {
      if (isSent) return later;
      isSent = isSameRequest(numbered(sentRequest), write);
      return isSent ? first : undefined;
    });
    const message = await press(button);
    if (!isSent) throw notSentAgain([write]);
    return message;
  };

  /**
   * Makes a change while one of its writes fails, presses the button again, and returns what is wrong in the world or
   * in the messages.
   */
  const checkWrite = async (change: Change, write: Request, expected: Expected, disturbance: Disturbance) => {
    const { formerState, expectedState, sharedState } = expected;
    const isCut = !!disturbance.later;
    const findings: Finding[] = [];
    const addFinding = (what: string, where: Difference[] = []) => void findings.push({ what, where });

    const button = await open(change);
    const message = await pressWithDisturbedWrite(button, write, disturbance);
    const differences = differencesOf(expectedState, state());
    if (!message) {
      if (differences.length) addFinding('The user reads that it is done, but', differences);
      return findings;
    }
    if (!differences.length && !(isCut && leavesOpen(message)))
      addFinding(`All is done, but the user reads "${message}"`);
    else if (!isCut && isUnseen(message)) addFinding('The line works, but the user reads that it cannot be seen.');
    const lostThings = change.keepsOld ? lostOf(formerState, expectedState, state()) : [];
    if (lostThings.length) addFinding('Whoever gives up now has neither the old nor the new:', lostThings);

    change.colleague?.(sim.world);
    const secondMessage = await press(button);
    const differencesAfterwards = differencesOf(sharedState, state());
    if (secondMessage) addFinding(`The second press fails: "${secondMessage}"`, differencesAfterwards);
    else if (differencesAfterwards.length)
      addFinding('After the second press the user reads that it is done, but', differencesAfterwards);
    return findings;
  };

  /**
   * Makes a change while a colleague changes the same thing right after one of its writes. Returns what is wrong then.
   */
  const checkWithColleague = async (change: Change, write: Request, { sharedState }: Expected): Promise<Finding[]> => {
    const button = await open(change);
    const message = await pressWithDisturbedWrite(button, write, { first: async () => change.colleague?.(sim.world) });
    const where = differencesOf(sharedState, state());
    if (message) return [{ what: `It fails: "${message}"`, where }];
    return where.length ? [{ what: 'The user reads that it is done, but', where }] : [];
  };

  /** Returns the findings as text, without the harmless ones. */
  const harmIn = (change: Change, findings: Finding[]): string[] =>
    findings.flatMap(({ what, where }) => {
      const harmful = where.filter(({ place, how }) => !change.harmless?.test(`${place} ${how}`));
      const isHarmless = change.harmless?.test(what) || (where.length && !harmful.length);
      return isHarmless ? [] : textOf({ what, where: harmful });
    });

  /** Returns the faults of one write, each once with all disturbances that cause it. */
  const reportOn = async (change: Change, write: Request, expected: Expected): Promise<string[]> => {
    /** The disturbances that cause each fault. */
    const causes = new Map<string, string[]>();
    const addCause = (description: string, findings: Finding[]) => {
      for (const text of harmIn(change, findings)) causes.set(text, [...(causes.get(text) ?? []), description]);
    };
    for (const disturbance of DISTURBANCES)
      addCause(disturbance.description, await checkWrite(change, write, expected, disturbance));
    if (change.colleague)
      addCause('a colleague comes right after it', await checkWithColleague(change, write, expected));
    return [...causes].map(([text, all]) => `    when ${all.join(', or ')}:\n      ${text}`);
  };

  /**
   * Presses while the first of these reads is disturbed, and removes it from `reads`. With `cut`, its repeats fail,
   * too.
   */
  const pressWithDisturbedRead = async (button: Button, reads: Request[], how: 'half' | 'cut') => {
    const numbered = countRequests();
    let disturbed: Request | undefined;
    disturb((sentRequest) => {
      const request = numbered(sentRequest);
      if (disturbed) return how === 'cut' && disturbed.name === request.name ? how : undefined;
      const index = reads.findIndex((read) => isSameRequest(read, request));
      if (index < 0) return undefined;
      [disturbed] = reads.splice(index, 1);
      return how;
    });
    return { message: await press(button), disturbed };
  };

  /**
   * Presses until the change is made, each time while another of these reads is disturbed. Returns the last message, and
   * the read that was disturbed last, if any.
   */
  const pressUntilDone = async (button: Button, reads: Request[], how: 'half' | 'cut') => {
    let lastDisturbed: Request | undefined;
    while (true) {
      const { message, disturbed } = await pressWithDisturbedRead(button, reads, how);
      lastDisturbed = disturbed ?? lastDisturbed;
      if (!message || !disturbed) return { message, lastDisturbed };
    }
  };

  /**
   * Disturbs each read once: it succeeds without its data, or gets no answer. That must not be taken for an empty list.
   * Each press disturbs another read, so that few worlds are needed. What only the first press of a form reads is
   * disturbed in the next world.
   */
  const reportOnReads = async (
    change: Change,
    { reads, expectedState }: Expected,
    how: 'half' | 'cut',
  ): Promise<string[]> => {
    const remainingReads = reads.filter(({ nth }) => nth < DISTURBED_READS_PER_NAME);
    const reports: string[] = [];
    while (remainingReads.length) {
      const { message, lastDisturbed } = await pressUntilDone(await open(change), remainingReads, how);
      if (!lastDisturbed) throw notSentAgain(remainingReads);
      const where = differencesOf(expectedState, state());
      const what = message ? `The next press fails: "${message}"` : 'The user reads that it is done, but';
      const harm = message || where.length ? harmIn(change, [{ what, where }]) : [];
      const title = how === 'half' ? 'Half an answer to' : 'No answer to';
      reports.push(...harm.map((text) => `  ${title} ${lastDisturbed.name}\n      ${text}`));
    }
    return reports;
  };

  /**
   * Makes one change again and again, each time with another failure. Throws an error that lists all that went wrong.
   */
  const testChange = async (change: Change) => {
    const expected = await makeUndisturbed(change);
    const reports = [
      ...(await reportOnReads(change, expected, 'half')),
      ...(await reportOnReads(change, expected, 'cut')),
    ];
    for (const [index, write] of expected.writes.entries()) {
      const lines = await reportOn(change, write, expected);
      if (lines.length) reports.push(`  Write ${index + 1} of ${expected.writes.length}, ${write.name}`, ...lines);
    }
    if (!reports.length) return;
    const failure = new Error();
    // The place where it was thrown is of no use.
    failure.stack = ['What goes wrong:', ...reports].join('\n\n');
    throw failure;
  };

  test.each(Object.entries(changes))('%s', (_, change) => testChange(change), TEST_TIMEOUT_MS);
};
