import { kvStorage } from '#/core/storage/kvStorage';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

const KEY = 'projectListHead';
const MAX_ROWS = 8;

const SHOWN_FIELDS = [
  'lnid',
  'networkName',
  'sceneType',
  'syncNimboStatus',
  'syncErrorMsg',
  'cloudResetName',
  'syncNimboTime',
  'productTypeCountList',
  'isBridgeProject',
  'isOldVersion',
] as const satisfies (keyof NetworkRecord)[];

/** The top of the list as `owner` last saw it. */
export type ProjectHead = { owner?: string; count: number; rows: NetworkRecord[] };

let lastHead: ProjectHead | undefined;

/** Returns what the last run has stored: it is shown until thousands of networks have been read. */
export const headOfLastRun = () => lastHead;

/** Resolves once `headOfLastRun` knows it. */
export const headRead: Promise<void> = kvStorage.readData<ProjectHead>(KEY).then(
  (head) => {
    lastHead = head;
  },
  () => {},
);

let saved = '';

export const saveHead = (owner: string | undefined, projects: NetworkRecord[]): void => {
  const rows = projects
    .slice(0, MAX_ROWS)
    .map((project) => Object.fromEntries(SHOWN_FIELDS.map((name) => [name, project[name]])));
  const head: Record<keyof ProjectHead, unknown> = { owner, count: projects.length, rows };
  const text = JSON.stringify(head);
  if (text === saved) return;
  saved = text;
  void kvStorage.save(KEY, head).catch((error) => console.log('top of the list not kept', error));
};
