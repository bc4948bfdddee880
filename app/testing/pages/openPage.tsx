// Mocks for libraries that don't work in tests.
import '@shopify/flash-list/jestSetup';
import { cleanup, fireEvent, render, screen } from '@testing-library/react-native/pure';
import { currentNav, innermostRoute, navigate } from '#/core/navigation';
import { openingOf } from '#/features/projectHome/projects/openProject';
import type { Fault, SentRequest } from '#/model/faultyLine.fixture';
import { onSite, signIn } from '#/model/signIn.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { syncNetworks } from '#/model/sync/syncNetworks';
import { syncEnd } from '#/model/sync/syncRun';
import '#/start/main';
import { Root } from '#/start/Root';
import type { World } from '../../../simulator/world';
import { takeNewPhone } from '../faultInjection/newPhone';
import { isAboutPhone, type Surroundings, useNewWorld } from '../faultInjection/newWorld';
import { nameOf } from '../faultInjection/stage';
import { withoutPauses } from '../faultInjection/time';
import { textOf } from '../faultInjection/worldState';
import { claimsOf } from './claims';
import { fillWorld } from './fillWorld';

jest.mock('react-native-safe-area-context', () => require('react-native-safe-area-context/jest/mock').default);
jest.mock('react-native-tcp-socket', () => ({}));
jest.mock('react-native-view-shot', () => ({}));
jest.mock('expo-screen-capture', () => ({ addScreenshotListener: () => ({ remove: () => {} }) }));
// Drawing the home takes its time, so a project's page opens over a small screen.
let mockFirstScreen = 'About';
jest.mock('#/start/firstScreen', () => ({ firstScreen: async () => mockFirstScreen }));
// The simulated phone's surroundings are made for a browser.
Object.assign(globalThis, { addEventListener: () => {}, removeEventListener: () => {}, dispatchEvent: () => true });

/** Where pages are opened from. */
export type PageWorld = Surroundings & {
  /** A network: its page is opened first. Without it, the home. */
  lnid?: string;
  account?: string;
  /** The pages show what earlier pages have read, so their requests are disturbed, too. */
  fromStart?: true;
  /** Changes the world before the phone signs in. */
  begin?: (world: World) => void;
  /** What another user changes just before the page opens. */
  meanwhile?: (world: World) => void;
};

/**
 * `road`: what the user presses, such as "All tools > Alarms" or "tab Cameras", or "type …". The last step opens the
 * page.
 */
export type Page = PageWorld & { road: string };

export type Opened = {
  /** What the user could read after each step, the page itself last. */
  claims: string[][];
  /** The world before the last step and after it, as JSON. */
  before: string;
  after: string;
  /** The names of the requests that were sent from `since` on, each once. */
  requests: string[];
  /** The last step that sent requests: what the page shows comes from there. */
  since: number;
  /** The name of the screen in front. */
  route?: string;
};

/** The request that fails from the step `since` on. */
export type Disturbance = { since: number; request: string; how: 'refused' | 'cut' };

export const REFUSAL = 'Busy now';
/** Devices answer with code 0 even if they refuse. Only unknown commands get an error code. */
const BUSY_DEVICE = { code: 0, data: { code: 1, err: { msg: REFUSAL } } };
const BUSY_CLOUD = { code: 1, success: false, msg: REFUSAL };

/** How long a page has to be quiet to count as open, in milliseconds of the jumping time. */
const QUIET_MS = 4000;
/** Pages that go on asking count as open after this time. */
const MAX_WAIT_MS = 15000;

const requestOf = (request: SentRequest) => nameOf(request).replace(/[\da-f]{32,}/g, '…');

/**
 * Returns a function that opens a page on a new phone in a new world, with one request failing if `disturbance` is
 * given. It returns what the page claims, what it has asked for and what has changed in the world.
 */
