import { Canceled } from '#/core/changes/Canceled';
import { DEVICE_FACTORY_PASSWORD } from '#/core/deviceAccount';
import { settings } from '#/core/settings';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { isInstalling } from '#/features/upgrade';
import { atCloud } from '#/model/cloud/atCloud';
import { isSurelyReadOnly } from '#/model/share/isShared';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { demandList } from '#/services/cloud/cloudCall';
import { type DeviceFilter, fetchDeviceListNoStaFromNimbo } from '#/services/cloud/devices';
import { createMasterDeviceWebTunnel, type DeviceTunnelInfo, keepSelfLogin } from '#/services/cloud/webTunnels';
import { errorMessage } from '#/services/device/DeviceError';
import { ping } from '#/services/device/measurement';
import { readCurrentSsid } from '#/services/device/phoneWifi';
import type { BridgeTarget } from './BridgeAccess';
import { keepAccess } from './bridgeSession';
import { joinAnother } from './joinBridgeWifi';
import { loginToBridge } from './loginToBridge';
import { whileHere } from './whileHere';

/** The bridges are offline because they install firmware. Restarting one now may damage it. */
export class Installing extends Error {}

/**
 * Returns the serial number of a bridge that is online in the cloud, if possible of one with a tunnel. Throws if there
 * is none.
 */
export const findOnlineBridge = async (network: NetworkRecord): Promise<string> => {
  const filter: DeviceFilter = { status: 'ON', productType: 'PYK', groupId: network.nimboGroupId };
  const { deviceList } = await atCloud(network, () => fetchDeviceListNoStaFromNimbo(network, filter, 1, 10));
  const bridges = demandList(deviceList).map(({ serialNumber }) => serialNumber);
  const { webTunnel = [] } = (store.getState().app.webTunnel ?? {}) as Partial<DeviceTunnelInfo>;
  const bridge = bridges.find((sn) => webTunnel.some(({ serialNumber }) => serialNumber === sn)) ?? bridges[0];
  if (bridge) return bridge;
  if (await isInstalling(network)) throw new Installing(I18n.t('deviceUpdate.keepPower'));
  throw new Error(I18n.t('netBridgeMng.noOnlineBridge'));
};

/**
 * Returns the target with what the user may do now: the owner can change that at any time. If the cloud doesn't say, the
 * last answer holds. Each change asks it again.
 */
export const withCurrentRight = async (target: BridgeTarget): Promise<BridgeTarget> => {
  if (!target.fromNimbo) return target;
  const isReadOnly = await isSurelyReadOnly(target.network).catch(() => target.isReadOnly);
  return { ...target, isReadOnly };
};

/** Opens a tunnel to a bridge that is online, and signs in if the cloud doesn't. */
const openThroughCloud = async (network: NetworkRecord): Promise<BridgeTarget> => {
  const mayAsk = whileHere();
  const sn = await findOnlineBridge(network);
  const { deviceTunnelInfo: tunnelInfo } = await createMasterDeviceWebTunnel(network, sn, true);
  const tunnel = tunnelInfo?.webTunnel[0]?.tunnelInfo;
  if (!tunnel) throw new Error(I18n.t('netBridgeMng.tunnelFaild'));
  const { weburl, kestroSid, needSelfLogin } = tunnel;
  const login = needSelfLogin ? await loginToBridge(weburl, network, '', mayAsk, DEVICE_FACTORY_PASSWORD) : undefined;
  if (login) keepSelfLogin(network, sn, login.kestroSid, login.kestroPsd);
  const isReadOnly = await isSurelyReadOnly(network);
  return { network, fromNimbo: true, isReadOnly, deviceInfo: { weburl, kestroSid, ...login, sn, tunnelInfo } };
};

const bridgeAnswers = async () => {
  const answer = await ping(new URL(settings.endpoints.kestro254).hostname, 1);
  return answer?.lossRate !== 100;
};

/**
 * Signs in to the bridge whose Wi-Fi the phone is on. If that fails, lets the user join another Wi-Fi and tries again.
 * Returns undefined if no bridge answers.
 */
const openOnSite = async (network: NetworkRecord): Promise<BridgeTarget | undefined> => {
  const mayAsk = whileHere();
  for (;;) {
    const wifiName = await readCurrentSsid();
    if (!wifiName || !(await bridgeAnswers())) return undefined;
    try {
      const login = await loginToBridge(
        settings.endpoints.kestro254,
        network,
        wifiName,
        mayAsk,
        DEVICE_FACTORY_PASSWORD,
      );
      return { network, fromNimbo: false, deviceInfo: { ...login, wifiName } };
    } catch (error) {
      if (error instanceof Canceled) throw error;
      // Accepts any Wi-Fi: the next round looks for a bridge there.
      await joinAnother(errorMessage(error), async () => '', mayAsk);
    }
  }
};

/**
 * Connects to a network's bridges, through the cloud or on site. Returns undefined if the phone has to join a bridge's
 * Wi-Fi first. New bridges have the factory password.
 */
export const openBridges = async (network: NetworkRecord, fromNimbo: boolean): Promise<BridgeTarget | undefined> => {
  const target = await (fromNimbo ? openThroughCloud : openOnSite)(network);
  if (target) keepAccess(target, target.deviceInfo);
  return target;
};
