import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { forgetNoted, notedPassword } from '#/model/create/begun';
import { getDevicesList } from '#/model/devices/getDevicesList';
import { keepOnRecord } from '#/model/onSite/keepOnRecord';
import { type PreparedNetwork, perpareCommonData } from '#/model/prepare/perpareCommonData';
import { keepSsids } from '#/model/settings/getWireless';
import { isReadOnly } from '#/model/share/isShared';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { withTenant } from '#/services/cloud/tenants';
import { lacksMain } from '../../shared/routerThere';

/** What the cloud says of a home, beside what it brings up to date on its record. */
export type HomeState = { isReadOnly: boolean; prepared?: PreparedNetwork };

/** A home that the cloud knows from its router comes without that one's password, which the phone has given it. */
export const recallPassword = async (home: NetworkRecord) => {
  const kestroPassword = await notedPassword(home);
  if (!kestroPassword || kestroPassword === home.kestroPassword || !networkStore.isUnlocked(home)) return;
  if (!home.kestroPassword) await keepOnRecord(home, { kestroPassword }, true);
  await forgetNoted(home);
};

/** Brings the home's record up to date. `onDevices`: it tells by now how the devices are. */
export const prepareHome = async (home: NetworkRecord, onDevices?: () => void): Promise<HomeState> => {
  home.fromNimbo = true;
  // Another tab may have read the list a moment ago, when the router was still away.
  store.dispatch(appActions.clearCloudDeviceList());
  const { ssidList = [] } = home;
  const known = JSON.stringify(home.ssidList);
  let reason: unknown;
  const privilege = withTenant(home, () => isReadOnly(home)).catch((error) => {
    reason = error;
    return false;
  });
  const takeDevices = async () => {
    const { success, deviceList } = await getDevicesList(home, true);
    if (success) home.deviceList = deviceList;
    onDevices?.();
  };
  let devices: Promise<void> | undefined;
  const prepared = await perpareCommonData(home, true, false, () => {
    devices = takeDevices();
  });
  await devices;
  const isLocked = await privilege;
  home.privilegeMode = isLocked ? 'READ' : 'WRITE';
  if (prepared.success) {
    // By the names of its Wi-Fis the phone knows, also without Internet, that it is at home.
    const isNew = JSON.stringify(home.ssidList) !== known;
    // Once the main router is reset, the cloud may give the Wi-Fi of its box for the home's.
    if (isNew) await keepSsids(home, lacksMain(home) ? ssidList : (home.ssidList ?? []), true);
    await recallPassword(home);
    return { isReadOnly: isLocked, prepared };
  }
  // Without its Wi-Fis a home can be shown all the same.
  if (prepared.failReason !== 'noSsidList') {
    // Where nobody answers, it isn't the router that is to blame.
    throw reason ?? new Error(prepared.msg);
  }
  return { isReadOnly: isLocked };
};
