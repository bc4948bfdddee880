/*
 * Shows a sheet for the device in `clickDev`, with its addresses and, for a switch or gateway, a
 * drawing of its ports. `Ports` reads these through `readPorts`, which returns either `slots` or
 * `ports`, and the presence of `slots` decides which front is drawn. The sheet holds no open state
 * of its own: the parent opens it by setting `clickDev` and has to clear that in `onClose`.
 */
import { Image, ScrollView, StyleSheet, Text, View } from 'react-native';
import { Button } from '#/components/kit/Button';
import { ModalSheet } from '#/components/overlay/ModalSheet';
import { SheetHead } from '#/components/overlay/SheetHead';
import { Reading } from '#/components/screen/Reading';
import { Skeleton } from '#/components/screen/Skeleton';
import { space, type } from '#/components/theme';
import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { Colors } from '#/core/constants/Colors';
import { macText } from '#/core/helpers/mac';
import { I18n } from '#/core/text/I18n';
import { labelled, sentences } from '#/core/text/phrases';
import { useRead } from '#/core/useRead';
import { deviceTypeImg } from '#/model/catalog/productCatalog';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { demandDone } from '#/model/scene/smart/asking';
import { getSwDevPanel } from '#/model/scene/smart/switchPanels';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { BusinessAbnormality } from '#/services/cloud/businessMap';
import { type GatewayPort, getGwPortStatus } from '#/services/cloud/sceneProbe';
import { callInTenant } from '#/services/cloud/tenants';
import type { MapDevice } from './businessMap';
import { GatewayFront, type Slots, SwitchFront } from './DevicePorts';

const words = (key: string, params?: object) => I18n.t(`SmartSceneBusinessTopo.${key}`, params);

/** The ports of a switch, in slots, or those of a gateway. */
type DevicePorts = { slots?: Slots; ports?: GatewayPort[] };

/**
 * Fills only one of the two fields. Whatever is not a switch is asked as a gateway, so callers
 * must let no other type through. `BusinessPortPanel` checks this before it draws `Ports`.
 */
const readPorts = async (network: NetworkRecord, device: MapDevice): Promise<DevicePorts> => {
  const { commonType, serialNumber = '' } = device;
  if (commonType === 'SWITCH') {
    // The cast only satisfies the type checker. At run time, `getSwDevPanel` gets the map's device
    // with just the fields it has there.
    const panel = await getSwDevPanel(device as DeviceRecord, network);
    // `Ports` knows a switch by this field. An empty array still counts as one, since it is
    // truthy.
    return { slots: demandDone(panel).loqPortsList };
  }
  // The request is wrapped in a function, so that `callInTenant` starts it rather than this line.
  const { data } = await ensureSuccess(callInTenant(network, () => getGwPortStatus(serialNumber)));
  // The outer `data` belongs to the reply, the inner one holds the ports. If either is missing,
  // `ports` is undefined and the gateway is drawn with an empty list.
  return { ports: data?.data };
};

type PortsProps = { network: NetworkRecord; device: MapDevice; vlan?: number };

/** Draws the ports of a switch or gateway, and marks those in the VLAN. */
function Ports({ network, device, vlan }: PortsProps) {
  const { serialNumber = '', productClass, portList } = device;
  // The serial number is in the key, so that devices don't share a reading. The VLAN is not,
  // because `readPorts` doesn't use it: it only appears in the heading, and the marked ports come
  // from the device's `portList`.
  const query = useRead(['device on the map', serialNumber], () => readPorts(network, device));
  return (
    <View style={styles.ports}>
      {vlan ? <Text style={type.label}>{words('portsIn', { vlan })}</Text> : null}
      <Reading query={query} loading={<Skeleton kind="block" bare />}>
        {({ slots, ports }) =>
          slots ? (
            <SwitchFront slots={slots} members={portList} />
          ) : (
            <GatewayFront ports={ports ?? []} productClass={productClass} members={portList} />
          )
        }
      </Reading>
    </View>
  );
}

/**
 * An empty or missing value becomes '--', so a line never stands without one.
 */
const Detail = ({ label, value }: { label: string; value?: string }) => (
  <Text style={type.text}>{labelled(label, value || '--')}</Text>
);

type Props = {
  network: NetworkRecord;
  /** The device to show. Undefined while the sheet is closed. */
  clickDev?: MapDevice;
  /**
   * The VLAN named above the ports. Undefined or 0 leaves that heading out.
   */
  pressedVlan?: number;
  /** With "lookWarn", the user wants to see the device's faults. */
  onClose: (why?: 'lookWarn', faults?: BusinessAbnormality[]) => void;
};

/**
 * Opens a sheet about a device that the user has pressed on the map: its addresses, and which of its ports are in the
 * VLAN. If it has faults, a button closes the sheet, and `onClose` is told to show them.
 */
export function BusinessPortPanel({ network, clickDev, pressedVlan, onClose }: Props) {
  // This also runs while the sheet is closed, hence the empty object. The button for faults
  // depends on `abnormalList` being there, not on its length, so a device without faults has to
  // come without the list.
  const { productClass = '', commonType, abnormalList, serialNumber, mac, localIp } = clickDev ?? {};
  // Serves both as the visible heading and as the sheet's label. A device of the class 'UNKNOWN'
  // gets a text of its own, so that this word is not shown to the user.
  const title = productClass === 'UNKNOWN' ? words('virualDev') : sentences(productClass, words('detail'));
  return (
    <ModalSheet isOpen={!!clickDev} position="bottom" label={title} onDismiss={() => onClose()} style={styles.sheet}>
      {(close) => (
        <>
          <SheetHead
            title={title}
            onClose={close}
            right={
              abnormalList ? (
                <Button
                  type="text"
                  size="middle"
                  style={styles.link}
                  textStyle={styles.wrong}
                  onPress={() => onClose('lookWarn', abnormalList)}
                >
                  {words('lookWarn')}
                </Button>
              ) : undefined
            }
          />
          <ScrollView contentContainerStyle={styles.content}>
            <View style={styles.device}>
              <Image source={deviceTypeImg(productClass)} resizeMode="contain" style={styles.picture} />
              <View>
                <Detail label={words('mac')} value={mac && macText(mac)} />
                <Detail label={words('sn')} value={serialNumber} />
                <Detail label={words('manageIp')} value={localIp} />
              </View>
            </View>
            {clickDev && (commonType === 'SWITCH' || commonType === 'GATEWAY') ? (
              <Ports network={network} device={clickDev} vlan={pressedVlan} />
            ) : null}
          </ScrollView>
        </>
      )}
    </ModalSheet>
  );
}

/**
 * The sheet's height is fixed, so a device with many ports scrolls below the heading instead of
 * making the sheet taller.
 */
const styles = StyleSheet.create({
  sheet: { height: 400 },
  link: { width: 'auto' },
  wrong: { color: Colors.danger5 },
  content: { gap: space.l, paddingHorizontal: space.l, paddingBottom: space.l },
  device: { flexDirection: 'row', alignItems: 'center', gap: space.m },
  picture: { width: 50, height: 50 },
  ports: { gap: space.s },
});
