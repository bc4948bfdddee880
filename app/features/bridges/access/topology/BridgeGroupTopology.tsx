import { Image, StyleSheet, Text, View } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { Press } from '#/components/kit/Press';
import { usePageWidth } from '#/components/pageWidth';
import { Card } from '#/components/screen/Card';
import { SignalBars } from '#/components/screen/SignalBars';
import { roomFor } from '#/components/textWidth';
import { radius, space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { macText } from '#/core/helpers/mac';
import { I18n, withUnit } from '#/core/text/I18n';
import { deviceTypeImg } from '#/model/catalog/productCatalog';
import type { WdsPairDevice } from '#/services/device/bridges/bridgeRecords';
import { getApInfo, getPykDeviceHostName } from '../bridgeNames';
import { missingEnd } from './BridgeFace';
import { OtherEndMissing } from './BridgePairTopology';
import { getConnectTime } from './figures';
import { LINES_WIDTH, Links } from './Links';
import { shownQuality } from './quality';

type Open<T> = (device: T) => void;
type Props<T> = {
  groupList: T[];
  /** If one end is missing: the user has restarted it. */
  isRestarting?: boolean;
  gotoDetail?: Open<T>;
  lookCamera?: Open<T>;
};

const NEAR_WIDTH = 128;
const NEAR_PADDING = space.xs + 1;

const WIDTH_BESIDE_FAR_NAMES = 2 * (space.l + space.l) + NEAR_WIDTH + LINES_WIDTH + 2 * (space.s + 1);

/** Some fonts are wider than `roomFor` expects. */
const FONT_RESERVE = 1.25;

/** Makes the letters smaller if a word would break otherwise. */
const nameStyle = (name: string, room: number) =>
  roomFor(name, type.label) * FONT_RESERVE > room ? styles.smallName : type.label;

/**
 * Shows the wireless bridge at the video recorder, with its address. A press opens its page. Without `device`, that end
 * is missing.
 */
function NearEnd<T extends WdsPairDevice>({ device, gotoDetail }: { device?: T; gotoDetail?: Open<T> }) {
  const name = device ? getPykDeviceHostName(device) : I18n.t('netBridgeMng.videoSide');
  const content = (
    <>
      {device ? (
        <Image source={deviceTypeImg(device.dev_type)} resizeMode="contain" style={styles.picture} />
      ) : (
        <Iconfont name="weizhi1" size={44} color={Colors.text3} />
      )}
      <Text numberOfLines={3} style={[nameStyle(name, NEAR_WIDTH - 2 * NEAR_PADDING), styles.nearName]}>
        {name}
      </Text>
      <Text style={styles.address}>{device?.userIp || '-'}</Text>
      <Text style={styles.address}>{device?.mac ? macText(device.mac) : '-'}</Text>
    </>
  );
  if (!device || !gotoDetail) return <View style={styles.near}>{content}</View>;
  return (
    <View>
      <Text style={styles.callout}>{I18n.t('netBridgeMng.clickInstallSingleNetworkBridge')}</Text>
      <Press onPress={() => gotoDetail(device)} style={[styles.near, styles.box]}>
        {content}
      </Press>
    </View>
  );
}

type FarProps<T> = Pick<Props<T>, 'gotoDetail' | 'lookCamera'> & { device: T; isLinked: boolean };

/**
 * Shows a wireless bridge at the cameras, with the quality, duration and speed of its radio link. A press opens its
 * page; a button below leads to its cameras.
 */
function FarEnd<T extends WdsPairDevice>({ device, isLinked, gotoDetail, lookCamera }: FarProps<T>) {
  const { level, name } = shownQuality(device.linkQuality);
  const deviceName = getPykDeviceHostName(device);
  const room = usePageWidth() - WIDTH_BESIDE_FAR_NAMES;
  const { value, unit } = getConnectTime(Number(device.connectTime) || 0);
  return (
    <View style={styles.box}>
      <Press onPress={() => gotoDetail?.(device)} disabled={!gotoDetail} style={styles.far}>
        <Text numberOfLines={3} style={nameStyle(deviceName, room)}>
          {deviceName}
        </Text>
        <View style={styles.quality}>
          {isLinked ? <SignalBars level={level} size={16} /> : null}
          <Text style={type.note}>{isLinked ? name : '-'}</Text>
        </View>
        {isLinked ? (
          <View style={styles.figures}>
            <View style={styles.figure}>
              <Iconfont name="clock" size={14} color={Colors.text3} />
              <Text style={type.note}>
                <Text style={styles.number}>{value}</Text>
                {`\u00a0${unit}`}
              </Text>
            </View>
            <View style={styles.figure}>
              <Iconfont name="cesu_new" size={14} color={Colors.text3} />
              <Text style={type.note}>{withUnit(Number(device.tx_speed) || 0, 'Mbps')}</Text>
            </View>
          </View>
        ) : null}
      </Press>
      {lookCamera ? (
        <Press onPress={() => lookCamera(device)} style={styles.cameras}>
          <Iconfont name="camera1" size={18} color={Colors.primary5} />
          <Text style={styles.link}>{I18n.t('ipc.cameras')}</Text>
        </Press>
      ) : null}
    </View>
  );
}

/**
 * Draws one group of linked wireless bridges: the one at the video recorder, and a line to each at the cameras, whose
 * colour shows the quality of the link.
 */
export function BridgeGroupTopology<T extends WdsPairDevice>({ groupList, isRestarting, ...actions }: Props<T>) {
  const recorderBridge = getApInfo(groupList);
  const cameraBridges = groupList.filter((device) => device !== recorderBridge);
  const colourOfNoLink = missingEnd(isRestarting).colour;
  return (
    <Card>
      <Links
        near={<NearEnd device={recorderBridge} gotoDetail={actions.gotoDetail} />}
        far={
          cameraBridges.length
            ? cameraBridges.map((device) => ({
                key: device.sn,
                colour: recorderBridge ? shownQuality(device.linkQuality).line : colourOfNoLink,
                row: <FarEnd device={device} {...actions} isLinked={!!recorderBridge} />,
              }))
            : [{ key: 'none', colour: colourOfNoLink, row: <OtherEndMissing isRestarting={isRestarting} /> }]
        }
      />
    </Card>
  );
}

const styles = StyleSheet.create({
  callout: { ...type.note, color: Colors.primary5, textAlign: 'center', marginBottom: space.xs },
  near: { width: NEAR_WIDTH, alignItems: 'center', gap: 2, paddingVertical: space.s, paddingHorizontal: space.xs },
  box: { borderWidth: 1, borderColor: Colors.line2, borderRadius: radius.tile },
  picture: { width: 56, height: 56 },
  nearName: { textAlign: 'center' },
  smallName: { ...type.label, fontSize: type.note.fontSize, lineHeight: type.note.lineHeight },
  address: type.note,
  far: { padding: space.s, gap: 2 },
  quality: { flexDirection: 'row', alignItems: 'center', gap: space.xs },
  figures: { flexDirection: 'row', flexWrap: 'wrap', columnGap: space.s, rowGap: 2 },
  figure: { flexDirection: 'row', alignItems: 'center', gap: 3 },
  number: { fontWeight: '700', color: Colors.text1 },
  cameras: { flexDirection: 'row', alignItems: 'center', gap: space.xs, minHeight: 40, paddingHorizontal: space.s },
  link: { ...type.text, color: Colors.primary5 },
});
