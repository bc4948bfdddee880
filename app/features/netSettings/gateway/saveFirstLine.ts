import { Unanswered } from '#/core/changes/ensureSuccess';
import { poll } from '#/core/helpers/poll';
import { getTimeStamp } from '#/core/helpers/time';
import { keepOnRecord } from '#/model/onSite/keepOnRecord';
import { atMainDevice } from '#/model/onSite/mainDeviceSession';
import { setWan } from '#/model/settings/wan';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { checkWanLines } from '#/model/wan/checkWanLines';
import { tagOf } from '#/model/wan/lineFields';
import type { WanConfig } from '#/model/wan/WanConfig';
import { isRefusal } from '#/services/device/DeviceError';
import { checkNeedSetWireless, type Ssid } from '#/services/device/wireless';
import { phonesWifi, RECONNECT_MS, readGatewaySettings, rejoinWifi, saveGateway } from './gatewayConfig';
import { configOf, withConfig } from './lines';

type Place = { network: NetworkRecord; fromNimbo: boolean };

/** A single access point that dials in or has a fixed address becomes the router of its network. */
const becomesRouter = ({ network, fromNimbo }: Place, { proto }: WanConfig, before: WanConfig) =>
  !fromNimbo &&
  atMainDevice(network, async () => {
    const { isSignleAp } = await checkNeedSetWireless(network, before.proto, proto, getTimeStamp());
    return isSignleAp;
  });

/** Whether the access point has the line, once its Wi-Fi is back. */
const isTaken = async (place: Place, line: WanConfig, mayTag: boolean, wifi?: Ssid): Promise<boolean> => {
  const look = async () => {
    if (wifi) await rejoinWifi(wifi);
    return readGatewaySettings({ ...place, isMain: true }, ['network', 'wireless']).catch(() => undefined);
  };
  const now = await poll(look, (found) => !!found, {
    every: RECONNECT_MS.every,
    until: Date.now() + RECONNECT_MS.time,
  });
  if (!now) return false;
  const present = configOf(now.network.wan?.[0]);
  const { wanName = '' } = present;
  const wanted = { wanConfigMap: { [wanName]: line }, isSupportWanTag: mayTag };
  if (checkWanLines([wanName], wanted, [present]).isConfigChange) return false;
  await keepOnRecord(place.network, { fowardType: now.wireless.ssidList?.[0]?.fowardType }, true);
  return true;
};

/** Changes the main device's first line. `isRouterNow`: its Wi-Fi has restarted, and the phone may be on another one. */
export const saveFirstLine = async (
  place: Place,
  line: WanConfig,
  before: WanConfig,
  mayTag: boolean,
): Promise<{ isRouterNow: boolean }> => {
  if (await becomesRouter(place, line, before)) {
    const { proto, user, password, ip, mask, gateway, dns } = line;
    const settings = {
      ...{ proto, adsl_user: user, adsl_pass: password },
      ...{ static_ip: ip, static_mask: mask, static_gateway: gateway, static_dns1: dns },
      ...(mayTag && tagOf(line)),
    };
    const wifi = await phonesWifi(place);
    try {
      await atMainDevice(place.network, () => setWan(place.network, settings, false));
    } catch (error) {
      if (isRefusal(error)) throw error;
      if (!(await isTaken(place, line, mayTag, wifi))) throw new Unanswered();
    }
    return { isRouterNow: true };
  }
  await saveGateway(
    { ...place, isMain: true },
    {
      network: (now) => {
        const [first = {}, ...others] = now.wan ?? [];
        now.wan = [withConfig(first, line, before, mayTag), ...others];
      },
    },
  );
  return { isRouterNow: false };
};
