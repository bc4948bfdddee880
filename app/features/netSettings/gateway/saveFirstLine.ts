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
const isTaken = async (target: NetworkTarget, line: WanConfig, mayTag: boolean, wifi?: Ssid): Promise<boolean> => {
  const look = async () => {
    if (wifi) await rejoinWifi(wifi);
    return readGatewaySettings({ ...target, isMain: true }, ['network', 'wireless']).catch(() => undefined);
  };
  const current = await poll(look, (found) => !!found, {
    every: RECONNECT_MS.every,
    until: Date.now() + RECONNECT_MS.time,
  });
  if (!current) return false;
  const currentLine = configOf(current.network.wan?.[0]);
  const { wanName = '' } = currentLine;
  const wanted = { wanConfigMap: { [wanName]: line }, isSupportWanTag: mayTag };
  if (checkWanLines([wanName], wanted, [currentLine]).isConfigChange) return false;
  await keepOnRecord(target.network, { fowardType: current.wireless.ssidList?.[0]?.fowardType }, true);
  return true;
};

/** Changes the main device's first line. `isRouterNow`: its Wi-Fi has restarted, and the phone may be on another one. */
export const saveFirstLine = async (
  target: NetworkTarget,
  line: WanConfig,
  before: WanConfig,
  mayTag: boolean,
): Promise<{ isRouterNow: boolean }> => {
  if (await becomesRouter(target, line, before)) {
    const { proto, user, password, ip, mask, gateway, dns } = line;
    const settings = {
      ...{ proto, adsl_user: user, adsl_pass: password },
      ...{ static_ip: ip, static_mask: mask, static_gateway: gateway, static_dns1: dns },
      ...(mayTag && tagOf(line)),
    };
    const wifi = await readPhoneWifi(target);
    try {
      await atMainDevice(target.network, () => setWan(target.network, settings, false));
    } catch (error) {
      if (isRefusal(error)) throw error;
      if (!(await isTaken(target, line, mayTag, wifi))) throw new Unanswered();
    }
    return { isRouterNow: true };
  }
  await saveGateway(
    { ...target, isMain: true },
    {
      network: (current) => {
        const [firstLine = {}, ...otherLines] = current.wan ?? [];
        current.wan = [withConfig(firstLine, line, before, mayTag), ...otherLines];
      },
    },
  );
  return { isRouterNow: false };
};
