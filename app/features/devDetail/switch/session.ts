import { onNetworkWifi } from '#/components/network/onNetworkWifi';
import { refuse } from '#/components/overlay/refuse';
import { answerSwitchChange, type SwitchChange } from '#/components/switch/switchPage';
import { Canceled } from '#/core/changes/Canceled';
import { commonDelay } from '#/core/helpers/time';
import { reasonOf } from '#/core/reasonOf';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { queryClient } from '#/core/useRead';
import { isLinked } from '#/model/switch/portState';
import { isPort, type PanelSocket, type SwitchPort } from '#/services/switch/SwitchPort';
import { collectPorts } from './collect';
import { readScene, slowSteps, stepsFor } from './details';
import { findAddress, type Panel, readFromCloud, readOnSite } from './readPanel';
import { type ShownPanel, shownPanel } from './shownPanel';
import { type Details, noDetails, type Step } from './step';
import type { SwitchInUse } from './switchInUse';

export type SwitchState = {
  panel: Panel;
  details: Details;
  shown: ShownPanel;
  /** Why the ports shown may be out of date. */
  staleReason?: string;
};

/** The kinds of changes that tools report to the page. */
const changeKinds: readonly string[] = [
  'portSet',
  'bzSet',
  'vlanSet',
  'vlanDel',
  'longSet',
  'mediaTypeSet',
  'aggregationSet',
  'aggregationDel',
] satisfies SwitchChange[];
const isChange = (kind?: string): kind is SwitchChange => changeKinds.includes(kind ?? '');

/** A switch shows a change only after some seconds. */
const CHANGE_DELAY_MS = 3000;

/** So long the cloud isn't asked to read the switch again when the page opens. */
const COLLECTION_VALID_MS = 5 * 60000;

/** A device that a port supplies with power needs up to two minutes to start. */
const START_POLL_MS = { every: 5000, limit: 120_000 };

/** A port's new settings. `number`: changes are numbered, because what is read may be older than the latest. */
type UnreadChange = { number: number; madeAt: number; port: number; settings: Partial<SwitchPort> };

/** Changes that haven't been read yet, by the keys of the pages' reads: a page that is opened again shows them, too. */
const unreadChanges = new Map<string, UnreadChange[]>();
let changeCount = 0;

/** Later, what the cloud returns counts, even if it couldn't read the switch: another user may have changed the port. */
const MAX_UNREAD_MS = 2 * 60000;

/** Puts the ports into the store, where tools find them. */
const putIntoStore = ({ panel, shown }: SwitchState) => {
  store.dispatch(appActions.setAggregateList(panel.groups));
  store.dispatch(appActions.setAggregatePortData(panel.groupPorts));
  store.dispatch(appActions.setPortData(shown.slots));
  store.dispatch(appActions.setPortListData(shown.list));
};

/** Returns the panel with other settings of one port. */
const withPortChange = (panel: Panel, port: number, change: Partial<SwitchPort>): Panel => {
  const withChange = (socket: PanelSocket) =>
    isPort(socket) && socket.port === port ? { ...socket, ...change } : socket;
  return {
    ...panel,
    slots: panel.slots.map((slot) => ({ ...slot, data: slot.data.map((row) => row.map(withChange)) })),
  };
};

/**
 * Returns the session of an open switch page: functions that read the switch, and keep and change what is known of it.
 * It continues while pages with settings of the switch ("tools") cover its own: they have it read the switch again
 * after a change, and find the ports in the store. `key`: of the page's read. `onBusy`: gets what to show while the
 * switch is read, and '' at the end. `fromNimbo`: the switch is read through the cloud, not on site.
 */
