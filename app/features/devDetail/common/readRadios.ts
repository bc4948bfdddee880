import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { _getRadioChannelPower } from '#/services/cloud/networkSettings';
import { withTenant } from '#/services/cloud/tenants';
import type { Host, Sid } from '#/services/device/deviceCommand';
import { kestroDevRadioGet } from '#/services/device/radio';

/** Channel and transmit power of the 2.4 GHz and the 5 GHz radio; empty if unknown. */
export type Radios = Record<'channel24' | 'txpower24' | 'channel5' | 'txpower5', string>;

type Radio = { channel?: number | string; power?: number | string };

const radiosOf = (low?: Radio, high?: Radio): Radios => ({
  channel24: `${low?.channel ?? ''}`,
  txpower24: `${low?.power ?? ''}`,
  channel5: `${high?.channel ?? ''}`,
  txpower5: `${high?.power ?? ''}`,
});

/** If the cloud lists more, they can't be told apart. */
const MAX_RADIOS = 3;

/** Reads the radios through the cloud, or with `session` from the device itself. Throws with a text for the user. */
export const readRadios = async (network: NetworkRecord, sn: string, session?: { host: Host; sid: Sid }) => {
  if (session) {
    const { radioList = [] } = await kestroDevRadioGet(session.host, session.sid, undefined, true);
    const [low, high] = radioList.map(({ channel, txpower }) => ({ channel, power: txpower }));
    return radiosOf(low, high);
  }
  const list = await withTenant(network, () => _getRadioChannelPower(network, sn));
  const [low, high] = [1, 2].map((id) => {
    const found = list.length <= MAX_RADIOS ? list.findLast(({ radioId }) => Number(radioId) === id) : undefined;
    return found && { channel: found.channel, power: found.transmitPower };
  });
  return radiosOf(low, high);
};
