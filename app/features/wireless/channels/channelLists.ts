import { I18n } from '#/core/text/I18n';
import { keyOfNetwork } from '#/model/readKeys';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

export const radiosKey = keyOfNetwork('radios');

const AUTO = 'auto';
export const lowChannels = [AUTO, ...Array.from({ length: 13 }, (_, index) => `${index + 1}`)];
const radarChannels = ['52', '56', '60', '64'];
export const highChannels = [AUTO, '36', '40', '44', '48', ...radarChannels, '149', '153', '157', '161', '165'];

/** Home routers don't use the channels that radars may claim. */
export const withoutRadar = (channels: string[]) => channels.filter((channel) => !radarChannels.includes(channel));

export const hasHomeRouter = ({ productTypeCountList = [] }: NetworkRecord) =>
  productTypeCountList.some(({ productType }) => /^(PEQ|WIM)$/.test(productType));

/** Returns one band's part of a text like "6,149", empty for a missing radio. */
export const partOf = (channels: string, band: 0 | 1): string => {
  const channel = channels.split(',')[band] ?? '';
  if (channel === 'null') return '';
  return channel.includes(AUTO) ? AUTO : channel;
};

/** Returns the number of a channel: "6" for "auto(6)". */
export const channelNumber = (text: string): string => /\d+/.exec(text)?.[0] ?? text;

/** Returns a channel as the user reads it: "Automatic (6)" for "auto(6)". */
export const channelText = (channel: string): string => {
  if (!channel.includes(AUTO)) return channel;
  const number = /\d+/.exec(channel)?.[0];
  return number ? I18n.t('netInfo.autoNow', { channel: number }) : I18n.t('netInfo.auto');
};

/** Like `channelText`, but says that the number is a channel. */
export const namedChannel = (channel: string): string =>
  channel.includes(AUTO) ? channelText(channel) : I18n.t('netInfo.onChannel', { channel });
