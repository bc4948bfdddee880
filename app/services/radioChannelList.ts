import { Urls } from '#/core/constants/Urls';
import { type CloudNetwork, demand } from '#/services/cloud/cloudCall';
import { withTenant } from '#/services/cloud/tenants';
import { kestroCountryChannelList } from '#/services/device/country';
import type { DeviceNetwork } from '#/services/device/deviceNetwork';

type Channels = { radioList24: string[]; radioList5: string[] };

const withAuto = (channels: unknown[]) => (channels.length ? ['auto', ...channels.map(String)] : []);

type RadioWidths = Record<'countryCode' | 'bandWidthRadio1' | 'bandWidthRadio2', string>;

/** Reads the channels that the network's country allows for the widths of its radios. */
const readFromCloud = async (network: CloudNetwork, outdoor: boolean): Promise<Channels> => {
  const read = <R>(route: string) => withTenant(network, () => demand<R>({ method: 'GET', route, timeout: 8000 }));
  const widths = await read<RadioWidths>(Urls.nimboPath.getRadioWidth(network.nimboGroupId));
  const { countryCode = '', bandWidthRadio1, bandWidthRadio2 } = widths;
  const place = outdoor ? 'outdoor' : 'indoor';
  const table = await read<Record<string, string>>(Urls.nimboPath.getRadioListIndoor(countryCode.toLowerCase(), place));
  const channelsIn = (column: string) => withAuto(`${table[column] ?? ''}`.split(',').filter(Boolean));
  const width5 = ['20', '40', '160'].includes(`${bandWidthRadio2}`) ? bandWidthRadio2 : '80';
  return {
    radioList24: channelsIn(`${bandWidthRadio1}` === '20' ? 'channel2g20' : 'channel2g40'),
    radioList5: channelsIn(`channel5g${width5}`),
  };
};

const readFromDevice = async (network: DeviceNetwork, host?: string, sid?: string): Promise<Channels> => {
  const { channel_2G = [], channel_5G = [] } = await kestroCountryChannelList(network, 'channellist', host, sid);
  const channels = (list: { channel: string | number }[]) => ['auto', ...list.map(({ channel }) => `${channel}`)];
  return { radioList24: channels(channel_2G), radioList5: channels(channel_5G) };
};

/** The channels that a network's radios may use, "auto" first; from the cloud or from the device itself. */
export const getRadioChannelList = async (
  network: CloudNetwork & DeviceNetwork,
  isCloud: boolean,
  host?: string,
  sid?: string,
  outdoor = false,
): Promise<{ success: boolean; data?: Channels }> => {
  try {
    const data = await (isCloud ? readFromCloud(network, outdoor) : readFromDevice(network, host, sid));
    return { success: true, data };
  } catch (error) {
    console.log('the radio channels could not be read', error);
    return { success: false };
  }
};
