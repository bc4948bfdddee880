import { ScrollView, StyleSheet, Text } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { space, type } from '../theme';
import { Answers, withRoles } from './Answers';
import { ModalSheet } from './ModalSheet';

type Props = {
  visible: boolean;
  noticeType?: string;
  title?: string;
  content?: string[];
  buttons?: { text: string; onPress?: () => void }[];
  navigation?: unknown;
};

/** A notice that the user can only close with one of its buttons. */
export const PublishModal = ({ visible, title, content = [], buttons = [] }: Props) => (
  <ModalSheet isOpen={visible} backdropPressToClose={false} backButtonClose={false} label={title} style={styles.box}>
    <Text role="heading" style={type.title}>
      {title}
    </Text>
    <ScrollView style={styles.scroll} contentContainerStyle={styles.text}>
      {content.map((paragraph, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the paragraphs keep their order
        <Text key={index} style={styles.paragraph}>
          {paragraph}
        </Text>
      ))}
    </ScrollView>
    <Answers buttons={withRoles(buttons)} />
  </ModalSheet>
);

const styles = StyleSheet.create({
  box: { padding: 20, gap: space.l },
  scroll: { flexGrow: 0, flexShrink: 1 },
  text: { gap: space.s },
  paragraph: { ...type.text, color: Colors.text2 },
});
