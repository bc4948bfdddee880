import { Unanswered } from '#/core/changes/ensureSuccess';
import { poll } from '#/core/helpers/poll';
import { getTimeStamp } from '#/core/helpers/time';
import { keepOnRecord } from '#/model/onSite/keepOnRecord';
import { atMainDevice } from '#/model/onSite/mainDeviceSession';
import { setWan } from '#/model/settings/wan';
import type { NetworkTarget } from '#/model/store/NetworkTarget';
import { checkWanLines } from '#/model/wan/checkWanLines';
import { tagOf } from '#/model/wan/lineFields';
import type { WanConfig } from '#/model/wan/WanConfig';
import { isRefusal } from '#/services/device/DeviceError';
import type { WanLanConfig, WanSettings } from '#/services/device/wanLan';
import { checkNeedSetWireless, type Ssid } from '#/services/device/wireless';
import { RECONNECT_MS, readGatewaySettings, readPhoneWifi, rejoinWifi, saveGateway } from './gatewayConfig';
import { configOf, withConfig } from './lines';

/** A single access point that dials in or has a fixed address becomes the router of its network. */
const becomesRouter = ({ network, fromNimbo }: NetworkTarget, { proto }: WanConfig, before: WanConfig) =>
  !fromNimbo &&
  atMainDevice(network, async () => {
    const { isSignleAp } = await checkNeedSetWireless(network, before.proto, proto, getTimeStamp());
    return isSignleAp;
  });

/** Whether the access point has the line, once its Wi-Fi is back. */
const hasTakenLine = async (target: NetworkTarget, line: WanConfig, mayTag: boolean, wifi?: Ssid): Promise<boolean> => {
  const readSettings = async () => {
    if (wifi) await rejoinWifi(wifi);
    return readGatewaySettings({ ...target, isMain: true }, ['network', 'wireless']).catch(() => undefined);
  };
  const until = Date.now() + RECONNECT_MS.time;
  const settings = await poll(readSettings, (answer) => !!answer, { every: RECONNECT_MS.every, until });
  if (!settings) return false;
  const currentLine = configOf(settings.network.wan?.[0]);
  const { wanName = '' } = currentLine;
  const entries = { wanConfigMap: { [wanName]: line }, isSupportWanTag: mayTag };
  if (checkWanLines([wanName], entries, [currentLine]).isConfigChange) return false;
  await keepOnRecord(target.network, { fowardType: settings.wireless.ssidList?.[0]?.fowardType }, true);
  return true;
};

/**
 * Makes the only access point of a network its router, with the Internet line `line`. If no answer comes, checks
 * whether it has taken the line, and throws if not. `mayTag`: whether the line can have a VLAN tag.
 */
const makeRouter = async (target: NetworkTarget, line: WanConfig, mayTag: boolean) => {
  const { proto, user, password, ip, mask, gateway, dns } = line;
  const settings: WanSettings = {
    proto,
    adsl_user: user,
    adsl_pass: password,
    static_ip: ip,
    static_mask: mask,
    static_gateway: gateway,
    static_dns1: dns,
    ...(mayTag && tagOf(line)),
  };
  // The access point restarts its Wi-Fi, so the phone may have to join it again.
  const wifi = await readPhoneWifi(target);
  try {
    await atMainDevice(target.network, () => setWan(target.network, settings, false));
  } catch (error) {
    if (isRefusal(error)) throw error;
    if (!(await hasTakenLine(target, line, mayTag, wifi))) throw new Unanswered();
  }
};

/**
 * Changes how the main device connects to the Internet. `isRouterNow`: it has become the router of its network, so its
 * Wi-Fi has restarted and the phone may be on another one. `mayTag`: whether the device can send this connection with a
 * VLAN tag.
 */
export const saveFirstLine = async (
  target: NetworkTarget,
  line: WanConfig,
  before: WanConfig,
  mayTag: boolean,
): Promise<{ isRouterNow: boolean }> => {
  if (await becomesRouter(target, line, before)) {
    await makeRouter(target, line, mayTag);
    return { isRouterNow: true };
  }
  const editFirstLine = (ports: WanLanConfig) => {
    const [firstLine = {}, ...otherLines] = ports.wan ?? [];
    ports.wan = [withConfig(firstLine, line, before, mayTag), ...otherLines];
  };
  await saveGateway({ ...target, isMain: true }, { network: editFirstLine });
  return { isRouterNow: false };
};
