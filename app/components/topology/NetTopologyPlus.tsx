import { useRef } from 'react';
import { Image, ScrollView, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { internetPicture } from '#/model/catalog/pictures';
import { deviceTypeImg } from '#/model/catalog/productCatalog';
import type { Counts, TopoDrawItem } from '#/model/topology/TopoLayer';
import { Press } from '../kit/Press';
import { lineOf, type } from '../theme';
import { BLOCK, CONNECTOR_HEIGHT, connectorPath } from './connectors';
import { shorten } from './deviceNames';

type Props = {
  /** Rows of blocks, top row first. */
  topoData?: TopoDrawItem[][];
  /** Whether the network reaches the Internet. */
  topoConnectivity?: boolean;
  /** Whether the screen works through the cloud. */
  fromNimbo?: boolean;
  /** Leaves out where the screen works. */
  isSpecial?: boolean;
  getDeviceListCb?: (item: TopoDrawItem) => void;
};

/** Green when all are there, amber when some are missing, red when none is. */
const colorOf = (...counts: Counts[]) => {
  const online = counts.reduce((sum, { onlineCount }) => sum + onlineCount, 0);
  const all = counts.reduce((sum, { totalCount }) => sum + totalCount, 0);
  if (online === all) return Colors.success5;
  return online ? Colors.warning5 : Colors.danger5;
};

const isController = (row: TopoDrawItem[] | undefined) => row?.length === 1 && row[0]?.levelType === 'acLayer';

const Block = ({ item, onPress }: { item: TopoDrawItem; onPress?: (item: TopoDrawItem) => void }) => {
  const { imgUri, imgName, onlineCount: online, totalCount: all, levelType } = item;
  return (
    <Press
      disabled={!onPress}
      onPress={() => onPress?.(item)}
      aria-label={`${imgName}, ${I18n.t('components.onlineOf', { online, all })}`}
      style={styles.block}
    >
      <Image
        source={deviceTypeImg(imgUri)}
        resizeMode="contain"
        style={[styles.picture, levelType === 'pykLayer' && styles.lowPicture]}
      />
      <View style={styles.count}>
        <Text style={styles.countText}>{`${online}/${all}`}</Text>
      </View>
      <Text numberOfLines={1} style={styles.caption}>
        {shorten(imgName, 11)}
      </Text>
    </Press>
  );
};

const Trunk = ({ color, height = 16 }: { color: string; height?: number }) => (
  <View style={[styles.trunk, { height, backgroundColor: color }]} />
);

/** Where the screen works stands on the picture; its place follows the words' length. */
const wayBadge = (fromNimbo: boolean, chinese: boolean) => {
  if (fromNimbo) return chinese ? { minWidth: 24, right: 6 } : { minWidth: 32, right: 2 };
  return chinese ? { minWidth: 25, right: 5 } : { minWidth: 40, left: 25 };
};

type InternetProps = { online: boolean; fromNimbo: boolean; isSpecial: boolean };

const Internet = ({ online, fromNimbo, isSpecial }: InternetProps) => (
  <View style={styles.block}>
    <Image source={internetPicture(online)} resizeMode="contain" style={styles.picture} />
    {isSpecial ? null : (
      <View
        style={[
          styles.way,
          wayBadge(fromNimbo, I18n.locale.startsWith('zh')),
          { backgroundColor: online ? Colors.primary5 : Colors.text2 },
        ]}
      >
        <Text numberOfLines={1} style={[styles.countText, styles.wayText]}>
          {I18n.t(fromNimbo ? 'components.cloud' : 'components.spot')}
        </Text>
      </View>
    )}
    <Text numberOfLines={1} style={styles.caption}>
      {I18n.t('components.internet')}
    </Text>
  </View>
);

/** A network's devices by layer and model, from the Internet down. */
export function NetTopologyPlus(props: Props) {
  const { topoData = [], topoConnectivity = true, fromNimbo = false, isSpecial = false, getDeviceListCb } = props;
  const scroll = useRef<ScrollView>(null);
  const viewWidth = useWindowDimensions().width - 20;
  const widest = Math.max(1, ...topoData.map((row) => row.length)) * BLOCK;

  const draw = (row: TopoDrawItem[], at: number) => {
    const [first] = row;
    if (!first) return null;
    if (isController(row)) {
      const below = topoData[at + 1];
      return (
        <View key={at} style={styles.branch}>
          <Trunk color={below ? colorOf(...below) : colorOf(first)} height={below ? BRANCH : BRANCH / 2} />
          <View style={styles.aside}>
            <View style={[styles.across, { backgroundColor: colorOf(first) }]} />
            <Block item={first} onPress={getDeviceListCb} />
          </View>
        </View>
      );
    }
    if (row.length === 1) {
      return (
        <View key={at} style={styles.row}>
          <Trunk color={colorOf(first)} />
          <Block item={first} onPress={getDeviceListCb} />
        </View>
      );
    }
    return (
      <View key={at}>
        <Svg width={row.length * BLOCK} height={CONNECTOR_HEIGHT} pointerEvents="none">
          {row.map((item, index) => (
            <Path
              key={item.imgUri + item.levelType}
              d={connectorPath(index, row.length)}
              fill="none"
              stroke={colorOf(item)}
              strokeWidth={2}
            />
          ))}
        </Svg>
        <View style={styles.blocks}>
          {row.map((item) => (
            <Block key={item.imgUri + item.levelType} item={item} onPress={getDeviceListCb} />
          ))}
        </View>
      </View>
    );
  };

  return (
    <ScrollView
      ref={scroll}
      horizontal
      showsHorizontalScrollIndicator={widest > viewWidth}
      // The trunk stands in the middle of the widest row.
      onContentSizeChange={(width) => scroll.current?.scrollTo({ x: (width - viewWidth) / 2, animated: false })}
      style={{ width: viewWidth, flexGrow: 0 }}
    >
      <View style={styles.column}>
        <Internet online={topoConnectivity} fromNimbo={fromNimbo} isSpecial={isSpecial} />
        {widest < viewWidth ? <View style={{ width: viewWidth, height: StyleSheet.hairlineWidth }} /> : null}
        {topoData.map(draw)}
      </View>
    </ScrollView>
  );
}

const PICTURE = 54;
/** A name may take the room up to its neighbour's. */
const BETWEEN = 5;
const BRANCH = 74;

const badge = {
  position: 'absolute',
  top: 0,
  zIndex: 1,
  height: 12,
  alignItems: 'center',
  justifyContent: 'center',
  borderRadius: 6,
} as const;

const styles = StyleSheet.create({
  column: { alignItems: 'center', paddingVertical: 4 },
  row: { alignItems: 'center' },
  block: { width: PICTURE, marginHorizontal: BETWEEN, alignItems: 'center' },
  picture: { width: PICTURE, height: PICTURE },
  lowPicture: { height: 40 },
  count: { ...badge, right: 0, minWidth: 18, paddingHorizontal: 4, backgroundColor: Colors.primary5 },
  countText: { fontSize: 9, lineHeight: 12, fontWeight: '600', color: Colors.white },
  caption: { ...type.note, fontSize: 9, lineHeight: lineOf(14), marginHorizontal: -BETWEEN, color: Colors.text1 },
  way: { ...badge, paddingHorizontal: 3 },
  wayText: { fontSize: 8, fontWeight: '400' },
  trunk: { width: 2, borderRadius: 1 },
  branch: { height: BRANCH, alignItems: 'center' },
  aside: { position: 'absolute', left: '50%', top: 0, flexDirection: 'row' },
  across: { width: 36, height: 2, marginTop: PICTURE / 2 },
  blocks: { flexDirection: 'row' },
});
