import { Text } from 'react-native';
import { DeviceRow } from '#/components/device/DeviceRow';
import { Phrase } from '#/components/screen/Phrase';
import { StatusBadge } from '#/components/screen/StatusBadge';
import { isGivenName, transformDeviceInfo } from '#/core/helpers/deviceInfo';
import { plainModel, productTypes, WIRELESS_ROUTER_GATEWAY_MODEL } from '#/core/productTypes';
import { I18n } from '#/core/text/I18n';
import { getCommonType } from '#/model/catalog/deviceKinds';
import type { BridgeLink } from '#/model/devices/bridgeQuality';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';

/** `link`: the device's wireless link, if it has one. */
type Props = {
  device: DeviceRecord;
  link?: Partial<BridgeLink>;
  fromNimbo: boolean;
  isUpdating: boolean;
  onPress: () => void;
};

const modes: Record<string, string | undefined> = {
  ROUTER: 'devDetail.routerMode',
  AC: 'devDetail.controllerMode',
  AP: 'devDetail.apMode',
  wirelessBridge: 'devDetail.bridgeMode',
};

/** Returns the device's mode, unless it is the usual one of its type. */
const modeOf = ({ devMode, productType }: DeviceRecord) => {
  const key = devMode === productTypes.get(productType)?.mode ? undefined : modes[devMode];
  return key && I18n.t(key);
};

const countsClients = ({ commonType, productType, productClass }: DeviceRecord) =>
  productType !== 'WIM' &&
  (['AP', 'QO'].includes(commonType ?? getCommonType(productType)) || productClass === WIRELESS_ROUTER_GATEWAY_MODEL);

/**
 * A row for a device in the list: its name, model and mode, and while it is online, its clients and channels. Devices
 * with a wireless link also show how good that is.
 */
export function DeviceLine({ device, link, fromNimbo, isUpdating, onPress }: Props) {
  const t = I18n.t;
  const { productName, deviceTypeName, online, staNumT, channelNum } = transformDeviceInfo(device, fromNimbo);
  const quality = online === 'ON' ? link?.bridgeQuality : undefined;
  const model = plainModel(deviceTypeName);
  const name = `${device.aliasName || device.hostName || ''}`;
  const hasOwnName = isGivenName(name) && name !== model;
  const join = (words: (string | false | undefined)[]) => words.filter(Boolean).join(' · ');
  return (
    <DeviceRow
      device={device}
      isUpdating={isUpdating}
      badge={device.isDirect ? <StatusBadge tone="primary" text={t('device.nativeConnection')} /> : undefined}
      notes={[
        join([productName, model, modeOf(device), !hasOwnName && device.serialNumber]),
        online === 'ON'
          ? join([
              countsClients(device) && staNumT !== undefined && t('netInfo.clientCount', { count: staNumT }),
              channelNum && `${t('netInfo.channel')} ${channelNum.replaceAll(',', ', ')}`,
            ])
          : // Keeps the room: the device may come back at any moment.
            countsClients(device) && '–',
        // Keeps the room here, too: the quality is read later.
        (link?.bridgeQuality || device.devMode === 'wirelessBridge') && (
          <Text>
            <Phrase
              text="devDetail.link"
              params={{ quality: quality?.name ?? '–' }}
              marks={{ quality: { color: quality?.color } }}
            />
          </Text>
        ),
      ]}
      onPress={onPress}
    />
  );
}
