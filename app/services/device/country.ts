import { deviceCommand, type Host, type Sid } from './deviceCommand';
import type { DeviceNetwork } from './deviceNetwork';
import { stamp } from './stamp';
import { kestroGetWireless, kestroSetWirelessUrl, type Radio, type WirelessConfig } from './wireless';

const readCountryData = deviceCommand(
  (network: DeviceNetwork, data: { qry_type: string; country?: string }, host: Host, sid: Sid) => ({
    host: host || network.mainDeviceUrl,
    sid: sid || network.kestroUserToken,
    path: host ? 'cmd' : 'quickset',
    method: 'devSta.get',
    module: 'country_channel',
    data,
    form: 'guarded',
  }),
);

/** "countrylist": `{name, shortName}` each; "channellist": the channels that the present country allows, by band. */
export const kestroCountryChannelList = (network: DeviceNetwork, qry_type = 'countrylist', host?: Host, sid?: Sid) =>
  readCountryData(network, { qry_type }, host, sid);

/** The channel widths that a country allows, by band. */
export const kestroBandwidthByCountry = (network: DeviceNetwork, country: string, host?: Host, sid?: Sid) =>
  readCountryData(network, { qry_type: 'bandwidth_list', country }, host, sid);

type RadioRequest = Pick<Radio, 'radioIndex' | 'bandWidth' | 'country' | 'enable'> & Partial<Radio>;

/**
 * Returns the network's Wi-Fi settings with the requested width, country and on/off state. Other radios stay as they
 * are.
 */
export const kestroMergeAcRadios = async (
  network: DeviceNetwork,
  requests: RadioRequest[],
): Promise<WirelessConfig> => {
  const document = stamp(await kestroGetWireless(network));
  for (const radio of document.radioList ?? []) {
    const request = requests.find(({ radioIndex }) => `${radioIndex}` === `${radio.radioIndex}`);
    if (!request) continue;
    radio.bandWidth = request.bandWidth ?? radio.bandWidth;
    radio.country = request.country ?? radio.country;
    radio.enable = request.enable ?? radio.enable;
  }
  return document;
};

export const kestroAcRadioSet = async (network: DeviceNetwork, requests: RadioRequest[]) =>
  kestroSetWirelessUrl(network.mainDeviceUrl, network.kestroUserToken, await kestroMergeAcRadios(network, requests));
