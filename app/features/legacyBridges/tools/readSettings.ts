import { I18n } from '#/core/text/I18n';
import { nbGetPykWireless } from '#/services/device/bridges/bridgeDocuments';
import { getNetBrideRole } from '../projects/olderBridge';
import { ifTold, readAddress, readRadio } from '../setup/settings';

const CODED_SSID_PREFIX = '@Tolvar-kiv-';
const STANDARD_SSID = '@Tolvar-wds';

/** The name of the Wi-Fi between two bridges holds their pairing code. */
export const pairCodeOf = (ssid = ''): { pairCode?: string; rootSsid?: string } => {
  if (ssid.includes(CODED_SSID_PREFIX)) return { pairCode: ssid.split('-')[2] };
  return ssid === STANDARD_SSID ? { pairCode: I18n.t('netBridgeMng.default') } : { rootSsid: ssid || undefined };
};

/** Reads the settings of a bridge. */
export const readSettings = async (weburl: string, sid: string) => {
  const [role, address, radio, link] = await Promise.all([
    getNetBrideRole(weburl, sid),
    readAddress(weburl, sid),
    readRadio(weburl, sid),
    ifTold(nbGetPykWireless(weburl, sid, true)),
  ]);
  return {
    role,
    address,
    radio: { type: radio.type, channel: `${radio.channel ?? 'auto'}` },
    ...pairCodeOf(link?.ssidList?.[0]?.ssidName),
  };
};

export type BridgeSettings = Awaited<ReturnType<typeof readSettings>>;
