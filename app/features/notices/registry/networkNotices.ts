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
type Handle = (network: NetworkRecord, extraData: Extra | undefined) => Promise<NoticeRecord[]> | NoticeRecord[];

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
const tables = { local: new Map<string, Handle>(), remote: new Map<string, Handle>() };
export const tableOf = (mode: string) => (mode === 'local' ? tables.local : tables.remote);

export const addNoticeRemoteHandler = (handle: Handle, moduleName: string) =>
  void tables.remote.set(moduleName, handle);
export const addNoticeLocalHandler = (handle: Handle, moduleName: string) => void tables.local.set(moduleName, handle);

type Found = { noticeList: NoticeRecord[]; needRefresh: boolean; isUnread: boolean };
type Entry = Found & { run?: Promise<void> };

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
  entries: Map<string, Entry>;
};

const newVisit = (mode = 'none', network?: NetworkRecord, extraData?: Extra): Visit => ({
  login: store.getState().app.nimboAuth ?? undefined,
  since: Date.now(),
  entries: new Map(),
  mode,
  network,
  extraData,
});

let current: Visit | undefined;

/** Returns the current visit. A new one begins when a user signs in or out. */
export const currentVisit = (): Visit => {
  if (!current || !isCurrentLogin(current.login)) current = newVisit();
  return current;
};

/** Without `extraData`, the previous one stays for the same network. */
export const startVisit = (mode: string, givenNetwork?: NetworkRecord, extraData?: Extra | null) => {
  const visit = currentVisit();
  const network = givenNetwork ?? visit.network;
  const isSame = network?.lnid === visit.network?.lnid;
  const extra = extraData ?? (isSame ? visit.extraData : undefined);
  current = isSame && mode === visit.mode ? visit : newVisit(mode);
  current.network = network;
  current.extraData = extra;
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

const entryOf = ({ entries }: Visit, moduleName: string): Entry => {
  const entry = entries.get(moduleName) ?? { noticeList: [], needRefresh: true, isUnread: false };
  entries.set(moduleName, entry);
  return entry;
};

/** After a failure, the previous notices stay. */
const unread = (moduleName: string, error: unknown): Partial<Found> => {
  console.log('notices not read', moduleName, error);
  const part = error instanceof PartlyRead ? { noticeList: error.notices } : {};
  return { ...part, isUnread: true, needRefresh: true };
};

const askSource = ({ network, extraData }: Visit, entry: Entry, moduleName: string, handle: Handle) => {
  // Reset first: if something changes meanwhile, the source has to be asked again.
  entry.needRefresh = false;
  const run: Promise<void> = Promise.resolve()
    .then(() => handle(network as NetworkRecord, extraData))
    .then(
      (noticeList): Partial<Found> => ({ noticeList, isUnread: false }),
      (error) => unread(moduleName, error),
    )
    .then((found) => {
      if (entry.run === run) Object.assign(entry, found, { run: undefined });
    });
  entry.run = run;
  return run;
};

const inOrder = (notices: NoticeRecord[]) => {
  const rankOf = ({ data }: NoticeRecord) => (data.pinned ? 1 : 0);
  return notices.sort((a, b) => rankOf(b) - rankOf(a) || (b.data.createTime ?? 0) - (a.data.createTime ?? 0));
};

const noticesOf = (visit: Visit): NoticeRecord[] =>
  inOrder([...tableOf(visit.mode).keys()].flatMap((name) => entryOf(visit, name).noticeList));

/**
 * Returns the notices of the current network, or of `network`, which becomes the current one. Asks all sources with `force`, else
 * only expired ones. Calls `onPart` first and after each answer.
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
  const ask = async ([name, handle]: [string, Handle]) => {
    const entry = entryOf(visit, name);
    const run = force || entry.needRefresh ? askSource(visit, entry, name, handle) : entry.run;
    await run;
    if (run) onPart?.(visit);
  };
  await Promise.all([...tableOf(visit.mode)].map(ask));
  return noticesOf(visit);
};

const modeOf = (fromNimbo: boolean) => (fromNimbo ? 'remote' : 'local');

/** The pages that show notices now. */
const pages = new Set<{ lnid?: string; mode: string }>();

/** Keeps late reads of other networks from replacing the notices of this one. Returns a function that ends this. */
export const holdVisit = (lnid: string | undefined, fromNimbo: boolean) => {
  const page = { lnid, mode: modeOf(fromNimbo) };
  pages.add(page);
  return () => void pages.delete(page);
};

const isLeft = (lnid: string | undefined, mode: string | null | undefined) =>
  !!lnid && pages.size > 0 && ![...pages].some((page) => page.lnid === lnid && page.mode === (mode ?? page.mode));

/** Updates the notices in the store after each answer. */
export const readNotices = async (
  force?: boolean,
  network?: NetworkRecord | null,
  mode?: string | null,
  extraData?: Extra | null,
) => {
  if (isLeft(network?.lnid, mode)) return;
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
