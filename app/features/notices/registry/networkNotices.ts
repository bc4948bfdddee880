import { appActions } from '#/core/store/actions';
import { isCurrentLogin } from '#/core/store/isCurrentLogin';
import { store } from '#/core/store/store';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { NoticeRecord } from './NoticeRecord';

/** What the network's page has read, for the sources. */
export type ExtraData = { reState?: PageState; localState?: PageState };
type PageState = { topoType?: string; topoInfo?: unknown };
type Extra = ExtraData | Promise<ExtraData>;

/** Returns the notices of a network. Throws if they can't be read. */
type ReadSource = (network: NetworkRecord, extraData: Extra | undefined) => Promise<NoticeRecord[]> | NoticeRecord[];

/** Thrown by a source that could only read a part. */
export class PartlyRead extends Error {
  constructor(
    readonly notices: NoticeRecord[],
    readonly cause: unknown,
  ) {
    super('some notices are missing');
  }
}

/** The sources by name. Notices of the same age are shown in this order. */
const tables = { local: new Map<string, ReadSource>(), remote: new Map<string, ReadSource>() };
export const tableOf = (mode: string) => (mode === 'local' ? tables.local : tables.remote);

export const addNoticeRemoteHandler = (readSource: ReadSource, moduleName: string) =>
  void tables.remote.set(moduleName, readSource);
export const addNoticeLocalHandler = (readSource: ReadSource, moduleName: string) =>
  void tables.local.set(moduleName, readSource);

type SourceResult = { noticeList: NoticeRecord[]; needRefresh: boolean; isUnread: boolean };
type SourceEntry = SourceResult & { run?: Promise<void> };

/** The current network with its notices, so that they never appear on another one. */
type Visit = {
  login?: { key?: string };
  /** "local": on site; "remote": through the cloud; "none": no network yet. */
  mode: string;
  network?: NetworkRecord;
  extraData?: Extra;
  /** When all sources were last asked, in milliseconds since the epoch. */
  since: number;
  /** By the sources' names. */
  entries: Map<string, SourceEntry>;
};

const newVisit = (mode = 'none', network?: NetworkRecord, extraData?: Extra): Visit => ({
  login: store.getState().app.nimboAuth ?? undefined,
  since: Date.now(),
  entries: new Map(),
  mode,
  network,
  extraData,
});

let latestVisit: Visit | undefined;

/** Returns the current visit. A new one begins when a user signs in or out. */
export const currentVisit = (): Visit => {
  if (!latestVisit || !isCurrentLogin(latestVisit.login)) latestVisit = newVisit();
  return latestVisit;
};

/**
 * Makes a network the current one, whose notices are shown. Without `extraData`, the previous one stays for the same
 * network.
 */
export const startVisit = (mode: string, givenNetwork?: NetworkRecord, extraData?: Extra | null) => {
  const visit = currentVisit();
  const network = givenNetwork ?? visit.network;
  const isSame = network?.lnid === visit.network?.lnid;
  const extra = extraData ?? (isSame ? visit.extraData : undefined);
  latestVisit = isSame && mode === visit.mode ? visit : newVisit(mode);
  latestVisit.network = network;
  latestVisit.extraData = extra;
  // Sources that need it handle its failure themselves.
  if (extra instanceof Promise) extra.catch(() => {});
};

export const getCurrentNetwork = () => currentVisit().network;
export const getExtraData = () => currentVisit().extraData;
/** Returns the time for notices that have none: the same for all, so that they keep their order. */
export const foundAt = () => currentVisit().since;

/** The source is asked again next time. */
export const expireCurrentNotices = (moduleName: string) => {
  const entry = currentVisit().entries.get(moduleName);
  if (entry) entry.needRefresh = true;
};

const entryOf = ({ entries }: Visit, moduleName: string): SourceEntry => {
  const entry = entries.get(moduleName) ?? { noticeList: [], needRefresh: true, isUnread: false };
  entries.set(moduleName, entry);
  return entry;
};

/** Returns what to store if a source fails: its previous notices stay, or those that it could read. */
const resultOfFailure = (moduleName: string, error: unknown): Partial<SourceResult> => {
  console.log('notices not read', moduleName, error);
  const part = error instanceof PartlyRead ? { noticeList: error.notices } : {};
  return { ...part, isUnread: true, needRefresh: true };
};

