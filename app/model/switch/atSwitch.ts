import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { makeChange } from '#/core/changes/writeAndVerify';
import { atCloud, changeAtCloud } from '#/model/cloud/atCloud';
import { whyNotOnWifi } from '#/model/onSite/whyNotOnWifi';
import type { ServiceResult } from '#/services/switch/SwitchPort';
import { askSwitch, type SwitchRequest } from './askSwitch';
import type { SwitchTarget } from './SwitchTarget';

type SwitchAccess = Pick<SwitchTarget, 'network' | 'item' | 'fromNimbo'>;

/** Asks about a switch: the cloud, or the switch itself. Throws as `ensureSuccess` does. */
export const atSwitch = <Far, Near extends Pick<ServiceResult, 'code'>>(
  device: SwitchAccess,
  inCloud: () => Promise<Far>,
  onSite: SwitchRequest<Near>,
): Promise<Far | Near> =>
  device.fromNimbo ? atCloud(device.network, inCloud) : ensureSuccess(askSwitch(device, onSite));

/** The phone is on none of the network's Wi-Fis: nothing was sent. */
export class OffWifi extends Error {}

/** Changes something at the switch itself. `isDone` is that of `makeChange`. */
export const changeOnSite = async (
  device: Pick<SwitchAccess, 'network' | 'item'>,
  request: SwitchRequest<Pick<ServiceResult, 'code'>>,
  isDone?: () => Promise<boolean>,
): Promise<void> => {
  // Older smart switches check only the password. In another network, a switch may have the same one, and this address.
  const reason = await whyNotOnWifi(device.network);
  if (reason) throw new OffWifi(reason);
  await makeChange(() => ensureSuccess(askSwitch(device, request)), isDone);
};

/** Changes something of a switch: through the cloud, or at the switch itself. */
export const changeAtSwitch = (
  device: SwitchAccess,
  inCloud: () => Promise<unknown>,
  onSite: SwitchRequest<Pick<ServiceResult, 'code'>>,
  isDone?: () => Promise<boolean>,
): Promise<void> =>
  device.fromNimbo ? changeAtCloud(device.network, inCloud, isDone) : changeOnSite(device, onSite, isDone);
