import { textOf } from '#/core/helpers/data';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';

/** Noise in dBm and use in percent of the channels of an access point's radios, 2.4 GHz first. */
export type NoiseChannelUtil = { noise?: (number | undefined)[]; channelUtil?: (number | undefined)[] };

/** "45,null" */
const figuresOf = (text: string) =>
  text.split(',').map((figure) => {
    const number = Number.parseInt(figure, 10);
    return Number.isNaN(number) ? undefined : number;
  });

/** Only devices on site report these. Returns {} for more than two radios, which can't be told apart. */
export const getNoiseChannelUtil = ({ channf, chutil }: Pick<DeviceRecord, 'channf' | 'chutil'>): NoiseChannelUtil => {
  const [noise, channelUtil] = [figuresOf(textOf(channf)), figuresOf(textOf(chutil))];
  const isClear = !!channf && !!chutil && noise.length === channelUtil.length && noise.length <= 2;
  return isClear ? { noise, channelUtil } : {};
};
