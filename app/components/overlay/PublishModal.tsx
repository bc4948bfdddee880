import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { Button } from '../kit/Button';
import { space, type } from '../theme';
import { ModalSheet } from './ModalSheet';

type Props = {
  visible: boolean;
  noticeType?: string;
  title?: string;
  content?: string[];
  buttons?: { text: string; onPress?: () => void }[];
  navigation?: unknown;
};

/** A notice that must be answered by one of its buttons. */
export const PublishModal = ({ visible, title, content = [], buttons = [] }: Props) => (
  <ModalSheet isOpen={visible} backdropPressToClose={false} backButtonClose={false} label={title} style={styles.box}>
    <Text role="heading" style={type.title}>
      {title}
    </Text>
    <ScrollView style={styles.scroll} contentContainerStyle={styles.text}>
      {content.map((paragraph, at) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the paragraphs keep their order
        <Text key={at} style={styles.paragraph}>
          {paragraph}
        </Text>
      ))}
    </ScrollView>
    <View style={styles.buttons}>
      {buttons.map(({ text, onPress }, at) => (
        <Button
          key={text}
          type={at === buttons.length - 1 ? 'primary' : undefined}
          style={styles.button}
          onPress={() => onPress?.()}
        >
          {text}
        </Button>
      ))}
    </View>
  </ModalSheet>
);

const styles = StyleSheet.create({
  box: { padding: 20, gap: space.m },
  scroll: { flexGrow: 0, flexShrink: 1 },
  text: { gap: space.s },
  paragraph: { ...type.text, color: Colors.text2 },
  buttons: { flexDirection: 'row', gap: space.m, marginTop: space.s },
  button: { flex: 1 },
});
