import { I18n } from '#/core/text/I18n';
import { keyOfNetwork } from '#/model/readKeys';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

export const radiosKey = keyOfNetwork('radios');

const AUTO = 'auto';
export const low = [AUTO, ...Array.from({ length: 13 }, (_, i) => `${i + 1}`)];
const middle = ['52', '56', '60', '64'];
export const high = [AUTO, '36', '40', '44', '48', ...middle, '149', '153', '157', '161', '165'];

/** Home routers don't use the channels that radars may claim. */
export const withoutRadar = (channels: string[]) => channels.filter((channel) => !middle.includes(channel));

export const hasHomeRouter = ({ productTypeCountList = [] }: NetworkRecord) =>
  productTypeCountList.some(({ productType }) => /^(PEQ|WIM)$/.test(productType));

/** Returns one band's part of a text like "6,149", empty for a missing radio. */
export const partOf = (channel: string, band: 0 | 1): string => {
  const part = channel.split(',')[band] ?? '';
  return part === 'null' ? '' : part.includes(AUTO) ? AUTO : part;
};

/** Returns the number of a channel: "6" for "auto(6)". */
export const channelNumber = (text: string): string => /\d+/.exec(text)?.[0] ?? text;

/** "auto(6)" is shown as "Automatic (6)". */
export const channelText = (channel: string): string => {
  if (!channel.includes(AUTO)) return channel;
  const number = /\d+/.exec(channel)?.[0];
  return number ? I18n.t('netInfo.autoNow', { channel: number }) : I18n.t('netInfo.auto');
};

/** Like `channelText`, but says that the number is a channel. */
export const namedChannel = (channel: string): string =>
  channel.includes(AUTO) ? channelText(channel) : I18n.t('netInfo.onChannel', { channel });
