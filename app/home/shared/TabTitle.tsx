import { StyleSheet, Text } from 'react-native';
import { useInsets } from '#/components/screen/useInsets';
import { size, type } from '#/components/theme';

/** At the head of a tab, in place of a header. */
export const TabTitle = ({ title }: { title: string }) => (
  <Text role="heading" style={[styles.title, { marginTop: useInsets().top }]}>
    {title}
  </Text>
);

const styles = StyleSheet.create({ title: { ...type.title, height: size.header, lineHeight: size.header } });
