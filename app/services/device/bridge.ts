import { settings } from '#/core/settings';
import type { Sid } from './deviceCommand';
import { ownDocument } from './ownDocument';
import type { Stamps } from './stamp';
import type { WanLanConfig, WanLine, WanSettings } from './wanLan';
import type { Ssid } from './wireless';

const ports = ownDocument<WanLanConfig>('network');

export const kestroNetworkGet = (sid: Sid, second?: boolean, slow?: boolean) => ports.read({ sid, second, slow });

/** The device's own address, by which a bridge is managed. */
export const kestroNetworkSet = (sid: Sid, wanted: WanSettings, second?: boolean, slow?: boolean) =>
  ports.change({ sid, second, slow }, (document) => {
    const { proto, static_ip: ipaddr, static_mask: netmask, static_gateway: gateway, macaddr } = wanted;
    const line: WanLine = proto === 'static' ? { proto, ipaddr, netmask, gateway } : { proto };
    if (macaddr) line.macaddr = macaddr;
    document.wan = [line, ...(document.wan ?? []).slice(1)];
  });

/** The SSIDs over which two bridges are linked. */
const links = ownDocument<Stamps & { ssidList?: Ssid[]; [field: string]: unknown }>('pyk_wireless');

export const kestroPykwirelessGet = (sid: Sid, second?: boolean, slow?: boolean) => links.read({ sid, second, slow });

/** Gives the links a name, the maker's with an ending or one of the user's, and the pass phrase that all bridges know. */
export const kestroPykwirelessSet = (sid: Sid, suffix: string, second?: boolean, slow?: boolean, ssidName?: string) =>
  links.change({ sid, second, slow }, ({ ssidList = [] }) => {
    for (const ssid of ssidList) {
      ssid.ssidName = ssidName || `@Tolvar-pyk-${suffix}`;
      ssid.encryptionMode = 'wpa_wpa2-psk';
      ssid.password = settings.bridgePassPhrase;
    }
  });
