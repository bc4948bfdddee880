import { StyleSheet, Text, View } from 'react-native';
import { Iconfont, type IconName } from '#/components/icon/Iconfont';
import { ActivityIndicator } from '#/components/kit/ActivityIndicator';
import { Press } from '#/components/kit/Press';
import { partOf, useColumns } from '#/components/textWidth';
import { space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';

export type HomeTool = {
  key: string;
  name: string;
  icon: IconName;
  /** Grey if the tool is off. */
  color?: string;
  isBusy?: boolean;
  onPress: () => void;
};

/** Tools on a card, three to a row, or two where their names are long. */
export function HomeTools({ tools }: { tools: HomeTool[] }) {
  const names = tools.map(({ name }) => name);
  const columns = useColumns(names, 3, { around: 4 * space.l, inside: 4, letters: type.text });
  return (
    <View style={styles.grid}>
      {tools.map(({ key, name, icon, color = Colors.primary5, isBusy, onPress }) => (
        <Press
          key={key}
          onPress={onPress}
          disabled={isBusy}
          aria-busy={isBusy}
          style={[styles.tool, { width: partOf(columns) }]}
        >
          <View style={[styles.disc, { backgroundColor: `${color}18` }]}>
            {isBusy ? <ActivityIndicator /> : <Iconfont name={icon} size={30} color={color} />}
          </View>
          <Text style={styles.name}>{name}</Text>
        </Press>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  grid: { flexDirection: 'row', flexWrap: 'wrap', rowGap: space.l },
  tool: { alignItems: 'center', gap: space.s, paddingHorizontal: 2 },
  disc: { width: 56, height: 56, borderRadius: 28, alignItems: 'center', justifyContent: 'center' },
  name: { ...type.text, textAlign: 'center' },
});
