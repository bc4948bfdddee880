import { useRef } from 'react';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import type { DeviceDisplayInfo } from '#/core/helpers/deviceInfo';
import { navigate } from '#/core/navigation';
import { reasonOf } from '#/core/reasonOf';
import { I18n } from '#/core/text/I18n';
import { queryClient, useRead } from '#/core/useRead';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { atDevice } from '#/model/onSite/deviceSession';
import type { NetworkTarget } from '#/model/store/NetworkTarget';
import { cloudGetRepeaterStatus } from '#/services/cloud/deviceState';
import { withTenant } from '#/services/cloud/tenants';
import { hasSessionEnded } from '#/services/device/DeviceError';
import type { Host, Sid } from '#/services/device/deviceCommand';
import { getKestroRepeaterStatus } from '#/services/device/repeater';
import { RadioLines } from '../common/RadioRows';
import { type Radios, readRadios } from '../common/readRadios';
import { deviceKey, useDevice } from '../common/useDevice';
import { getNoiseChannelUtil } from './noiseChannelUtil';

type DeviceOfNetwork = NetworkTarget & { item: DeviceRecord };

type Props = DeviceOfNetwork & {
  deviceInfo: Pick<DeviceDisplayInfo, 'devType' | 'online'>;
  isSwitch?: boolean;
};

/** `unableSetType`: the radio that connects a bridge to the network. Its channel can't be set. */
type RadioState = Partial<Radios> & { unableSetType?: string };

type Status = { code: number; data?: unknown };

/** Returns the radio that connects a bridge to the network, or ''. */
const uplinkRadioOf = ({ code, data }: Status) => {
  const { repeater } = (code === 0 ? (data ?? {}) : {}) as { repeater?: { radio?: unknown } };
  return `${repeater?.radio ?? ''}`;
};

/**
 * Reads channel and power of a device's radios, through the cloud (`fromNimbo`) or from the device itself. For a
 * bridge, also which radio connects it to the network. `mayAsk`: whether the user may be asked for the device's
 * password; by default only for a gateway's.
 */
const readState = async ({ network, fromNimbo, item }: DeviceOfNetwork, mayAsk?: boolean): Promise<RadioState> => {
  const { serialNumber: sn, productType, devMode } = item;
  const isBridge = productType === 'WIM' && devMode === 'wirelessBridge';
  if (fromNimbo) {
    const radios = await readRadios(network, sn);
    const status = isBridge && (await withTenant(network, () => cloudGetRepeaterStatus(sn)));
    return { ...radios, unableSetType: status ? uplinkRadioOf(status) : '' };
  }
  const work = async (host: Host, sid: Sid) => {
    const radios = await readRadios(network, sn, { host, sid });
    const status = isBridge && (await getKestroRepeaterStatus(host, sid));
    return { ...radios, unableSetType: status ? uplinkRadioOf(status) : '' };
  };
  return atDevice({ network, item }, work, mayAsk);
};

type UnreadProps = { error: unknown; isOnSite: boolean; onPress: () => void };

/**
 * A row that says why the radios can't be read. If the device needs a password, a press asks for it, else it tries
 * again.
 */
function UnreadRadios({ error, isOnSite, onPress }: UnreadProps) {
  const t = I18n.t;
  const isLocked = isOnSite && hasSessionEnded(error);
  return (
    <Rows title={t('devDetail.radios')}>
      <Row
        title={t(isLocked ? 'devDetail.ownPassword' : 'components.couldNotRead')}
        note={isLocked ? undefined : reasonOf(error)}
        value={t(isLocked ? 'devDetailIntl.enterPassword' : 'common.retry')}
        onPress={onPress}
      />
    </Rows>
  );
}

/**
 * Reads and shows channel and power of the radios of a device that is online. A press opens their settings. If they
 * can't be read, says why. `device.fromNimbo`: through the cloud, not on site.
 */
function OnlineRadios(device: DeviceOfNetwork) {
  const key = [...deviceKey(device), 'radioBlock'];
  // Undefined: only a gateway's password is asked for. After a press, any device's is.
  const mayAsk = useRef<boolean>(undefined);
  const { data, error, refetch } = useRead(key, () => readState(device, mayAsk.current));
  const { data: currentDevice = device.item } = useDevice(device);
  const { channel24 = '', txpower24 = '', channel5 = '', txpower5 = '', unableSetType } = data ?? {};
  /** Reads the radios again, and may ask for the device's password. */
  const readAgain = async () => {
    mayAsk.current = true;
    await refetch();
    mayAsk.current = undefined;
  };
  /** Opens the settings of the radios, which hand back what the user has set there. */
  const open = () =>
    navigate('RadioChannelSet', {
      ...device,
      parentState: {
        channel24,
        txpower24,
        channel5,
        txpower5,
        unableSetType,
        // Only known on site (not `fromNimbo`).
        ...(device.fromNimbo ? {} : getNoiseChannelUtil(currentDevice)),
      },
      parentRefresh: (...[newChannel24, newPower24, newChannel5, newPower5]) =>
        queryClient.setQueryData<RadioState>(key, {
          channel24: newChannel24,
          txpower24: newPower24,
          channel5: newChannel5,
          txpower5: newPower5,
          unableSetType,
        }),
    });
  if (error && !data)
    return <UnreadRadios error={error} isOnSite={!device.fromNimbo} onPress={() => void readAgain()} />;
  return <RadioLines radios={data} onPress={open} />;
}

/**
 * Shows channel and power of a wireless device's radios; a press opens their settings. If the device is offline, both
 * are empty. Devices without Wi-Fi show nothing.
 */
export function DevDetailRadio({ deviceInfo, isSwitch = false, network, fromNimbo, item }: Props) {
  // The models of routers (KOV), managed switches (TAZ) and gateways (VUX) have no Wi-Fi.
  const isWired = isSwitch || /KOV|TAZ/.test(item.productClass ?? '') || deviceInfo.devType.includes('VUX');
  if (isWired) return null;
  return deviceInfo.online === 'ON' ? <OnlineRadios {...{ network, fromNimbo, item }} /> : <RadioLines />;
}
