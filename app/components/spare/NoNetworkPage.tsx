/*
 * Fills the space it is given with a picture, a heading and a hint to check the network, all
 * centred. It neither watches the connection nor offers a retry, so its parent decides when to
 * show it and when to replace it.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { getImage } from '../picture/getImage';
import { Picture } from '../picture/Picture';
import { space, type } from '../theme';

/** Stands in place of a page that needs the network. */
export const NoNetworkPage = () => (
  <View style={styles.page}>
    <Picture source={getImage('noResult')} style={styles.picture} />
    <Text role="heading" style={type.title}>
      {I18n.t('home.networkUnavailable')}
    </Text>
    <Text style={styles.hint}>{I18n.t('Common.NetworkCheck')}</Text>
  </View>
);

const styles = StyleSheet.create({
  page: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: space.s, padding: space.xl },
  picture: { width: 180, marginBottom: space.s },
  hint: { ...type.text, color: Colors.text2, textAlign: 'center' },
});
