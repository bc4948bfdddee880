import { readRadios } from '#/features/devDetail';
import { changeAtCloud } from '#/model/cloud/atCloud';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { _saveRadioChannelPower, type DeviceRadios } from '#/services/cloud/networkSettings';

export const channelFields = ['channel2g', 'channel5g'] as const;

/** The channels that the user has chosen, by the serial numbers of the access points. */
export type ChosenChannels = Record<string, { [Field in (typeof channelFields)[number]]?: string }>;

/** Returns the chosen channels with another one for a radio. Without `channel`, the radio stays as it is. */
export const withChannel = (
  chosenChannels: ChosenChannels,
  sn: string,
  field: (typeof channelFields)[number],
  channel?: string,
): ChosenChannels => {
  const { [sn]: deviceChannels, ...otherDevices } = chosenChannels;
  const { [field]: _, ...otherChannels } = deviceChannels ?? {};
  const channels = channel ? { ...otherChannels, [field]: channel } : otherChannels;
  return Object.keys(channels).length ? { ...otherDevices, [sn]: channels } : otherDevices;
};

/** Whether the device has these channels and powers. */
const hasRadios = async (network: NetworkRecord, { sn, channel2g, power2g, channel5g, power5g }: DeviceRadios) => {
  const { channel24, txpower24, channel5, txpower5 } = await readRadios(network, sn);
  const changes = [
    { wantedValue: channel2g, currentValue: channel24 },
    { wantedValue: power2g, currentValue: txpower24 },
    { wantedValue: channel5g, currentValue: channel5 },
    { wantedValue: power5g, currentValue: txpower5 },
  ].filter(({ wantedValue }) => wantedValue);
  // Some models don't report their radios.
  if (changes.some(({ currentValue }) => !currentValue)) throw new Error();
  return changes.every(({ wantedValue, currentValue }) => wantedValue === currentValue);
};

/** Writes only what the user has changed: another user may have changed the rest meanwhile. */
export const setRadios = (network: NetworkRecord, radioList: DeviceRadios[]): Promise<void> =>
  changeAtCloud(
    network,
    () => _saveRadioChannelPower(network, { radioList }),
    async () => {
      for (const radios of radioList) if (!(await hasRadios(network, radios))) return false;
      return true;
    },
  );

export const saveChannels = (network: NetworkRecord, chosenChannels: ChosenChannels): Promise<void> =>
  setRadios(
    network,
    Object.entries(chosenChannels).map(([sn, channels]) => ({ sn, ...channels })),
  );
