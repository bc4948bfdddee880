import type { DeviceDisplayInfo } from '#/core/helpers/deviceInfo';
import { navigate } from '#/core/navigation';
import { queryClient, useRead } from '#/core/useRead';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { atDevice } from '#/model/onSite/deviceSession';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { cloudGetRepeaterStatus } from '#/services/cloud/deviceState';
import { withTenant } from '#/services/cloud/tenants';
import { getKestroRepeaterStatus } from '#/services/device/repeater';
import { RadioLines } from '../common/RadioRows';
import { type Radios, readRadios } from '../common/readRadios';
import { deviceKey, useDevice } from '../common/useDevice';
import { getNoiseChannelUtil } from './noiseChannelUtil';

type Device = { network: NetworkRecord; fromNimbo: boolean; item: DeviceRecord };

type Props = Device & {
  deviceInfo: Pick<DeviceDisplayInfo, 'devType' | 'online'>;
  isSwitch?: boolean;
};

/** `unableSetType`: the radio that carries a bridge's own way to the network. Its channel is not its own to choose. */
type Known = Partial<Radios> & { unableSetType?: string };

type Status = { code: number; data?: unknown };

const uplinkRadio = ({ code, data }: Status) => {
  const { repeater } = (code === 0 ? (data ?? {}) : {}) as { repeater?: { radio?: unknown } };
  return `${repeater?.radio ?? ''}`;
};

const read = async ({ network, fromNimbo, item }: Device): Promise<Known> => {
  const { serialNumber: sn, productType, devMode } = item;
  const isBridge = productType === 'WIM' && devMode === 'wirelessBridge';
  if (fromNimbo) {
    const radios = await readRadios(network, sn);
    const status = isBridge && (await withTenant(network, () => cloudGetRepeaterStatus(sn)));
    return { ...radios, unableSetType: status ? uplinkRadio(status) : '' };
  }
  return atDevice({ network, item }, async (host, sid) => {
    const radios = await readRadios(network, sn, { host, sid });
    const status = isBridge && (await getKestroRepeaterStatus(host, sid));
    return { ...radios, unableSetType: status ? uplinkRadio(status) : '' };
  });
};

function Lines(device: Device) {
  const key = [...deviceKey(device), 'radioBlock'];
  const { data, error } = useRead(key, () => read(device));
  const { data: present = device.item } = useDevice(device);
  const { channel24 = '', txpower24 = '', channel5 = '', txpower5 = '', unableSetType } = data ?? {};
  const open = () =>
    navigate('RadioChannelSet', {
      ...device,
      parentState: {
        ...{ channel24, txpower24, channel5, txpower5, unableSetType },
        ...(device.fromNimbo ? {} : getNoiseChannelUtil(present)),
      },
      parentRefresh: (...[low, lowPower, high, highPower]) =>
        queryClient.setQueryData<Known>(key, {
          ...{ channel24: low, txpower24: lowPower, channel5: high, txpower5: highPower },
          unableSetType,
        }),
    });
  return <RadioLines radios={data ?? (error ? {} : undefined)} onPress={open} />;
}

/** Channel and power of a wireless device's radios, and the way to set them. */
export function DevDetailRadio({ deviceInfo, isSwitch = false, network, fromNimbo, item }: Props) {
  const isWired = isSwitch || /KOV|TAZ/.test(item.productClass ?? '') || deviceInfo.devType.includes('VUX');
  if (isWired) return null;
  return deviceInfo.online === 'ON' ? <Lines {...{ network, fromNimbo, item }} /> : <RadioLines />;
}
