import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { _saveRadioChannelPower } from '#/services/cloud/networkSettings';
import { withTenant } from '#/services/cloud/tenants';

export const fields = ['channel2g', 'channel5g'] as const;

/** The channels that the user has chosen, by the serial numbers of the access points. */
export type ChosenChannels = Record<string, { [Field in (typeof fields)[number]]?: string }>;

/** Sets these alone: all others may have been changed since the user has seen them. */
export const saveChannels = (network: NetworkRecord, chosen: ChosenChannels) => {
  const radioList = Object.entries(chosen).map(([sn, channels]) => ({ sn, ...channels }));
  return withTenant(network, () => _saveRadioChannelPower(network, { radioList }));
};
