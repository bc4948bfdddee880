import { StyleSheet, Text, View } from 'react-native';
import { Press } from '#/components/kit/Press';
import { radius, space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';

type Props = {
  names: string[];
  /** Phone numbers fit three to a line. */
  inThrees?: boolean;
  onChoose: (name: string) => void;
};

/** The accounts that were used on this phone before. */
export const AccountHistory = ({ names, inThrees, onChoose }: Props) => (
  <View style={styles.history}>
    <Text style={type.note}>{I18n.t('login.loginedAccountLabel')}</Text>
    <View style={styles.names}>
      {names.map((name) => (
        <Press key={name} onPress={() => onChoose(name)} style={[styles.name, inThrees && styles.third]}>
          <Text numberOfLines={1} style={type.text}>
            {name}
          </Text>
        </Press>
      ))}
    </View>
  </View>
);

const styles = StyleSheet.create({
  history: { gap: space.s },
  names: { flexDirection: 'row', flexWrap: 'wrap', gap: space.s },
  name: {
    minHeight: 36,
    maxWidth: '100%',
    justifyContent: 'center',
    paddingHorizontal: space.m,
    borderRadius: radius.full,
    backgroundColor: Colors.bg1,
  },
  third: { minWidth: '31%', alignItems: 'center', paddingHorizontal: space.xs },
});
