import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { makeChange } from '#/core/changes/writeAndVerify';
import { I18n } from '#/core/text/I18n';
import { type Radios, readRadios } from '#/features/devDetail';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { atDevice } from '#/model/onSite/deviceSession';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { Host, Sid } from '#/services/device/deviceCommand';
import { kestroDevRadioSet, type RadioSettings } from '#/services/device/radio';
import { setRadios } from './saveChannels';

type DeviceOfNetwork = { network: NetworkRecord; item: DeviceRecord };

/**
 * Sets the channel and power of a device's radios at the device itself, not through the cloud. If the answer is lost,
 * it reads whether they are set.
 */
const saveOnSite = (target: DeviceOfNetwork, changes: Partial<Radios>) => {
  const settings: RadioSettings = {
    type: '2.4G',
    channel: changes.channel24,
    txpower: changes.txpower24,
    type5g: '5G',
    channel5g: changes.channel5,
    txpower5g: changes.txpower5,
  };
  const set = async (host: Host, sid: Sid) => {
    const hasRadios = await ensureSuccess(kestroDevRadioSet(host, sid, settings));
    if (!hasRadios) throw new Error(I18n.t('utils.deviceRefused'));
  };
  const isSet = async () => {
    const read = (host: Host, sid: Sid) => readRadios(target.network, target.item.serialNumber, { host, sid });
    const currentRadios = await atDevice(target, read, true);
    return Object.entries(changes).every(([field, value]) => currentRadios[field as keyof Radios] === value);
  };
  return makeChange(() => atDevice(target, set, true), isSet);
};

/** Sets a device's radios. `changes`: only what the user changes, as another user may have changed the rest. */
export const saveRadio = (target: DeviceOfNetwork, fromNimbo: boolean, changes: Partial<Radios>): Promise<void> => {
  if (!fromNimbo) return saveOnSite(target, changes);
  const { channel24: channel2g, txpower24: power2g, channel5: channel5g, txpower5: power5g } = changes;
  return setRadios(target.network, [{ sn: target.item.serialNumber, channel2g, power2g, channel5g, power5g }]);
};
