import { Constant } from '#/core/constants/Constant';
import { toast } from '#/core/helpers/toast';
import { I18n } from '#/core/text/I18n';
import { readAtMainDevice } from '#/model/onSite/mainDeviceSession';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { fetchOutdoorAPProductClass } from '#/services/cloud/deviceTypes';
import { getRadioChannelList } from '#/services/radioChannelList';
import { hasHomeRouter, high, low, withoutRadar } from './channelLists';

type Channels = { low: string[]; high: string[] };

/** The channels that a network's radios may use. Without `outdoorModels` it isn't known which access points are outdoors. */
type Offer = { indoor: Channels; outdoor: Channels; outdoorModels?: string[] };

/** Returns what the network's country allows. Only the international edition has to ask. */
export const readOffer = async (network: NetworkRecord): Promise<Offer> => {
  const suits = (channels: string[]) => (hasHomeRouter(network) ? withoutRadar(channels) : channels);
  const builtIn = { low, high: suits(high) };
  if (!Constant.isIntlVersion()) return { indoor: builtIn, outdoor: builtIn, outdoorModels: [] };
  const { data: indoor } = await getRadioChannelList(network, true);
  const { data: outdoor } = await getRadioChannelList(network, true, undefined, undefined, true);
  const { code, data: models } = await fetchOutdoorAPProductClass();
  const outdoorModels = code === 0 ? models : undefined;
  if (!indoor || !outdoor) {
    toast.showCenterTips(I18n.t('netInfo.getRadioListFailed'));
    return { indoor: builtIn, outdoor: builtIn, outdoorModels };
  }
  return {
    indoor: { low: indoor.radioList24, high: suits(indoor.radioList5) },
    outdoor: { low: outdoor.radioList24, high: outdoor.radioList5 },
    outdoorModels,
  };
};

/** Like `readOffer`, but asks the main device on site. */
export const readOfferOnSite = async (network: NetworkRecord): Promise<Offer> => {
  const { data } = await readAtMainDevice(network, () => getRadioChannelList(network, false));
  const all = data
    ? { low: data.radioList24, high: data.radioList5 }
    : { low, high: hasHomeRouter(network) ? withoutRadar(high) : high };
  return { indoor: all, outdoor: all, outdoorModels: [] };
};

/** Returns the channels for a model. If it may be outdoors, only those that are allowed everywhere. */
export const offeredTo = ({ indoor, outdoor, outdoorModels }: Offer, model = ''): Channels => {
  if (outdoorModels) return outdoorModels.includes(model) ? outdoor : indoor;
  const shared = (band: keyof Channels) => indoor[band].filter((channel) => outdoor[band].includes(channel));
  return { low: shared('low'), high: shared('high') };
};
