import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';

let presses = 0;

/**
 * Waits until the networks are read, because the first rows only have the fields that they show. `work` then gets the
 * whole record. Of several presses meanwhile, only the last one counts.
 */
export const withRecord = (work: (project: NetworkRecord) => unknown) => async (shownNetwork: NetworkRecord) => {
  const press = ++presses;
  await networkStore.loading;
  if (press !== presses) return;
  await work(networkStore.queryNetwork({ filter: ({ lnid }) => lnid === shownNetwork.lnid })[0] ?? shownNetwork);
};
