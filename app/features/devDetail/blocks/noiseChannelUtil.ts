import { textOf } from '#/core/helpers/data';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';

/** How an access point finds the channels of its radios, 2.4 GHz first: noise in dBm, use in percent. */
export type NoiseChannelUtil = { noise?: (number | undefined)[]; channelUtil?: (number | undefined)[] };

/** "45,null" */
const figuresOf = (text: string) =>
  text.split(',').map((figure) => {
    const number = Number.parseInt(figure, 10);
    return Number.isNaN(number) ? undefined : number;
  });

/** Only devices themselves tell it. Of more than two radios nobody knows which is which. */
export const getNoiseChannelUtil = ({ channf, chutil }: Pick<DeviceRecord, 'channf' | 'chutil'>): NoiseChannelUtil => {
  const [noise, channelUtil] = [figuresOf(textOf(channf)), figuresOf(textOf(chutil))];
  const isClear = !!channf && !!chutil && noise.length === channelUtil.length && noise.length <= 2;
  return isClear ? { noise, channelUtil } : {};
};
