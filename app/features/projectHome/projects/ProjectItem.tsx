import { memo, useMemo, useRef } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { Press } from '#/components/kit/Press';
import { saidCount } from '#/components/screen/DeviceCount';
import { IconTile } from '#/components/screen/IconTile';
import { StatusBadge } from '#/components/screen/StatusBadge';
import { size, space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { DeviceCounts } from './DeviceCounts';
import { legacyBridges } from './legacyBridges';
import { projectState, sceneIcon, type TypeCount, typeCounts } from './projectState';
import { pressRow, RowMenu } from './RowMenu';

const bridgeCounts = ({ lnid }: NetworkRecord): TypeCount[] => {
  const count = (role: 'AP' | 'CPE') => legacyBridges.nbDbGetDeviceNumberByProject(lnid, null, role);
  return [{ key: 'PYK', icon: 'bridgeNew', name: I18n.t('projectV2.bridges'), online: count('AP') + count('CPE') }];
};

const noDevices = (): TypeCount => ({
  key: 'none',
  icon: 'terminal',
  name: I18n.t('projectV2.devices'),
  online: 0,
});

/** What a card shows of its project. */
const contentOf = (item: NetworkRecord) => {
  const allCounts = item.isBridgeProject && item.isOldVersion ? bridgeCounts(item) : typeCounts(item);
  return {
    name: item.networkName ?? '',
    icon: sceneIcon(item),
    ...projectState(item),
    // As high as any other card: once the first device is there, the rows below must not move.
    counts: allCounts.length ? allCounts : [noDevices()],
  };
};

type CardProps = {
  item: NetworkRecord;
  content: ReturnType<typeof contentOf>;
  onItemPressed: (item: NetworkRecord) => void;
  onMore: (item: NetworkRecord) => void;
};

const Card = ({ item, content: { name, icon, tone, word, line, counts }, onItemPressed, onMore }: CardProps) => {
  const spokenCounts = counts.map(({ name: type, online, total }) => saidCount({ name: type, online, all: total }));
  return (
    <RowMenu project={item}>
      <Press
        onPress={() => pressRow(() => onItemPressed(item))}
        onLongPress={() => onMore(item)}
        aria-label={[name, word, line, ...spokenCounts].join(', ')}
        style={styles.body}
        pressedStyle={styles.pressed}
      >
        <View style={styles.head}>
          <IconTile name={icon} />
          <View style={styles.words}>
            <View style={styles.title}>
              <Text numberOfLines={2} style={styles.name}>
                {name}
              </Text>
              <StatusBadge text={word} tone={tone} />
            </View>
            <Text numberOfLines={2} style={type.note}>
              {line}
            </Text>
          </View>
        </View>
        <DeviceCounts counts={counts} style={styles.counts} />
      </Press>
      <Press
        aria-label={I18n.t('projectV2.moreOf', { name })}
        onPress={() => pressRow(() => onMore(item))}
        style={styles.more}
      >
        <Iconfont name="hengdian" size={20} color={Colors.text2} />
      </Press>
    </RowMenu>
  );
};

type Props = Omit<CardProps, 'content'> & {
  /** Changes whenever the record, which changes in place, may have changed. */
  version: number;
};

/**
 * Shows a project as a card of the list, with its state and the number of its devices. A press opens the project; a
 * long press, a swipe or the small button shows what else can be done with it.
 */
export const ProjectItem = memo(({ item, onItemPressed, onMore }: Props) => {
  const newContent = contentOf(item);
  // Most changes of a record don't show, and drawing all cards again would hold up presses.
  const drawnContent = useRef(newContent);
  if (JSON.stringify(newContent) !== JSON.stringify(drawnContent.current)) drawnContent.current = newContent;
  const content = drawnContent.current;
  return useMemo(() => <Card {...{ item, content, onItemPressed, onMore }} />, [item, content, onItemPressed, onMore]);
});

const styles = StyleSheet.create({
  // The card would cut off an outline outside.
  body: { padding: 14, outlineOffset: -2 },
  pressed: { backgroundColor: Colors.primary01 },
  head: { flexDirection: 'row', alignItems: 'center', gap: space.m, paddingRight: 36 },
  // A second line of words uses the card's margins: states change by themselves, and the rows below must not move.
  words: { flex: 1, minWidth: 0, gap: 1, marginVertical: -6 },
  // A long name has the whole width, and its badge stands below it.
  title: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: space.s, rowGap: 2 },
  name: { ...type.name, flexShrink: 1, minWidth: 0 },
  counts: {
    marginTop: space.m,
    paddingTop: space.m,
    borderTopWidth: StyleSheet.hairlineWidth,
    borderColor: Colors.line2,
  },
  more: {
    position: 'absolute',
    top: 14,
    right: 4,
    width: size.touch,
    height: size.touch,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
