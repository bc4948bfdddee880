import type { ReactNode } from 'react';
import { Image, StyleSheet, Text, View } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { transformDeviceInfo } from '#/core/helpers/deviceInfo';
import { I18n } from '#/core/text/I18n';
import { modelsByType } from '#/model/catalog/models';
import { deviceTypeImg } from '#/model/catalog/productCatalog';
import { isRestarting } from '#/model/devices/sentAway';
import { FieldContext } from '../screen/fieldContext';
import { Row, type RowProps } from '../screen/Row';
import { StatusBadge } from '../screen/StatusBadge';
import { radius, space, type } from '../theme';

type Props = Pick<
  RowProps,
  'right' | 'control' | 'onPress' | 'arrow' | 'unfolded' | 'chosen' | 'several' | 'disabled'
> & {
  /** A device record from any source. Its state is shown if it has one. */
  device: object;
  /** The device installs firmware. If it is offline, that is the reason. */
  isUpdating?: boolean;
  /** In place of the device's own name. */
  name?: string;
  /** Beside the name. */
  badge?: ReactNode;
  /** Lines under the name. Empty ones are left out, and those that repeat it: a device without a name shows its model. */
  notes?: ReactNode[];
};

/** Some sources name only a product type: its first model is shown. */
const pictureOf = (model: string) => {
  const models: Record<string, readonly string[] | undefined> = modelsByType;
  return deviceTypeImg(models[model.toUpperCase()]?.[0] ?? model);
};

const offlineStates = {
  restarting: { text: 'devDetail.restarting', tone: 'primary', color: Colors.primary5 },
  updating: { text: 'projectV2.updating', tone: 'primary', color: Colors.primary5 },
  missing: { text: 'common.offline', tone: 'danger', color: Colors.danger5 },
} as const;

const offlineStateOf = (device: object, isUpdating?: boolean) => {
  if (isRestarting(device)) return offlineStates.restarting;
  return isUpdating ? offlineStates.updating : offlineStates.missing;
};

/**
 * Shows a device with its picture, name and state as a row of a list. Most devices are online, so only offline ones say
 * their state in words.
 */
export function DeviceRow({ device, isUpdating, name, badge, notes = [], control, ...row }: Props) {
  const { deviceTypeName, devname, online } = transformDeviceInfo(device);
  const title = name ?? devname;
  const hasState = 'onlineStatus' in device || 'status' in device;
  const offlineState = online === 'ON' ? undefined : offlineStateOf(device, isUpdating);
  return (
    <Row
      {...row}
      control={control ? <FieldContext.Provider value={{ label: title }}>{control}</FieldContext.Provider> : undefined}
      title={
        <View style={styles.device}>
          <View>
            <Image source={pictureOf(deviceTypeName)} resizeMode="contain" style={styles.picture} />
            {hasState ? (
              <View style={[styles.state, { backgroundColor: offlineState?.color ?? Colors.success5 }]} />
            ) : null}
          </View>
          <View style={styles.lines}>
            <View style={styles.head}>
              <Text style={styles.name}>{title}</Text>
              {hasState && offlineState ? (
                <StatusBadge text={I18n.t(offlineState.text)} tone={offlineState.tone} />
              ) : null}
              {badge}
            </View>
            {notes.map((note, index) =>
              note && note !== title ? (
                // biome-ignore lint/suspicious/noArrayIndexKey: a line keeps its place
                <Text key={index} style={type.note}>
                  {note}
                </Text>
              ) : null,
            )}
          </View>
        </View>
      }
    />
  );
}

const styles = StyleSheet.create({
  device: { flexDirection: 'row', alignItems: 'center', gap: space.m },
  picture: { width: 44, height: 44 },
  state: {
    position: 'absolute',
    right: 0,
    bottom: 0,
    width: 13,
    height: 13,
    borderWidth: 2,
    borderRadius: radius.full,
    borderColor: Colors.bg3,
  },
  lines: { flex: 1, minWidth: 0, gap: 1 },
  // A long name has the whole width, and its badges stand below it.
  head: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: space.s, rowGap: 2 },
  name: { ...type.name, flexShrink: 1, maxWidth: '100%' },
});
