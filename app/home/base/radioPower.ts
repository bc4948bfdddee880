import { Unanswered } from '#/core/changes/ensureSuccess';
import { makeChange } from '#/core/changes/writeAndVerify';
import { readRadios } from '#/features/devDetail';
import { getCommonType } from '#/model/catalog/deviceKinds';
import { atCloud } from '#/model/cloud/atCloud';
import { demandWriting } from '#/model/share/demandWriting';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { _saveRadioChannelPower, type DeviceRadios } from '#/services/cloud/networkSettings';
import { RequestError } from '#/services/RequestError';

/** A home's transmit power: 0 normal, 1 strong, 2 green. */
export type PowerMode = 0 | 1 | 2;

const percents = { 0: '75', 1: '100', 2: '50' } as const;
const modes: Record<string, PowerMode | undefined> = { '50': 2, '100': 1, auto: 1 };

/** Returns a device's channels on both bands, or -1 if they can't be read. Throws if the request gets no answer. */
export const getChannel = async (network: NetworkRecord, sn: string) => {
  const radios = await readRadios(network, sn).catch((error) => {
    if (error instanceof RequestError && error.isUnanswered) throw error;
    console.log('no channels', sn, error);
  });
  return radios?.channel24 && radios.channel5 ? { channel2g: radios.channel24, channel5g: radios.channel5 } : -1;
};

/**
 * Returns how strongly the home's main router transmits as `index`. `code`: why it could not be read (-1: there is no
 * main router).
 */
export const getMainPower = async (
  network: NetworkRecord,
): Promise<{ success: boolean; index: PowerMode; code?: -1 | -2 }> => {
  const [mainRouter] = network.masterList ?? [];
  if (!mainRouter) return { success: false, index: 0, code: -1 };
  try {
    const { txpower24 } = await readRadios(network, mainRouter.serialNumber);
    // Any other power counts as normal.
    return { success: true, index: modes[txpower24] ?? 0 };
  } catch (error) {
    console.log('the power could not be read', error);
    return { success: false, index: 0, code: -2 };
  }
};

/**
 * Sets how strongly the Wi-Fi of all devices transmits, one device after the other. Returns 0, or -1 if a device
 * refused it, if its channels can't be read, or if there are no devices. Throws if nobody knows whether a device has
 * taken it. The cloud only takes the power together with a device's channels, so they are read first.
 */
export const setDevicePower = async (mode: PowerMode, network: NetworkRecord): Promise<0 | -1> => {
  await demandWriting(network);
  const devices = (network.deviceList ?? []).filter(({ productType }) => getCommonType(productType) !== 'SWITCH');
  const power = percents[mode];
  let result: 0 | -1 = devices.length ? 0 : -1;
  for (const { serialNumber: sn } of devices) {
    const channels = await getChannel(network, sn);
    if (channels === -1) return -1;
    const newRadios: DeviceRadios = { sn, ...channels, power2g: power, power5g: power };
    const isSet = async () => {
      const { txpower24, txpower5 } = await readRadios(network, sn);
      return txpower24 === power && txpower5 === power;
    };
    try {
      await makeChange(
        () => atCloud(network, () => _saveRadioChannelPower(network, { radioList: [newRadios] })),
        isSet,
      );
    } catch (error) {
      if (error instanceof Unanswered) throw error;
      console.log('the power was not taken', sn, error);
      result = -1;
    }
  }
  return result;
};
