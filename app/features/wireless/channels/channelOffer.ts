import { Constant } from '#/core/constants/Constant';
import { toast } from '#/core/helpers/toast';
import { I18n } from '#/core/text/I18n';
import { readAtMainDevice } from '#/model/onSite/mainDeviceSession';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { fetchOutdoorAPProductClass } from '#/services/cloud/deviceTypes';
import { getRadioChannelList } from '#/services/radioChannelList';
import { hasHomeRouter, highChannels, lowChannels, withoutRadar } from './channelLists';

type Channels = { low: string[]; high: string[] };

/**
 * The channels that a network's radios may use. Without `outdoorModels` it isn't known which access points are
 * outdoors.
 */
type Offer = { indoor: Channels; outdoor: Channels; outdoorModels?: string[] };

/**
 * Returns the channels that the network's radios may use, indoors and outdoors. The international edition asks the
 * cloud what the country allows. If that fails, tells the user, and returns the built-in channels.
 */
export const readOffer = async (network: NetworkRecord): Promise<Offer> => {
  const usableChannels = (channels: string[]) => (hasHomeRouter(network) ? withoutRadar(channels) : channels);
  const builtIn = { low: lowChannels, high: usableChannels(highChannels) };
  if (!Constant.isIntlVersion()) return { indoor: builtIn, outdoor: builtIn, outdoorModels: [] };
  const { data: indoor } = await getRadioChannelList(network, true);
  const isOutdoor = true;
  const { data: outdoor } = await getRadioChannelList(network, true, undefined, undefined, isOutdoor);
  const { code, data: models } = await fetchOutdoorAPProductClass();
  const outdoorModels = code === 0 ? models : undefined;
  if (!indoor || !outdoor) {
    toast.showCenterTips(I18n.t('netInfo.getRadioListFailed'));
    return { indoor: builtIn, outdoor: builtIn, outdoorModels };
  }
  return {
    indoor: { low: indoor.radioList24, high: usableChannels(indoor.radioList5) },
    outdoor: { low: outdoor.radioList24, high: outdoor.radioList5 },
    outdoorModels,
  };
};

/** Like `readOffer`, but asks the main device on site. */
export const readOfferOnSite = async (network: NetworkRecord): Promise<Offer> => {
  const { data } = await readAtMainDevice(network, () => getRadioChannelList(network, false));
  const channels = data
    ? { low: data.radioList24, high: data.radioList5 }
    : { low: lowChannels, high: hasHomeRouter(network) ? withoutRadar(highChannels) : highChannels };
  return { indoor: channels, outdoor: channels, outdoorModels: [] };
};

/**
 * Returns the channels that a model may use. If it isn't known whether it stands outdoors, only those allowed
 * everywhere.
 */
export const channelsFor = ({ indoor, outdoor, outdoorModels }: Offer, model = ''): Channels => {
  if (outdoorModels) return outdoorModels.includes(model) ? outdoor : indoor;
  const allowedEverywhere = (band: keyof Channels) => indoor[band].filter((channel) => outdoor[band].includes(channel));
  return { low: allowedEverywhere('low'), high: allowedEverywhere('high') };
};
