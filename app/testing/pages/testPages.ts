import { differencesOf } from '../faultInjection/differences';
import { exceptions } from './exceptions';
import { type Opened, type Page, type PageWorld, REFUSAL, useOpenPage } from './openPage';

const { ALL, FAULT, LOOK, SHARE = '1' } = process.env;

/** Without `ALL`, `SHARE` says which quarter of the pages is opened. */
const SHARES = 4;
/** Without `ALL`, how many requests of each page are refused. */
const MAX_REFUSED_REQUESTS = 2;
const TEST_TIMEOUT_MS = 600000;

const how = FAULT === 'cut' ? 'cut' : 'refused';

/** Matches texts that say that the page doesn't know something, or is still reading. They are no claims. */
const HONEST = new RegExp(
  `${REFUSAL}|could( not|n't) |not all .* could|can't |again|no answer|n(o|')t answer|once the phone is online|not reached|not tell|no( remote)? connection|failed|unknown|n(o|')t known|went wrong|^(Loading|Reading|Searching|OK$|Got it$)|(^|[^\\w])(–|--)([^\\w]|$)`,
  'i',
);
/** Matches texts that say that there is nothing. One more of them than usual is a claim. Other texts may repeat. */
const NOTHING = /\b(no|not|none|nobody|nothing|off|closed|unlimited|normal|0)\b|n't\b/i;
const isControl = (claim: string) => claim.startsWith('[');
const isQuestion = (claim: string) => claim.includes('. ');
/** The simulator notes what it was asked, and makes some documents when they are first read. */
const NOTED = /Asked is |instead of nothing$/;
/** Replaces times, live figures and counts, which change by themselves. */
const steady = (text: string) =>
  text.replace(
    /\d\d:\d\d(:\d\d)?|(latest|highest|Peak:) [\d.]+|\d+\.\d+|^[1-9]\d*$|[1-9]\d*(?= [KMG]bps)|\([1-9]\d*\)/g,
    '#',
  );

/**
 * Returns what a page claims beyond the known claims. The beginning of a known text says less, unless it is a question.
 */
const addedTo = (known: string[], claims: string[]): string[] => {
  const left = known.map(steady);
  const added = claims.filter((claim) => {
    const index = left.indexOf(steady(claim));
    if (index < 0) return isQuestion(claim) || !left.some((one) => one.startsWith(`${steady(claim)} `));
    if (NOTHING.test(claim)) left.splice(index, 1);
    return false;
  });
  // Beside an honest text, other new texts are advice.
  const isHonest = added.some((claim) => HONEST.test(claim));
  return added.filter((claim) => !HONEST.test(claim) && (!isHonest || isControl(claim) || NOTHING.test(claim)));
};

/**
 * Returns the new claims. Compares with the page itself or one on the way to it, whichever fits best: it may not have
 * opened.
 */
const claimsBeyond = (undisturbedPage: Opened, { claims }: Opened): string[] => {
  const [fewest = []] = undisturbedPage.claims
    .map((known) => [...new Set(addedTo(known, claims.at(-1) ?? []))])
    .sort((one, other) => one.length - other.length);
  return fewest;
};

const writesOf = ({ before, after }: Opened): string[] =>
  differencesOf(before, after)
    .map(({ place, how }) => `${place} ${how}`)
    .filter((write) => !NOTED.test(write));

/**
 * Ranks a fault for the report: writes are 1, then controls in another state, then "nothing" and questions, then the
 * rest.
 */
const rankOf = (claims: string[]) => {
  if (claims.some(isControl)) return 2;
  return claims.some((claim) => NOTHING.test(claim) || isQuestion(claim)) ? 3 : 4;
};

/**
 * Defines a test for each page. The test opens the page undisturbed, and then again for each of its requests, which
 * then fails. Without `ALL`, only a share of the pages is tested, each with its last requests that haven't yet failed
 * on another page.
 */
export const testPages = (places: Record<string, PageWorld & { roads: string[] }>): void => {
  const openPage = useOpenPage();
  const refusedRequests = new Set<string>();

  const chooseRequests = (requests: string[]): string[] => {
    if (ALL) return requests;
    const newRequests = requests.filter((request) => !refusedRequests.has(request));
    const chosenRequests = newRequests.slice(-MAX_REFUSED_REQUESTS);
    for (const request of chosenRequests) refusedRequests.add(request);
    return chosenRequests;
  };

  /**
   * Opens a page as usual, and again for each request that fails then. Returns what it claims or writes only because of
   * the failure.
   */
  const findFaults = async (name: string, page: Page): Promise<string[]> => {
    const undisturbedPage = await openPage(page);
    const { since, requests, route, claims } = undisturbedPage;
    if (LOOK) return [`5 ${name}: ${route}, ${requests.length} requests | ${claims.at(-1)?.join(' | ')}`];
    const usualWrites = writesOf(undisturbedPage);
    const faults = usualWrites.map((write) => `1 ${name}: opening it writes: ${write}`);
    for (const request of chooseRequests(requests)) {
      // If the page can't be reached, it claims nothing.
      const disturbedPage = await openPage(page, { since, request, how }).catch(() => undefined);
      if (!disturbedPage) continue;
      const isFault = (claim: string) => !exceptions.some(([what]) => what.test(`${name}: ${request}: ${claim}`));
      const writes = writesOf(disturbedPage).filter((write) => !usualWrites.includes(write) && isFault(write));
      if (writes.length) faults.push(`1 ${name}: ${request} ${how}: opening it writes: ${writes.join(' | ')}`);
      const newClaims = claimsBeyond(undisturbedPage, disturbedPage).filter(isFault);
      if (newClaims.length) faults.push(`${rankOf(newClaims)} ${name}: ${request} ${how}: ${newClaims.join(' | ')}`);
    }
    return faults;
  };

  const pages = Object.entries(places).flatMap(([name, { roads, ...place }]) =>
    roads.map((road): [string, Page] => [road ? `${name} > ${road}` : name, { ...place, road }]),
  );
  const isChosen = (_: unknown, index: number) => ALL || LOOK || index % SHARES === (Number(SHARE) - 1) % SHARES;
  test.each(pages.filter(isChosen))(
    '%s',
    async (name, page) => {
      const faults = await findFaults(name, page);
      if (faults.length) throw new Error(faults.join('\n'));
    },
    TEST_TIMEOUT_MS,
  );
};
