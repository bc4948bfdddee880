import { poll } from '#/core/helpers/poll';
import { commonDelay } from '#/core/helpers/time';
import { isPrivateAddress } from '#/core/privateAddress';
import { settings } from '#/core/settings';
import { tazLogin, tazWebConfig } from '#/model/create/tazSwitch';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { getDevicesList } from '#/model/devices/getDevicesList';
import type { NetworkType } from '#/model/scene/config/getNetworkType';
import { isManagedSwitch } from '#/model/scene/config/SceneSwitch';
import { triggerNetArpDhcp } from '#/model/scene/triggerNetArpDhcp';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { errorMessage } from '#/services/device/DeviceError';
import { checkWifiConnect } from '#/services/device/phoneWifi';

// Managed switches don't announce themselves. The gateway knows their addresses, by which the cloud recognises them;
// then each is told to report to the cloud.

const TIMEOUT_MS = 8000;
const LOGIN_POLLING = { every: 2000, tries: 7 };
const SEARCH_POLLING = { every: 5000, tries: 3 };
const RECOGNITION_MS = 3000;

const cloudAddress = () => new URL('/service/acs', settings.cwmpUrl || settings.endpoints.nimbo).href;

const isOnItsWifi = async ({ mainSsid = '' }: NetworkRecord) =>
  (await checkWifiConnect([{ ssidName: mainSsid }], mainSsid)).success;

/** Has a new switch report to the cloud. It may still be starting. One that already has a password stays as it is. */
const enrolSwitch = async (network: NetworkRecord, { localIp = '' }: DeviceRecord): Promise<boolean> => {
  // The cloud sends the address. On another site, another user's switch may have it.
  if (!isPrivateAddress(localIp)) return false;
  const logIn = async () => ((await isOnItsWifi(network)) ? tazLogin(localIp, undefined, TIMEOUT_MS) : undefined);
  const login = await poll(logIn, (answer) => !answer || (answer.code === 0 && !!answer.cookie), LOGIN_POLLING);
  if (!login) return false;
  const lines = ['conf', 'cwmp', `acs url ${cloudAddress()}`, 'cpe inform interval 60', 'end'];
  const command = lines.map((line) => `${line}\r\n`).join('');
  await tazWebConfig(localIp, { cookie: login.cookie }, { command, mode_url: 'exec' }, TIMEOUT_MS);
  return true;
};

const look = async (network: NetworkRecord, type: NetworkType): Promise<DeviceRecord[]> => {
  if (!(await triggerNetArpDhcp(network, type)).success) return [];
  await commonDelay(RECOGNITION_MS);
  const { deviceList } = await getDevicesList(network, true, { page: 1, workRole: 'switchLayer', perPage: 1000 });
  return deviceList.filter(isManagedSwitch);
};

/** Has the cloud find the managed switches of a new network, and the new ones report to it. Never throws. */
export const findManagedSwitches = async (network: NetworkRecord, type: NetworkType): Promise<void> => {
  try {
    const switches = await poll(
      () => look(network, type),
      ({ length }) => length > 0,
      SEARCH_POLLING,
    );
    // From afar, a switch can't be reached, and another one beside the phone may have its address.
    if (network.mainDeviceUrl) return;
    await Promise.all((switches ?? []).map((device) => enrolSwitch(network, device)));
  } catch (error) {
    console.log('the managed switches were not found', errorMessage(error));
  }
};
