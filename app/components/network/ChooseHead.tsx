import { StyleSheet, Text, View } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { Iconfont } from '../icon/Iconfont';
import { Press } from '../kit/Press';
import { radius, size, space, type } from '../theme';

export type Way = 'scan' | 'create';

export type ChooseProps = {
  isOpen: boolean;
  /** The owner clears `isOpen` in it. */
  onClosed?: () => void;
  _tabCreateOrScan?: (way: Way) => void;
  navigation?: unknown;
};

type HeadProps = { title: string; onClose?: () => void; onHelp?: () => void };

export const ChooseHead = ({ title, onClose, onHelp }: HeadProps) => (
  <View style={chooseStyles.head}>
    <Press aria-label={I18n.t('components.close')} onPress={onClose} style={chooseStyles.button}>
      <Iconfont name="cuowu" />
    </Press>
    <Text role="heading" numberOfLines={2} style={chooseStyles.title}>
      {title}
    </Text>
    {onHelp ? (
      <Press aria-label={I18n.t('components.help')} onPress={onHelp} style={chooseStyles.button}>
        <Iconfont name="yiwenshuoming" color={Colors.text3} />
      </Press>
    ) : (
      <View style={chooseStyles.button} />
    )}
  </View>
);

export const chooseStyles = StyleSheet.create({
  sheet: { minHeight: 345, paddingBottom: space.l },
  oldSheet: { minHeight: 300, paddingBottom: space.l },
  head: { flexDirection: 'row', alignItems: 'center', minHeight: 56, paddingHorizontal: space.s },
  title: { ...type.header, flex: 1, textAlign: 'center' },
  button: { width: size.touch, height: size.touch, alignItems: 'center', justifyContent: 'center' },
  question: {
    ...type.text,
    color: Colors.text2,
    textAlign: 'center',
    paddingHorizontal: space.l,
    paddingBottom: space.l,
  },
  cards: { flex: 1, flexDirection: 'row', gap: space.m, paddingHorizontal: space.l },
  card: {
    flex: 1,
    alignItems: 'center',
    gap: space.xs,
    paddingHorizontal: space.m,
    paddingVertical: space.l,
    borderWidth: 1,
    borderColor: Colors.line2,
    borderRadius: radius.card,
  },
  pressed: { backgroundColor: Colors.primary01, borderColor: Colors.primary5 },
  picture: { width: 124, marginBottom: space.xs },
  small: { width: 96 },
  name: { ...type.name, textAlign: 'center', marginTop: space.xs },
  way: { ...type.text, color: Colors.text2, textAlign: 'center' },
});
