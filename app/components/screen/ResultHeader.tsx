import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { space, tones, type } from '#/components/theme';
import { Card } from './Card';

const icons = { success: 'chenggong', warning: 'alert-circle-outline', primary: 'shuoming' } as const;

type Props = {
  tone: keyof typeof icons;
  title: string;
  text?: string;
  note?: string;
  /** Of its card. */
  style?: StyleProp<ViewStyle>;
};

/** Says how a run went, at the top of its results. */
export const ResultHeader = ({ tone, title, text, note, style }: Props) => (
  <Card style={style}>
    <View role="status" style={styles.line}>
      <Iconfont name={icons[tone]} size={40} color={tones[tone].text} />
      <View style={styles.words}>
        <Text role="heading" style={type.title}>
          {title}
        </Text>
        {text ? <Text style={type.text}>{text}</Text> : null}
        {note ? <Text style={type.note}>{note}</Text> : null}
      </View>
    </View>
  </Card>
);

const styles = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'center', gap: space.m },
  // Room for a line of text that comes later.
  words: { flex: 1, gap: 2, minHeight: 48, justifyContent: 'center' },
});