/** Asks a source for its notices, and stores them in its entry. */
const askSource = ({ network, extraData }: Visit, entry: SourceEntry, moduleName: string, readSource: ReadSource) => {
  // Reset first: if something changes meanwhile, the source has to be asked again.
  entry.needRefresh = false;
  const run: Promise<void> = Promise.resolve()
    .then(() => readSource(network as NetworkRecord, extraData))
    .then(
      (noticeList): Partial<SourceResult> => ({ noticeList, isUnread: false }),
      (error) => resultOfFailure(moduleName, error),
    )
    .then((result) => {
      if (entry.run === run) Object.assign(entry, result, { run: undefined });
    });
  entry.run = run;
  return run;
};

/** Sorts pinned notices first, then the newest. */
const sortNotices = (notices: NoticeRecord[]) => {
  const rankOf = ({ data }: NoticeRecord) => (data.pinned ? 1 : 0);
  return notices.sort((a, b) => rankOf(b) - rankOf(a) || (b.data.createTime ?? 0) - (a.data.createTime ?? 0));
};

const noticesOf = (visit: Visit): NoticeRecord[] =>
  sortNotices([...tableOf(visit.mode).keys()].flatMap((name) => entryOf(visit, name).noticeList));

/**
 * Returns the notices of the current network. If `network` is given, it becomes the current one. With `force`, asks all
 * sources again, else only those whose notices have expired. `mode`: "local" on site, "remote" through the cloud.
 * `extraData`: what the network's page has read, for the sources. `onPart` gets the visit, which is the network with
 * its notices so far, at the beginning and after each source's answer.
 */
export const getAllNotices = async (
  force = false,
  network?: NetworkRecord | null,
  mode?: string | null,
  extraData?: Extra | null,
  onPart?: (visit: Visit) => void,
): Promise<NoticeRecord[]> => {
  startVisit(mode ?? currentVisit().mode, network?.lnid ? network : undefined, extraData);
  const visit = currentVisit();
  if (force) visit.since = Date.now();
  onPart?.(visit);
  if (visit.mode === 'none' || !visit.network) return [];
  const askIfExpired = async ([name, readSource]: [string, ReadSource]) => {
    const entry = entryOf(visit, name);
    const run = force || entry.needRefresh ? askSource(visit, entry, name, readSource) : entry.run;
    await run;
    if (run) onPart?.(visit);
  };
  await Promise.all([...tableOf(visit.mode)].map(askIfExpired));
  return noticesOf(visit);
};

const modeOf = (fromNimbo: boolean) => (fromNimbo ? 'remote' : 'local');

/** The pages that show notices now. */
const openPages = new Set<{ lnid?: string; mode: string }>();

/** Keeps late reads of other networks from replacing the notices of this one. Returns a function that ends this. */
export const holdVisit = (lnid: string | undefined, fromNimbo: boolean) => {
  const page = { lnid, mode: modeOf(fromNimbo) };
  openPages.add(page);
  return () => void openPages.delete(page);
};

const isPageClosed = (lnid: string | undefined, mode: string | null | undefined) =>
  !!lnid &&
  openPages.size > 0 &&
  ![...openPages].some((page) => page.lnid === lnid && page.mode === (mode ?? page.mode));

/**
 * Reads the notices of a network, and updates them in the store after each answer. Does nothing if the user has left
 * the network's page.
 */
export const readNotices = async (
  force?: boolean,
  network?: NetworkRecord | null,
  mode?: string | null,
  extraData?: Extra | null,
) => {
  if (isPageClosed(network?.lnid, mode)) return;
  await getAllNotices(force, network, mode, extraData, (visit) => {
    if (visit !== currentVisit()) return;
    store.dispatch(appActions.setNoticeList(noticesOf(visit)));
    store.dispatch(appActions.setNoticesUnread([...visit.entries.values()].some(({ isUnread }) => isUnread)));
  });
};

/** Whether the notices in the store are this network's, and were read in that way. */
export const isVisited = ({ lnid }: NetworkRecord, fromNimbo: boolean): boolean => {
  const { network, mode } = currentVisit();
  return network?.lnid === lnid && mode === modeOf(fromNimbo);
};
