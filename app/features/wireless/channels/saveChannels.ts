import { readRadios } from '#/features/devDetail';
import { changeAtCloud } from '#/model/cloud/atCloud';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { _saveRadioChannelPower, type DeviceRadios } from '#/services/cloud/networkSettings';

export const fields = ['channel2g', 'channel5g'] as const;

/** The channels that the user has chosen, by the serial numbers of the access points. */
export type ChosenChannels = Record<string, { [Field in (typeof fields)[number]]?: string }>;

/** Without `channel`, the radio stays as it is. */
export const withChannel = (
  chosen: ChosenChannels,
  sn: string,
  field: (typeof fields)[number],
  channel?: string,
): ChosenChannels => {
  const { [sn]: deviceChannels, ...others } = chosen;
  const { [field]: _, ...kept } = deviceChannels ?? {};
  const channels = channel ? { ...kept, [field]: channel } : kept;
  return Object.keys(channels).length ? { ...others, [sn]: channels } : others;
};

const isSet = async (network: NetworkRecord, { sn, channel2g, power2g, channel5g, power5g }: DeviceRadios) => {
  const { channel24, txpower24, channel5, txpower5 } = await readRadios(network, sn);
  const pairs = [
    [channel2g, channel24],
    [power2g, txpower24],
    [channel5g, channel5],
    [power5g, txpower5],
  ].filter(([wanted]) => wanted);
  // Some models don't report their radios.
  if (pairs.some(([, current]) => !current)) throw new Error();
  return pairs.every(([wanted, current]) => wanted === current);
};

/** Writes only what the user has changed: another user may have changed the rest meanwhile. */
export const setRadios = (network: NetworkRecord, radioList: DeviceRadios[]): Promise<void> =>
  changeAtCloud(
    network,
    () => _saveRadioChannelPower(network, { radioList }),
    async () => {
      for (const wanted of radioList) if (!(await isSet(network, wanted))) return false;
      return true;
    },
  );

export const saveChannels = (network: NetworkRecord, chosen: ChosenChannels): Promise<void> =>
  setRadios(
    network,
    Object.entries(chosen).map(([sn, channels]) => ({ sn, ...channels })),
  );