export const useOpenPage = () => {
  const { sim, line, beginWorld } = useNewWorld();
  // React logs errors about tests that don't wait for it.
  beforeAll(() => void jest.spyOn(console, 'error').mockReturnValue());

  /** Waits until the application has sent no request for a while. */
  const untilQuiet = () => {
    const deadline = Date.now() + MAX_WAIT_MS;
    let [count, since] = [-1, 0];
    const isQuiet = () => {
      if (count !== line.requests.length) [count, since] = [line.requests.length, Date.now()];
      return Date.now() - since > QUIET_MS || Date.now() > deadline;
    };
    const wait = async () => {
      while (!isQuiet()) await new Promise((resolve) => setTimeout(resolve, 250));
    };
    return withoutPauses(wait());
  };

  const readClaims = () => claimsOf(screen.toJSON() as never);

  /** Types into the last field, or presses the control with this name, or else one whose name begins with it. */
  const takeStep = async (step: string) => {
    if (step.startsWith('type ')) {
      fireEvent.changeText(screen.getAllByDisplayValue(/^/).at(-1), step.slice(5));
      return untilQuiet();
    }
    const isTab = step.startsWith('tab ');
    const name = (isTab ? step.slice(4) : step).replace(/[^\w ]/g, '\\$&');
    // An invisible character keeps "Wi-Fi" on one line.
    const pattern = name.replaceAll('Wi\\-Fi', 'Wi.{1,2}Fi');
    const find = (end: string) =>
      screen
        .queryAllByRole((isTab ? /^tab$/ : /^(button|link|checkbox)$/) as never, {
          name: new RegExp(`^${pattern}${end}`),
        })
        .at(-1);
    const control = find('$') ?? find('');
    if (!control) throw new Error(`There is no "${step}", but: ${readClaims().join(' | ')}`);
    fireEvent.press(control);
    await untilQuiet();
  };

  const openProject = async ({ lnid, wifi }: Page) => {
    const [knownNetwork] = networkStore.queryNetwork({
      filter: (otherNetwork: NetworkRecord) => otherNetwork.lnid === lnid,
    });
    if (!knownNetwork || !lnid) throw new Error(`There is no network ${lnid}.`);
    const network = structuredClone(knownNetwork);
    if (openingOf(knownNetwork) === 'bridge') navigate('BridgeNetworkDetail', { network, fromNimbo: !wifi });
    else if (wifi) {
      Object.assign(network, await withoutPauses(onSite(sim, lnid)));
      navigate('NetInfoDetailTabsLocal', { network, localOnly: true, fromNimbo: false });
    } else navigate('NetInfoDetailTabs', { network, localOnly: false, fromNimbo: true });
    await untilQuiet();
  };

  const signInAnew = async ({ account }: Page) => {
    await takeNewPhone();
    await signIn(account);
    await syncNetworks();
    // The application may have begun to synchronise by itself.
    await syncEnd();
  };

  return async (page: Page, disturbance?: Disturbance): Promise<Opened> => {
    cleanup();
    // Requests that the last page is still sending would reach the new world.
    await withoutPauses(new Promise((resolve) => setTimeout(resolve, 1000)));
    // The spies keep every request and its answer.
    jest.clearAllMocks();
    const world = await beginWorld(page);
    fillWorld(world);
    page.begin?.(world);
    mockFirstScreen = page.lnid ? 'About' : 'HomeTabs';
    await withoutPauses(signInAnew(page));
    Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: false });

    const faultOf = (sentRequest: SentRequest): Fault | undefined => {
      const request = requestOf(sentRequest);
      if (isAboutPhone(sentRequest) || request !== disturbance?.request) return undefined;
      if (disturbance.how === 'cut') return 'cut';
      return /^dev(Sta|Config)\./.test(request) ? BUSY_DEVICE : BUSY_CLOUD;
    };
    const start = async () => {
      render(<Root />);
      await untilQuiet();
    };
    const presses = page.road ? page.road.split(' > ') : [];
    const steps = [
      start,
      ...(page.lnid ? [() => openProject(page)] : []),
      ...presses.map((step) => () => takeStep(step)),
    ];
    const claims: string[][] = [];
    const requests: string[][] = [];
    let before = '';
    for (const [index, step] of steps.entries()) {
      if (index === steps.length - 1) {
        page.meanwhile?.(world);
        before = textOf(world);
      }
      line.mend();
      if (disturbance && index >= disturbance.since) line.fault = faultOf;
      await step();
      claims.push(readClaims());
      requests.push(line.requests.filter((request) => !isAboutPhone(request)).map(requestOf));
    }
    const firstDisturbedStep = page.fromStart
      ? 0
      : Math.max(
          0,
          requests.findLastIndex(({ length }) => length),
        );
    return {
      claims,
      before,
      after: textOf(world),
      requests: [...new Set(requests.slice(firstDisturbedStep).flat())],
      since: firstDisturbedStep,
      route: innermostRoute(currentNav())?.routeName,
    };
  };
};
