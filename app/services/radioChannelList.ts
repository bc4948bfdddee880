import { Urls } from '#/core/constants/Urls';
import { type CloudNetwork, demand } from '#/services/cloud/cloudCall';
import { withTenant } from '#/services/cloud/tenants';
import { kestroCountryChannelList } from '#/services/device/country';
import type { DeviceNetwork } from '#/services/device/deviceNetwork';

type Channels = { radioList24: string[]; radioList5: string[] };

const withAuto = (channels: unknown[]) => (channels.length ? ['auto', ...channels.map(String)] : []);

const fromCloud = async (network: CloudNetwork, outdoor: boolean): Promise<Channels> => {
  const ask = <R>(route: string) => withTenant(network, () => demand<R>({ method: 'GET', route, timeout: 8000 }));
  const {
    countryCode = '',
    bandWidthRadio1,
    bandWidthRadio2,
  } = await ask<Record<'countryCode' | 'bandWidthRadio1' | 'bandWidthRadio2', string>>(
    Urls.nimboPath.getRadioWidth(network.nimboGroupId),
  );
  const place = outdoor ? 'outdoor' : 'indoor';
  const table = await ask<Record<string, string>>(Urls.nimboPath.getRadioListIndoor(countryCode.toLowerCase(), place));
  const list = (name: string) => withAuto(`${table[name] ?? ''}`.split(',').filter(Boolean));
  const width5 = ['20', '40', '160'].includes(`${bandWidthRadio2}`) ? bandWidthRadio2 : '80';
  return {
    radioList24: list(`${bandWidthRadio1}` === '20' ? 'channel2g20' : 'channel2g40'),
    radioList5: list(`channel5g${width5}`),
  };
};

const fromDevice = async (network: DeviceNetwork, host?: string, sid?: string): Promise<Channels> => {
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
    const data = await (isCloud ? fromCloud(network, outdoor) : fromDevice(network, host, sid));
    return { success: true, data };
  } catch (error) {
    console.log('the radio channels could not be read', error);
    return { success: false };
  }
};
