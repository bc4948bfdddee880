import { Image, StyleSheet, Text, View } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { Press } from '#/components/kit/Press';
import { lineOf, radius, space, tones, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { isGivenName } from '#/core/helpers/deviceInfo';
import { I18n } from '#/core/text/I18n';
import { isOnlineNow } from '#/model/devices/isOnlineNow';
import type { DeviceNote } from './HomeTopologyDiagram';
import type { HomeTopoNode } from './homeTree';

const DAY_MS = 24 * 60 * 60 * 1000;

/** The boxes have fixed sizes. */
const MAX_FONT_SCALE = 1.15;

/** The colour of the link that leads to a device. */
export const colorOf = ({ onlineStatus }: HomeTopoNode, { bridgeQuality, task }: DeviceNote = {}) => {
  if (onlineStatus !== 'ON') return task ? Colors.primary5 : Colors.danger5;
  return bridgeQuality && bridgeQuality.name !== I18n.t('utils.A') ? bridgeQuality.color : Colors.primary5;
};

const Rate = ({ icon, rate }: { icon: string; rate?: string }) =>
  rate ? (
    <View style={styles.line}>
      <Iconfont name={icon} size={12} color={Colors.text2} />
      <Text style={type.note}>{rate}</Text>
    </View>
  ) : null;

/**
 * The Internet at the top of the map: a globe with the home's download speed on its left and the upload speed on its
 * right. The link to the router begins at the globe.
 */
export const TopologyInternet = ({ node: { productClassImg, wanDownRate, wanUpRate } }: { node: HomeTopoNode }) => (
  <View style={styles.internet}>
    <View style={[styles.side, styles.before]}>
      <Rate icon="jiayongapp-shouye-xiahang" rate={wanDownRate} />
    </View>
    <Image source={productClassImg} style={styles.globe} />
    <View style={styles.side}>
      {wanUpRate ? (
        <Rate icon="jiayongapp-shouye-shanghang" rate={wanUpRate} />
      ) : (
        <Text maxFontSizeMultiplier={MAX_FONT_SCALE} style={type.label}>
          {I18n.t('createNet.internet')}
        </Text>
      )}
    </View>
  </View>
);

/** Whether the quality is the worst of three. */
const isWeakLink = ({ bridgeQuality }: DeviceNote) => bridgeQuality?.name === I18n.t('utils.C');

/** Describes the link to the device above if it is by Wi-Fi. */
const linkText = (note: DeviceNote) => {
  const { band } = note.bridgeData ?? {};
  return isWeakLink(note) ? I18n.t('homeTopology.weak') : band && I18n.t('home.access', { band });
};

const Link = (note: DeviceNote) => {
  const isWeak = isWeakLink(note);
  const text = linkText(note);
  if (!text) return null;
  return (
    <View style={[styles.pill, isWeak && { backgroundColor: note.bridgeQuality?.color }]}>
      {isWeak ? <Iconfont name="gaojing" size={10} color={Colors.white} /> : null}
      <Text numberOfLines={1} maxFontSizeMultiplier={MAX_FONT_SCALE} style={[styles.link, isWeak && styles.onColor]}>
        {text}
      </Text>
    </View>
  );
};

type StateProps = Pick<DeviceNote, 'task'> & { isOnline: boolean; staNum: number };

const stateText = ({ isOnline, task, staNum }: StateProps) => {
  if (!isOnline) return I18n.t(task ? `projectV2.${task}` : 'common.offline');
  return I18n.t(staNum ? 'homeTopology.here' : 'common.online');
};

/** Says whether a device is online, and how many clients it has. */
const State = ({ isOnline, task, staNum }: StateProps) => (
  <View style={[styles.line, styles.state]}>
    {isOnline && staNum ? (
      <View style={styles.badge}>
        <Text maxFontSizeMultiplier={MAX_FONT_SCALE} style={styles.count}>
          {staNum}
        </Text>
      </View>
    ) : null}
    <Text
      numberOfLines={1}
      maxFontSizeMultiplier={MAX_FONT_SCALE}
      style={[type.note, styles.said, !isOnline && (task ? styles.busy : styles.lost)]}
    >
      {stateText({ isOnline, task, staNum })}
    </Text>
  </View>
);

type Props = { node: HomeTopoNode; note?: DeviceNote; isRoomy: boolean; onPress: () => void };

/**
 * A device on the map of the home: its picture, name, state, number of clients and a mark if it is new. `isRoomy`:
 * there is room for the text beside the picture.
 */
export function TopologyDevice({ node, note = {}, isRoomy, onPress }: Props) {
  const { staNum = 0, bridgeQuality, createTime = 0, task } = note;
  const alias = note.name || node.name;
  const name = isGivenName(alias) ? alias : node.productClass;
  const isNew = createTime >= Date.now() - DAY_MS;
  const isOnline = isOnlineNow(node);
  // The visible texts in their order, by which users of voice control press the device.
  const count = isOnline && staNum ? `${staNum} ` : '';
  const visibleTexts = [
    name,
    count + stateText({ isOnline, task, staNum }),
    isOnline && linkText(note),
    bridgeQuality?.name,
  ];
  return (
    <Press
      onPress={onPress}
      style={[styles.device, isRoomy && styles.beside, !isOnline && !task && styles.away]}
      aria-label={visibleTexts.filter(Boolean).join(', ')}
    >
      <Image
        source={node.productClassImg}
        resizeMode="contain"
        // Leaves the text of a narrow device one more line.
        style={[styles.picture, isNew && !isRoomy && styles.small, !isOnline && styles.off]}
      />
      <View style={isRoomy ? styles.words : styles.wordsBelow}>
        <Text numberOfLines={1} maxFontSizeMultiplier={MAX_FONT_SCALE} style={type.label}>
          {name}
        </Text>
        <View style={[styles.lines, !isRoomy && styles.middle]}>
          <State isOnline={isOnline} task={task} staNum={staNum} />
          {isOnline ? <Link {...note} /> : null}
          {isNew ? (
            <Text maxFontSizeMultiplier={MAX_FONT_SCALE} style={[styles.link, styles.new]}>
              NEW
            </Text>
          ) : null}
        </View>
      </View>
    </Press>
  );
}

const small = { ...type.note, lineHeight: lineOf(14) };

const styles = StyleSheet.create({
  device: {
    flex: 1,
    alignItems: 'center',
    padding: space.xs,
    borderRadius: radius.tile,
    backgroundColor: Colors.bg1,
    overflow: 'hidden',
  },
  beside: { flexDirection: 'row', gap: space.s, paddingHorizontal: space.s },
  away: { backgroundColor: tones.danger.ground },
  picture: { width: 44, height: 44 },
  small: { width: 28, height: 28 },
  off: { opacity: 0.5 },
  words: { flex: 1 },
  wordsBelow: { alignItems: 'center', maxWidth: '100%' },
  lines: { flexDirection: 'row', flexWrap: 'wrap', columnGap: space.s, rowGap: 1 },
  middle: { justifyContent: 'center' },
  line: { flexDirection: 'row', alignItems: 'center', gap: space.xs },
  state: { maxWidth: '100%' },
  said: { flexShrink: 1 },
  badge: {
    minWidth: 16,
    height: 16,
    paddingHorizontal: space.xs,
    borderRadius: 8,
    alignItems: 'center',
    backgroundColor: Colors.primary5,
  },
  count: { ...type.note, fontWeight: '600', color: Colors.white },
  lost: { color: tones.danger.text },
  busy: { color: tones.primary.text },
  pill: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 2,
    height: lineOf(16),
    paddingHorizontal: space.xs,
    borderRadius: 8,
    backgroundColor: tones.primary.ground,
  },
  link: { ...small, color: Colors.primary5 },
  onColor: { color: Colors.white },
  new: {
    paddingHorizontal: space.xs,
    borderWidth: 1,
    borderRadius: 8,
    borderColor: Colors.primary5,
  },
  internet: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: space.s },
  side: { flex: 1, flexDirection: 'row' },
  before: { justifyContent: 'flex-end' },
  globe: { width: 28, height: 28 },
});