export const openSwitch = (device: SwitchInUse, key: (string | number)[], onBusy: (text: string) => void) => {
  const { network, fromNimbo } = device;
  const pageKey = key.join(' ');
  const changesHere = () => unreadChanges.get(pageKey) ?? [];
  const stopFlag = { stop: false };
  // If the page is opened again, it starts with what it showed.
  let state = queryClient.getQueryData<SwitchState>(key);
  let reading: Promise<unknown> = Promise.resolve();
  /** When the cloud was last asked to read the switch. */
  let collectedAt = 0;
  let haveSlowReadsBegun = false;
  /** Reads are numbered, because a later one may be quicker. `latestRead`: the one that is shown. */
  let readCount = 0;
  let latestRead = 0;
  /** The number of the last change that is in what the cloud returns. */
  let lastCollectedChange = 0;

  /** Puts the ports into the store, unless the page has closed. */
  const publish = () => {
    if (state && !stopFlag.stop) putIntoStore(state);
  };

  const trackTime = (startedAt: number, isRefresh: boolean) => {
    const type = I18n.t(fromNimbo ? 'devDetail.remoteDesc' : 'devDetail.localDesc');
    trackEvent(eventRecords.evSetLoqTime, { time: Date.now() - startedAt, type, isRefresh }, { ...device });
  };

  /** Replaces what is known of the switch, and shows it. `staleReason`: why it may be out of date. */
  const keep = (panel: Panel, details: Details, staleReason?: string): SwitchState => {
    state = { panel, details, staleReason, shown: shownPanel(device, panel, details) };
    publish();
    if (!stopFlag.stop) queryClient.setQueryData(key, state);
    return state;
  };

  /** Reads one part of the details, such as the traffic. If it can't be read, it stays as it was. */
  const run = async (step: Step) => {
    if (!state || stopFlag.stop) return;
    const newDetails = await step(device, state.panel, stopFlag).catch((error) => {
      console.log('a part of the switch could not be read', error);
      return {};
    });
    if (!stopFlag.stop && Object.keys(newDetails).length)
      keep(state.panel, { ...state.details, ...newDetails }, state.staleReason);
  };

  /**
   * Has the cloud read the switch, and waits for it. Returns whether that ended in time. `lastChange`: the number of the
   * last change that the switch shows by now.
   */
  const collect = async (lastChange = changeCount): Promise<boolean> => {
    const { hasEnded, isFresh } = await collectPorts(device, stopFlag);
    if (isFresh) lastCollectedChange = Math.max(lastCollectedChange, lastChange);
    return hasEnded;
  };

  /**
   * Reads the ports and groups of the switch, and shows them with later changes. Throws if they can't be read.
   * `staleReason`: why they may be out of date.
   */
  const read = async (staleReason?: string): Promise<SwitchState> => {
    const readNumber = ++readCount;
    const lastChange = fromNimbo ? lastCollectedChange : changeCount;
    const showPorts = (ports: Panel) => {
      if (!state || state.panel.isPartial) keep(ports, noDetails);
    };
    const panel = await (fromNimbo ? readFromCloud(device, showPorts) : readOnSite(device, stopFlag));
    // A later read was quicker.
    if (state && readNumber < latestRead) return state;
    latestRead = readNumber;
    const laterChanges = changesHere().filter(
      ({ number, madeAt }) => number > lastChange && Date.now() - madeAt < MAX_UNREAD_MS,
    );
    unreadChanges.set(pageKey, laterChanges);
    const currentPanel = laterChanges.reduce(
      (ports, { port, settings }) => withPortChange(ports, port, settings),
      panel,
    );
    const details = state?.details ?? noDetails;
    return keep(currentPanel, { ...details, power: panel.power ?? details.power }, staleReason);
  };

  const readDetails = () => Promise.all(stepsFor(device).map(run));
  /** Begins the slow reads, such as the connected devices. Doesn't wait for them. */
  const beginSlowReads = () => {
    haveSlowReadsBegun = true;
    for (const step of slowSteps) void run(step);
  };

  /**
   * Has the cloud read the switch, unless it did so a few minutes ago, and then shows the new data. If that takes too
   * long, says that the old ones may be out of date.
   */
  const collectOnce = async () => {
    if (Date.now() - collectedAt < COLLECTION_VALID_MS) return;
    collectedAt = Date.now();
    const isCollected = await collect();
    if (stopFlag.stop || !state) return;
    if (isCollected) {
      await read();
      await readDetails();
    } else {
      keep(state.panel, state.details, I18n.t('devDetail.portsMayBeOld'));
    }
  };

  /**
   * The first read of the page. It returns as soon as the ports are known; the rest follows in the background. Through
   * the cloud (`fromNimbo`) the ports are first shown as last collected, and then read again.
   */
  const load = async (): Promise<SwitchState> => {
    const startedAt = Date.now();
    // The cloud returns the same data as before, so a warning about their age stays.
    const firstRead = read(fromNimbo ? state?.staleReason : undefined);
    reading = firstRead;
    const firstState = await firstRead;
    trackTime(startedAt, false);
    void readDetails();
    // These are known already if the user comes back from a tool.
    if (!haveSlowReadsBegun) {
      beginSlowReads();
      void run(readScene);
    }
    if (fromNimbo) void collectOnce().catch((error) => console.log('the ports were not read again', error));
    return firstState;
  };

  /**
   * Reads the whole switch again. `kind`: what a tool has changed, or ''. `wait`: milliseconds until the switch shows
   * it. Throws if it can't be read.
   */
  const readAgain = async (kind: string, wait?: number) => {
    const lastChange = changeCount;
    if (fromNimbo) {
      if (kind || wait) await commonDelay(wait ?? CHANGE_DELAY_MS);
      if (!(await collect(lastChange))) throw new Error(I18n.t('devDetail.notGetNewPortData'));
    } else {
      if (kind === 'longSet') await commonDelay(CHANGE_DELAY_MS);
      await findAddress(device);
    }
    await read();
    beginSlowReads();
    await readDetails();
  };

  /**
   * Reads the switch again, and shows `text` meanwhile. On site, the phone has to be on the network's Wi-Fi. `kind`:
   * what a tool has changed, or ''; the tool is told whether its change could be read. It is 'sent' after a change by
   * the page itself or by a tool that doesn't wait: then no text is shown. `wait`: milliseconds until the switch shows a
   * change. Never throws. If the switch can't be read, a dialog says so; after a change, a note above the ports says
   * instead that they may be out of date.
   */
  const refresh = async (kind = '', wait?: number, text?: string): Promise<void> => {
    const isSent = kind === 'sent';
    let isRead = false;
    try {
      if (!fromNimbo && !(await onNetworkWifi(network, () => !stopFlag.stop))) return;
      if (!isSent) onBusy(text ?? I18n.t(kind ? 'devDetail.updatingPortConf' : 'devDetail.updatingPortData'));
      const startedAt = Date.now();
      await readAgain(kind, wait);
      trackTime(startedAt, true);
      isRead = true;
    } catch (error) {
      if (stopFlag.stop || error instanceof Canceled) return;
      const isAfterChange = isChange(kind) || isSent;
      if (!isAfterChange) refuse(reasonOf(error) || I18n.t('devDetail.notGetNewPortData'));
      // The change was sent, but the ports shown may not have it yet.
      else if (state) keep(state.panel, state.details, I18n.t('devDetail.distributeConfSuccess'));
    } finally {
      onBusy('');
      if (isChange(kind)) answerSwitchChange(kind, isRead);
    }
  };

  /**
   * After a port's power was cut, reads the switch again and again until the device on the port is linked. Ends after
   * two minutes, when the page closes, or if the user gives no password.
   */
  const awaitLink = async (port: number, { every, limit } = START_POLL_MS): Promise<void> => {
    const until = Date.now() + limit;
    await refresh();
    const hasLink = () => state?.shown.list.some((otherPort) => otherPort.port === port && isLinked(otherPort));
    onBusy(I18n.t('devDetail.operateSuccess'));
    let isOver = false;
    while (!isOver && Date.now() < until) {
      await commonDelay(every);
      if (stopFlag.stop) return;
      // The cloud (`fromNimbo`) returns the ports as last collected.
      if (fromNimbo) await collect().catch(() => false);
      // If the switch doesn't answer now, it may do so the next time.
      isOver = !!(await read(state?.staleReason).then(hasLink, (error) => error instanceof Canceled));
    }
    onBusy('');
    beginSlowReads();
    await readDetails();
  };

  const getState = () => state;

  /** Waits for what tools need beside the ports. Returns undefined if it can't be read. */
  const waitForAll = async () => {
    if (!state || state.panel.isPartial) await reading.catch(() => {});
    return state?.panel.isPartial ? undefined : state;
  };
  /** Shows a port's new settings until they are read. */
  const amend = (port: number, settings: Partial<SwitchPort>) => {
    unreadChanges.set(pageKey, [...changesHere(), { number: ++changeCount, madeAt: Date.now(), port, settings }]);
    if (state) keep(withPortChange(state.panel, port, settings), state.details, state.staleReason);
    // The page may have been opened again while the change was sent.
    if (stopFlag.stop) void queryClient.invalidateQueries({ queryKey: key });
  };
  const setDetails = (newDetails: Partial<Details>) => {
    if (state) keep(state.panel, { ...state.details, ...newDetails }, state.staleReason);
  };

  return { stopFlag, publish, load, refresh, awaitLink, run, getState, waitForAll, setDetails, amend };
};

export type SwitchSession = ReturnType<typeof openSwitch>;
