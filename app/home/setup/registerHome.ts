import { poll } from '#/core/helpers/poll';
import type { StopFlag } from '#/core/helpers/time';
import { store } from '#/core/store/store';
import { checkDeviceOnline, homePlace, setHomeSceneToNimbo } from '#/model/create/homeCreation';
import { cloudSetPersistentconnect, syncNewNetworkToNimbo } from '#/model/create/newProject';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { networkStore } from '#/model/store/networkStore';

const RETRY_PAUSE_MS = 5000;

/**
 * Hands a home and its routers to the cloud, and waits until the cloud reaches the first of them. Gives whether the cloud
 * has the home; later synchronisations see to one that it hasn't. Never fails.
 */
export const registerHome = async (
  lnid: string,
  routers: DeviceRecord[],
  until: number,
  stopFlag: StopFlag,
): Promise<boolean> => {
  const [router] = routers;
  let isKnown = false;
  let isAdding = true;
  const attempt = async () => {
    if (!isKnown) {
      const { syncStatus, addDeviceStatus } = await syncNewNetworkToNimbo(lnid, routers, isAdding);
      if (addDeviceStatus && isAdding) void cloudSetPersistentconnect(routers, lnid);
      isAdding &&= !addDeviceStatus;
      isKnown = syncStatus;
    }
    return isKnown && checkDeviceOnline(lnid, router?.serialNumber ?? '');
  };
  try {
    // Kept until the cloud has heard it, also when the application is closed before.
    await networkStore.updateNetwork({ lnid, placeDue: homePlace });
    if (store.getState().app.nimboAuth) await poll(attempt, Boolean, { every: RETRY_PAUSE_MS, until, stopFlag });
    if (isKnown && (await setHomeSceneToNimbo(lnid))) await networkStore.updateNetwork({ lnid, placeDue: undefined });
  } catch (error) {
    console.log('the cloud does not know all of the home yet', error);
  }
  return isKnown;
};
