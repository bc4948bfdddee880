import { StyleSheet, Text, View } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { Iconfont, type IconName } from '../icon/Iconfont';
import { partOf, useColumns } from '../textWidth';
import { radius, space, type } from '../theme';
import { ToolTile } from './ToolTile';

type Tool = {
  key: string;
  label: string;
  icon: IconName;
  badge?: string;
  /** It can't be used here, and says why when it is pressed. */
  pale?: boolean;
  /** Where it can be used. */
  mark?: { icon: IconName; text: string };
  onPress: () => void;
};

type Props = {
  tools: Tool[];
  /** The names of all tools on the page, if several cards should have the same number of columns. */
  names?: string[];
};

const NAME_PADDING = 3;
const MEASURING_ERROR = 1;

/**
 * Shows tools as icons with names, four to a row, or fewer if one of `names` is long: several grids with the same
 * `names` have the same columns. A press opens the tool. Pale ones can't be used now.
 */
export function ToolGrid({ tools, names = tools.map(({ label }) => label) }: Props) {
  const columns = useColumns(names, 4, {
    around: 4 * space.l - 2 * space.s,
    inside: 2 * (NAME_PADDING + MEASURING_ERROR),
  });
  return (
    <View style={styles.grid}>
      {tools.map(({ key, label, icon, badge, pale, mark, onPress }) => (
        <View key={key} style={{ width: partOf(columns) }}>
          <ToolTile icon={icon} label={label} onPress={onPress} style={[styles.tool, pale && styles.pale]} />
          {mark ? (
            <View role="img" aria-label={mark.text} style={styles.mark}>
              <Iconfont name={mark.icon} size={12} color={Colors.text2} />
            </View>
          ) : null}
          {badge && !mark && !pale ? (
            <Text numberOfLines={1} maxFontSizeMultiplier={1.1} style={styles.badge}>
              {badge}
            </Text>
          ) : null}
        </View>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  grid: { flexDirection: 'row', flexWrap: 'wrap', rowGap: space.l, marginHorizontal: -space.s },
  tool: { minWidth: 0, paddingHorizontal: NAME_PADDING },
  pale: { opacity: 0.65 },
  /** On the corner of the tile, which is 44 wide. */
  mark: {
    position: 'absolute',
    top: -10,
    left: '50%',
    marginLeft: 10,
    pointerEvents: 'none',
    padding: 3,
    borderWidth: 2,
    borderColor: Colors.bg3,
    borderRadius: radius.full,
    backgroundColor: Colors.line2,
  },
  badge: {
    ...type.note,
    position: 'absolute',
    top: -10,
    right: 2,
    pointerEvents: 'none',
    paddingHorizontal: 6,
    borderRadius: radius.badge,
    fontWeight: '600',
    color: Colors.primary5,
    backgroundColor: Colors.primary1,
  },
});
