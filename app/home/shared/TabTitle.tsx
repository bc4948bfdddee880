import { StyleSheet, Text, View } from 'react-native';
import { useInsets } from '#/components/screen/useInsets';
import { size, type } from '#/components/theme';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

type Props = {
  title: string;
  /** The home to which the tab belongs: there may be several. */
  home?: NetworkRecord;
};

/** The title of a tab, with the name of its home, in place of a header. */
export const TabTitle = ({ title, home }: Props) => (
  <View style={[styles.head, { marginTop: useInsets().top }]}>
    <Text role="heading" style={type.title}>
      {title}
    </Text>
    {home?.networkName ? (
      <Text numberOfLines={1} style={type.note}>
        {home.networkName}
      </Text>
    ) : null}
  </View>
);

const styles = StyleSheet.create({ head: { minHeight: size.header, justifyContent: 'center' } });
