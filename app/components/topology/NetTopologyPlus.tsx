import { useMemo } from 'react';
import { Image, ScrollView, StyleSheet, Text, View } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { internetPicture } from '#/model/catalog/pictures';
import { deviceTypeImg } from '#/model/catalog/productCatalog';
import type { Counts, TopoDrawItem } from '#/model/topology/TopoLayer';
import { Press } from '../kit/Press';
import { usePageWidth } from '../pageWidth';
import { lineOf, space, type } from '../theme';
import { BLOCK_WIDTH, CONNECTOR_HEIGHT, connectorPath } from './connectors';
import { shorten } from './deviceNames';
import { useCentredScroll } from './useCentredScroll';

type Props = {
  /** Rows of blocks, top row first. */
  topoData?: TopoDrawItem[][];
  /** Whether the network reaches the Internet. */
  topoConnectivity?: boolean;
  /** Whether the screen works through the cloud. */
  fromNimbo?: boolean;
  /** Hides the badge that says so. */
  isSpecial?: boolean;
  getDeviceListCb?: (item: TopoDrawItem) => void;
};

/** A larger drawing is no easier to read. */
const MAX_SCALE = 1.4;
/** If the whole drawing would be smaller than this, it scrolls sideways instead. */
const MIN_FITTING_SCALE = 1.1;
const LEGIBLE_SCALE = 1.25;
/** Keeps the content below a drawing of many layers in sight. */
const PREFERRED_MAX_HEIGHT = 420;

/** Returns the largest scale that fits. */
const scaleFor = (rows: TopoDrawItem[][], widestRow: number, room: number) => {
  const scaleByWidth = room / widestRow;
  const scaleByHeight = Math.max(LEGIBLE_SCALE, PREFERRED_MAX_HEIGHT / ((rows.length + 1) * LAYER_HEIGHT));
  return scaleByWidth < MIN_FITTING_SCALE ? LEGIBLE_SCALE : Math.min(scaleByWidth, scaleByHeight, MAX_SCALE);
};

/** Green if all devices are online, amber if some are, red if none is. */
const colorOf = (...counts: Counts[]) => {
  const online = counts.reduce((sum, { onlineCount }) => sum + onlineCount, 0);
  const all = counts.reduce((sum, { totalCount }) => sum + totalCount, 0);
  if (online === all) return Colors.success5;
  return online ? Colors.warning5 : Colors.danger5;
};

const isController = (row: TopoDrawItem[] | undefined) => row?.length === 1 && row[0]?.levelType === 'acLayer';

type BlockProps = {
  item: TopoDrawItem;
  styles: Styles;
  /** No block is beside it, so its name may be longer. */
  isAlone?: boolean;
  onPress?: (item: TopoDrawItem) => void;
};

/** Draws the devices of one model: their picture, and how many of them are online. A press lists them. */
const Block = ({ item, styles, isAlone, onPress }: BlockProps) => {
  const { imgUri, imgName, onlineCount: online, totalCount: all, levelType } = item;
  const color = online < all ? colorOf(item) : Colors.primary5;
  const isBridge = levelType === 'pykLayer';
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
        style={[styles.picture, isBridge && styles.lowPicture]}
      />
      {/* The name of the button says it in words. */}
      <View aria-hidden style={[styles.count, { backgroundColor: color }]}>
        <Text style={styles.countText}>{`${online}/${all}`}</Text>
      </View>
      <Text numberOfLines={1} style={[styles.caption, isAlone && styles.long]}>
        {shorten(imgName, isAlone ? 18 : 11)}
      </Text>
    </Press>
  );
};

/** Returns the place of the badge "Cloud" or "On site" on the picture, which depends on the length of its text. */
const wayBadge = (fromNimbo: boolean, chinese: boolean) => {
  if (fromNimbo) return chinese ? { minWidth: 24, right: 6 } : { minWidth: 32, right: 2 };
  return chinese ? { minWidth: 25, right: 5 } : { minWidth: 40, left: 25 };
};

type InternetProps = { online: boolean; fromNimbo: boolean; hasBadge: boolean; styles: Styles };

/**
 * Draws the Internet at the top of a network. With `hasBadge`, a badge says whether the phone reaches the network
 * through the cloud (`fromNimbo`) or on site.
 */
const Internet = ({ online, fromNimbo, hasBadge, styles }: InternetProps) => (
  <View style={styles.block}>
    <Image source={internetPicture(online)} resizeMode="contain" style={styles.picture} />
    {hasBadge ? (
      <View
        style={[
          styles.way,
          styles.scaled(wayBadge(fromNimbo, I18n.locale.startsWith('zh'))),
          { backgroundColor: online ? Colors.primary5 : Colors.text2 },
        ]}
      >
        <Text numberOfLines={1} style={[styles.countText, styles.wayText]}>
          {I18n.t(fromNimbo ? 'components.cloud' : 'components.spot')}
        </Text>
      </View>
    ) : null}
    <Text numberOfLines={1} style={styles.caption}>
      {I18n.t('components.internet')}
    </Text>
  </View>
);

type RowProps = {
  row: TopoDrawItem[];
  /** The row below, to which the line beside a controller leads. */
  nextRow?: TopoDrawItem[];
  scale: number;
  styles: Styles;
  onPress?: (item: TopoDrawItem) => void;
};

/**
 * Draws one layer of a network, such as its switches, with the lines that lead to it from above. A controller stands
 * beside the line, because the data doesn't pass through it.
 */
