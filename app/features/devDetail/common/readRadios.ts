import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { _getRadioChannelPower } from '#/services/cloud/networkSettings';
import { withTenant } from '#/services/cloud/tenants';
import type { Host, Sid } from '#/services/device/deviceCommand';
import { kestroDevRadioGet } from '#/services/device/radio';

/** Channel and transmit power of the 2.4 GHz and the 5 GHz radio; empty if unknown. */
export type Radios = Record<'channel24' | 'txpower24' | 'channel5' | 'txpower5', string>;

type Radio = { channel?: number | string; power?: number | string };

const radiosOf = (radio24?: Radio, radio5?: Radio): Radios => ({
  channel24: `${radio24?.channel ?? ''}`,
  txpower24: `${radio24?.power ?? ''}`,
  channel5: `${radio5?.channel ?? ''}`,
  txpower5: `${radio5?.power ?? ''}`,
});

/** If the cloud lists more, they can't be told apart. */
const MAX_RADIOS = 3;

/** Reads the radios through the cloud, or with `session` from the device itself. Throws with a text for the user. */
export const readRadios = async (network: NetworkRecord, sn: string, session?: { host: Host; sid: Sid }) => {
  if (session) {
    const { radioList = [] } = await kestroDevRadioGet(session.host, session.sid, undefined, true);
    const [radio24, radio5] = radioList.map(({ channel, txpower }) => ({ channel, power: txpower }));
    return radiosOf(radio24, radio5);
  }
  const list = await withTenant(network, () => _getRadioChannelPower(network, sn));
  const radioWith = (id: number): Radio | undefined => {
    const entry = list.length <= MAX_RADIOS ? list.findLast(({ radioId }) => Number(radioId) === id) : undefined;
    return entry && { channel: entry.channel, power: entry.transmitPower };
  };
  return radiosOf(radioWith(1), radioWith(2));
};
