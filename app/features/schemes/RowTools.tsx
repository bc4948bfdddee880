import { StyleSheet, View } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { Press } from '#/components/kit/Press';
import { size, space } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { labelled } from '#/core/text/phrases';

type Tool = { icon: string; label: string; onPress: () => void };

type Props = {
  /** The row's name, for screen readers. */
  name: string;
  tools: Tool[];
  disabled?: boolean;
};

/** The buttons at the end of a row. */
export const RowTools = ({ name, tools, disabled }: Props) => (
  <View style={styles.tools}>
    {tools.map(({ icon, label, onPress }) => (
      <Press key={icon} aria-label={labelled(label, name)} disabled={disabled} onPress={onPress} style={styles.tool}>
        <Iconfont name={icon} size={20} color={Colors.text2} />
      </Press>
    ))}
  </View>
);

const styles = StyleSheet.create({
  tools: { flexDirection: 'row', marginRight: -space.m },
  tool: { width: size.touch, height: size.touch, alignItems: 'center', justifyContent: 'center' },
});
