import { atMainDevice } from '#/components/network/mainDeviceSession';
import { getTimeStamp } from '#/core/helpers/time';
import { setWan } from '#/model/settings/wan';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { WanConfig } from '#/model/wan/WanConfig';
import { checkNeedSetWireless } from '#/services/device/wireless';
import { saveGateway } from './gatewayConfig';
import { withConfig } from './lines';

type Place = { network: NetworkRecord; fromNimbo: boolean };

/** A single access point that dials in or has a fixed address becomes the router of its network. */
const becomesRouter = ({ network, fromNimbo }: Place, { proto }: WanConfig, before: WanConfig) =>
  !fromNimbo &&
  atMainDevice(network, async () => {
    const { isSignleAp } = await checkNeedSetWireless(network, before.proto, proto, getTimeStamp());
    return isSignleAp;
  });

/** Changes the main device's first line. `isRouterNow`: its Wi-Fi has begun anew, and the phone may be elsewhere. */
export const saveFirstLine = async (
  place: Place,
  line: WanConfig,
  before: WanConfig,
  mayTag: boolean,
): Promise<{ isRouterNow: boolean }> => {
  if (await becomesRouter(place, line, before)) {
    const { proto, user, password, ip, mask, gateway, dns, vlanTagging, vlanId } = line;
    const settings = {
      ...{ proto, adsl_user: user, adsl_pass: password },
      ...{ static_ip: ip, static_mask: mask, static_gateway: gateway, static_dns1: dns },
      ...(mayTag && (vlanTagging ? { tag: '1', vlanid: vlanId } : { tag: '-1', vlanid: '' })),
    };
    await atMainDevice(place.network, () => setWan(place.network, settings, false));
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
