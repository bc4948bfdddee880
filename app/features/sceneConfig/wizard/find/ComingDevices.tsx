import { StyleSheet, Text, View } from 'react-native';
import { DeviceRow } from '#/components/device/DeviceRow';
import { Button } from '#/components/kit/Button';
import { Rows } from '#/components/screen/Rows';
import { StatusBadge } from '#/components/screen/StatusBadge';
import { space, type } from '#/components/theme';
import { macText } from '#/core/helpers/mac';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { isOnlineNow } from '#/model/devices/isOnlineNow';

const words = (key: string) => I18n.t(`topoFind.${key}`);

type RowProps = { device: DeviceRecord; isWaiting: boolean };

const OnlineBadge = ({ device, isWaiting }: RowProps) => {
  if (isOnlineNow(device)) return <StatusBadge text={words('successOnline')} tone="success" />;
  if (isWaiting) return <StatusBadge text={words('waitOnline')} tone="neutral" />;
  return <StatusBadge text={words('stillOffline')} tone="danger" />;
};

const ComingDevice = ({ device, isWaiting }: RowProps) => {
  const { productClass, mac, serialNumber } = device;
  return (
    <DeviceRow
      device={{ productClass }}
      name={productClass || serialNumber}
      badge={<OnlineBadge device={device} isWaiting={isWaiting} />}
      notes={[mac && labelled('MAC', macText(mac)), labelled('SN', serialNumber)]}
    />
  );
};

type Props = { devices: DeviceRecord[]; isWaiting: boolean; isBusy: boolean; onRemove: (device: DeviceRecord) => void };

/**
 * Lists the offline devices, and then the online ones. Once the waiting is over, the user can remove offline devices
 * from the network.
 */
export function ComingDevices({ devices, isWaiting, isBusy, onRemove }: Props) {
  const onlineDevices = devices.filter(isOnlineNow);
  const offlineDevices = devices.filter((device) => !isOnlineNow(device));
  return (
    <>
      {offlineDevices.length ? (
        <Rows>
          {offlineDevices.map((device) => (
            <View key={device.serialNumber}>
              <ComingDevice device={device} isWaiting={isWaiting} />
              {isWaiting ? null : (
                <View style={styles.advice}>
                  <Text style={type.text}>{words('suggestionText1')}</Text>
                  <Button disabled={isBusy} onPress={() => onRemove(device)}>
                    {words('remove')}
                  </Button>
                </View>
              )}
            </View>
          ))}
        </Rows>
      ) : null}
      {onlineDevices.length ? (
        <Rows title={words('hasOnline')}>
          {onlineDevices.map((device) => (
            <ComingDevice key={device.serialNumber} device={device} isWaiting={isWaiting} />
          ))}
        </Rows>
      ) : null}
    </>
  );
}

const styles = StyleSheet.create({
  advice: { gap: space.m, paddingHorizontal: space.l, paddingBottom: space.l },
});
