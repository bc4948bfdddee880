import { StyleSheet, Text, View } from 'react-native';
import { Iconfont, type IconName } from '#/components/icon/Iconfont';
import { ToolTile } from '#/components/screen/ToolTile';
import { radius, space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';

type Tool = {
  key: string;
  label: string;
  icon: IconName;
  badge?: string;
  /** It doesn't run here, and says why when it is pressed. */
  pale?: boolean;
  /** Where it does run. */
  mark?: { icon: IconName; text: string };
  onPress: () => void;
};

/** Tools, four to a row. */
export const ToolGrid = ({ tools }: { tools: Tool[] }) => (
  <View style={styles.grid}>
    {tools.map(({ key, label, icon, badge, pale, mark, onPress }) => (
      <View key={key} style={styles.cell}>
        <ToolTile icon={icon} label={label} onPress={onPress} style={[styles.tool, pale && styles.pale]} />
        {mark ? (
          <View role="img" aria-label={mark.text} style={styles.mark}>
            <Iconfont name={mark.icon} size={12} color={Colors.text2} />
          </View>
        ) : badge && !pale ? (
          <Text numberOfLines={1} maxFontSizeMultiplier={1.1} style={styles.badge}>
            {badge}
          </Text>
        ) : null}
      </View>
    ))}
  </View>
);

const styles = StyleSheet.create({
  grid: { flexDirection: 'row', flexWrap: 'wrap', rowGap: space.l, marginHorizontal: -space.s },
  cell: { width: '25%' },
  tool: { minWidth: 0, paddingHorizontal: 2 },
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
