import { poll } from '#/core/helpers/poll';
import type { StopFlag } from '#/core/helpers/time';
import { store } from '#/core/store/store';
import { checkDeviceOnline, homePlace, setHomeSceneToNimbo } from '#/model/create/homeCreation';
import { cloudSetPersistentconnect, syncNewNetworkToNimbo } from '#/model/create/newProject';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { networkStore } from '#/model/store/networkStore';

const RETRY_PAUSE_MS = 5000;

/**
 * Registers a home with the cloud, and waits until the cloud reaches its first router. Returns whether the cloud has
 * the home; if not, later synchronisations register it. Never throws.
 */
export const registerHome = async (
  lnid: string,
  routers: DeviceRecord[],
  until: number,
  stopFlag: StopFlag,
): Promise<boolean> => {
  const [router] = routers;
  let isInCloud = false;
  let areRoutersMissing = true;
  /** Registers what the cloud lacks. Returns whether it reaches the first router. */
  const registerOnce = async () => {
    if (!isInCloud) {
      const { syncStatus, addDeviceStatus } = await syncNewNetworkToNimbo(lnid, routers, areRoutersMissing);
      if (addDeviceStatus && areRoutersMissing) void cloudSetPersistentconnect(routers, lnid);
      areRoutersMissing &&= !addDeviceStatus;
      isInCloud = syncStatus;
    }
    return isInCloud && checkDeviceOnline(lnid, router?.serialNumber ?? '');
  };
  try {
    // The home's place is stored until the cloud has it, in case the application is closed before.
    await networkStore.updateNetwork({ lnid, placeDue: homePlace });
    if (store.getState().app.nimboAuth) await poll(registerOnce, Boolean, { every: RETRY_PAUSE_MS, until, stopFlag });
    if (isInCloud && (await setHomeSceneToNimbo(lnid))) await networkStore.updateNetwork({ lnid, placeDue: undefined });
  } catch (error) {
    console.log('the cloud does not know all of the home yet', error);
  }
  return isInCloud;
};
