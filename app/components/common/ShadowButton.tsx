import {
  ActivityIndicator,
  Image,
  type ImageSourcePropType,
  type ImageStyle,
  type StyleProp,
  StyleSheet,
  Text,
  type TextStyle,
  View,
  type ViewStyle,
} from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { Press } from '../kit/Press';
import { shadow, space } from '../theme';

type Props = {
  value: string;
  onPress?: () => void;
  style?: StyleProp<ViewStyle>;
  textStyle?: StyleProp<TextStyle>;
  /** A picture behind the label, in place of the blue bar. */
  backimg?: ImageSourcePropType;
  imgStyle?: StyleProp<ImageStyle>;
  submitting?: boolean;
  /** With a spinner while submitting. */
  isSubmitting?: boolean;
};

/** A submit button that casts a shadow. */
export const ShadowButton = ({
  value,
  onPress,
  style,
  textStyle,
  backimg,
  imgStyle,
  submitting,
  isSubmitting = false,
}: Props) =>
  submitting ? (
    <View role="button" aria-disabled aria-busy style={[styles.waiting, style]}>
      {isSubmitting ? <ActivityIndicator aria-hidden size={16} color={Colors.text1} /> : null}
      <Text style={[styles.waitingText, textStyle]}>{I18n.t('common.submitting')}</Text>
    </View>
  ) : (
    <Press onPress={onPress} style={[styles.area, style]}>
      {backimg ? (
        <Image source={backimg} resizeMode="stretch" style={[styles.picture, imgStyle]} />
      ) : (
        <View style={styles.bar} />
      )}
      <Text style={[styles.text, textStyle]}>{value}</Text>
    </Press>
  );

const styles = StyleSheet.create({
  area: { width: 254, height: 70, alignItems: 'center', justifyContent: 'center' },
  picture: { position: 'absolute', width: '100%', height: '100%' },
  bar: {
    position: 'absolute',
    left: 1,
    right: 1,
    top: 13,
    height: 44,
    borderRadius: 22,
    backgroundColor: Colors.primary5,
    ...shadow.floating,
  },
  text: { fontSize: 16, lineHeight: 22, fontWeight: '600', color: Colors.bg3 },
  waiting: {
    width: 252,
    height: 40,
    flexDirection: 'row',
    gap: space.s,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 20,
    backgroundColor: Colors.text4,
  },
  waitingText: { fontSize: 16, lineHeight: 22, color: Colors.text1 },
});