const Layer = ({ row, nextRow, scale, styles, onPress }: RowProps) => {
  const [firstItem] = row;
  if (!firstItem) return null;
  const trunk = (color: string, height: number) => (
    <View style={[styles.trunk, { height: height * scale, backgroundColor: color }]} />
  );
  if (isController(row)) {
    return (
      <View style={styles.branch}>
        {nextRow ? trunk(colorOf(...nextRow), BRANCH_HEIGHT) : trunk(colorOf(firstItem), BRANCH_HEIGHT / 2)}
        <View style={styles.aside}>
          <View style={[styles.across, { backgroundColor: colorOf(firstItem) }]} />
          <Block item={firstItem} styles={styles} onPress={onPress} />
        </View>
      </View>
    );
  }
  if (row.length === 1) {
    return (
      <View style={styles.row}>
        {trunk(colorOf(firstItem), TRUNK_HEIGHT)}
        <Block item={firstItem} styles={styles} isAlone onPress={onPress} />
      </View>
    );
  }
  const width = row.length * BLOCK_WIDTH;
  return (
    <View>
      <Svg
        width={width * scale}
        height={CONNECTOR_HEIGHT * scale}
        viewBox={`0 0 ${width} ${CONNECTOR_HEIGHT}`}
        pointerEvents="none"
      >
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
          <Block key={item.imgUri + item.levelType} item={item} styles={styles} onPress={onPress} />
        ))}
      </View>
    </View>
  );
};

/**
 * Draws a network's devices by layer and model, from the Internet down. A press on a model calls `getDeviceListCb`,
 * which lists its devices. `fromNimbo`: the phone reaches the network through the cloud, as a badge says unless
 * `isSpecial`.
 */
export function NetTopologyPlus(props: Props) {
  const { topoData = [], topoConnectivity = true, fromNimbo = false, isSpecial = false, getDeviceListCb } = props;
  const pageWidth = usePageWidth();
  const viewWidth = pageWidth - 20;
  // The trunk is in the middle of the widest row.
  const centredScroll = useCentredScroll(viewWidth);
  const blocksInWidestRow = Math.max(1, ...topoData.map((row) => row.length));
  const scale = scaleFor(topoData, blocksInWidestRow * BLOCK_WIDTH, pageWidth - 2 * space.l);
  const styles = useMemo(() => stylesAt(scale), [scale]);
  const drawingWidth = blocksInWidestRow * BLOCK_WIDTH * scale;
  return (
    <ScrollView
      {...centredScroll}
      horizontal
      showsHorizontalScrollIndicator={drawingWidth > viewWidth}
      style={{ width: viewWidth, flexGrow: 0 }}
    >
      <View style={styles.column}>
        <Internet online={topoConnectivity} hasBadge={!isSpecial} {...{ fromNimbo, styles }} />
        {/* Makes the column as wide as the view, so that a small drawing stands in the middle. */}
        {drawingWidth < viewWidth ? <View style={{ width: viewWidth, height: StyleSheet.hairlineWidth }} /> : null}
        {topoData.map((row, index) => (
          <Layer
            // biome-ignore lint/suspicious/noArrayIndexKey: a layer keeps its place
            key={index}
            row={row}
            nextRow={topoData[index + 1]}
            onPress={getDeviceListCb}
            {...{ scale, styles }}
          />
        ))}
      </View>
    </ScrollView>
  );
}

const PICTURE_SIZE = 54;
const BLOCK_MARGIN = 5;
const TRUNK_HEIGHT = 16;
const BRANCH_HEIGHT = 74;
/** With connectors, roughly. */
const LAYER_HEIGHT = 84;

const badge = {
  position: 'absolute',
  top: 0,
  zIndex: 1,
  height: 12,
  alignItems: 'center',
  justifyContent: 'center',
  borderRadius: 6,
} as const;

/** Returns the styles of a network's drawing at its full size, before they are scaled to fit the screen. */
const drawing = () =>
  ({
    column: { alignItems: 'center', paddingVertical: 4 },
    row: { alignItems: 'center' },
    block: { width: PICTURE_SIZE, marginHorizontal: BLOCK_MARGIN, alignItems: 'center' },
    picture: { width: PICTURE_SIZE, height: PICTURE_SIZE },
    lowPicture: { height: 40 },
    count: { ...badge, right: 0, minWidth: 18, paddingHorizontal: 4 },
    countText: { fontSize: 9, lineHeight: 12, fontWeight: '600', color: Colors.white },
    caption: {
      ...type.note,
      fontSize: 9,
      lineHeight: lineOf(14),
      maxWidth: PICTURE_SIZE + 2 * BLOCK_MARGIN,
      marginHorizontal: -BLOCK_MARGIN,
      color: Colors.text1,
    },
    long: { maxWidth: 2 * PICTURE_SIZE, marginHorizontal: -PICTURE_SIZE / 2 },
    way: { ...badge, paddingHorizontal: 3 },
    wayText: { fontSize: 8, fontWeight: '400' },
    trunk: { width: 2, borderRadius: 1 },
    branch: { height: BRANCH_HEIGHT, alignItems: 'center' },
    aside: { position: 'absolute', left: '50%', top: 0, flexDirection: 'row' },
    across: { width: 36, height: 2, marginTop: PICTURE_SIZE / 2 },
    blocks: { flexDirection: 'row' },
  }) as const;

/** Scales a style: every number is a length. */
const scaled = <T extends object>(style: T, scale: number): T =>
  Object.fromEntries(
    Object.entries(style).map(([name, value]) => [
      name,
      typeof value === 'number' && name !== 'zIndex' ? value * scale : value,
    ]),
  ) as T;

const stylesAt = (scale: number) => ({
  ...(Object.fromEntries(Object.entries(drawing()).map(([name, style]) => [name, scaled(style, scale)])) as ReturnType<
    typeof drawing
  >),
  scaled: <T extends object>(style: T) => scaled(style, scale),
});

type Styles = ReturnType<typeof stylesAt>;
