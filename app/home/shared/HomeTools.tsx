import { StyleSheet, Text, View } from 'react-native';
import { Iconfont, type IconName } from '#/components/icon/Iconfont';
import { ActivityIndicator } from '#/components/kit/ActivityIndicator';
import { Press } from '#/components/kit/Press';
import { space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';

export type HomeTool = {
  key: string;
  name: string;
  icon: IconName;
  /** Grey for what is off. */
  color?: string;
  isBusy?: boolean;
  onPress: () => void;
};

/** Tools, three to a row. */
export const HomeTools = ({ tools }: { tools: HomeTool[] }) => (
  <View style={styles.grid}>
    {tools.map(({ key, name, icon, color = Colors.primary5, isBusy, onPress }) => (
      <Press key={key} onPress={onPress} disabled={isBusy} aria-busy={isBusy} style={styles.tool}>
        <View style={[styles.disc, { backgroundColor: `${color}18` }]}>
          {isBusy ? <ActivityIndicator /> : <Iconfont name={icon} size={30} color={color} />}
        </View>
        <Text style={styles.name}>{name}</Text>
      </Press>
    ))}
  </View>
);

const styles = StyleSheet.create({
  grid: { flexDirection: 'row', flexWrap: 'wrap', rowGap: space.l },
  tool: { width: '33.3%', alignItems: 'center', gap: space.s, paddingHorizontal: 2 },
  disc: { width: 56, height: 56, borderRadius: 28, alignItems: 'center', justifyContent: 'center' },
  name: { ...type.text, textAlign: 'center' },
});
