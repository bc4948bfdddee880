import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';

let presses = 0;

/**
 * The first rows may stand there before the networks have been read, and hold only what they show. The work gets the whole
 * record, and of several presses until then only the last one counts.
 */
export const withRecord = (work: (project: NetworkRecord) => unknown) => async (shown: NetworkRecord) => {
  const press = ++presses;
  await networkStore.loading;
  if (press !== presses) return;
  await work(networkStore.queryNetwork({ filter: ({ lnid }) => lnid === shown.lnid })[0] ?? shown);
};
