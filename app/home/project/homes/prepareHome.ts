import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { deleteNotedPassword, readNotedPassword } from '#/model/create/unfinishedProjects';
import { getDevicesList } from '#/model/devices/getDevicesList';
import { keepOnRecord } from '#/model/onSite/keepOnRecord';
import { type PreparedNetwork, perpareCommonData } from '#/model/prepare/perpareCommonData';
import { keepSsids } from '#/model/settings/getWireless';
import { isReadOnly } from '#/model/share/isShared';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { withTenant } from '#/services/cloud/tenants';
import { lacksMain } from '../../shared/routerTrouble';

/** What the cloud says about a home, besides what is on its record. */
export type HomeState = { isReadOnly: boolean; prepared?: PreparedNetwork };

/**
 * Stores the password that the phone has given the router on the home's record, because the cloud doesn't report it.
 */
export const recallPassword = async (home: NetworkRecord) => {
  const kestroPassword = await readNotedPassword(home);
  if (!kestroPassword || kestroPassword === home.kestroPassword || !networkStore.isUnlocked(home)) return;
  if (!home.kestroPassword) await keepOnRecord(home, { kestroPassword }, true);
  await deleteNotedPassword(home);
};

/**
 * Asks the cloud for the home's devices, its Wi-Fis and whether the user may change the home, and puts them into its
 * record. Calls `onDevices` once the state of the devices is known. Throws if the home can't be read, but not if only
 * its Wi-Fis are missing.
 */
export const prepareHome = async (home: NetworkRecord, onDevices?: () => void): Promise<HomeState> => {
  home.fromNimbo = true;
  // Another tab may have read the list a moment ago, while the router was still offline.
  store.dispatch(appActions.clearCloudDeviceList());
  const { ssidList: ssidsBefore = [] } = home;
  const ssidTextBefore = JSON.stringify(home.ssidList);
  let accessError: unknown;
  const readOnlyAnswer = withTenant(home, () => isReadOnly(home)).catch((error) => {
    accessError = error;
    return false;
  });
  const readDevices = async () => {
    const { success, deviceList } = await getDevicesList(home, true);
    if (success) home.deviceList = deviceList;
    onDevices?.();
  };
  let devicesRead: Promise<void> | undefined;
  // Through the cloud (`true`), without storing the record (`false`).
  const prepared = await perpareCommonData(home, true, false, () => {
    devicesRead = readDevices();
  });
  await devicesRead;
  const mayOnlyLook = await readOnlyAnswer;
  home.privilegeMode = mayOnlyLook ? 'READ' : 'WRITE';
  if (prepared.success) {
    // By the names of the Wi-Fis, the phone knows that it is at home, even without Internet.
    const areSsidsNew = JSON.stringify(home.ssidList) !== ssidTextBefore;
    // After a reset of the main router, the cloud may report its factory Wi-Fi instead.
    if (areSsidsNew) await keepSsids(home, lacksMain(home) ? ssidsBefore : (home.ssidList ?? []), true);
    await recallPassword(home);
    return { isReadOnly: mayOnlyLook, prepared };
  }
  // A home can be shown without its Wi-Fis.
  if (prepared.failReason !== 'noSsidList') {
    // `accessError` first: if nothing answers, `prepared.msg` would blame the router.
    throw accessError ?? new Error(prepared.msg);
  }
  return { isReadOnly: mayOnlyLook };
};
