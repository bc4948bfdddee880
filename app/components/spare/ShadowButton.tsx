import {
  ActivityIndicator,
  Image,
  type ImageSourcePropType,
  type ImageStyle,
  type StyleProp,
  StyleSheet,
} from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { Button, type ButtonProps } from '../kit/Button';

type Props = Pick<ButtonProps, 'onPress' | 'disabled' | 'loading' | 'style' | 'textStyle'> & {
  value: string;
  /** A picture behind the label, in place of the blue. */
  backimg?: ImageSourcePropType;
  imgStyle?: StyleProp<ImageStyle>;
  submitting?: boolean;
  /** Adds a spinner while `submitting`. */
  isSubmitting?: boolean;
};

/**
 * The button that submits a form. While `submitting`, it can't be pressed and says that the form is being sent; with
 * `isSubmitting`, it then has a spinner, too.
 */
export const ShadowButton = ({
  value,
  style,
  textStyle,
  backimg,
  imgStyle,
  submitting,
  isSubmitting,
  ...rest
}: Props) =>
  submitting ? (
    <Button
      disabled
      icon={isSubmitting ? <ActivityIndicator aria-hidden size={16} color={Colors.text1} /> : null}
      style={[styles.waiting, style]}
      textStyle={[styles.waitingText, textStyle]}
    >
      {I18n.t('common.submitting')}
    </Button>
  ) : (
    <Button
      {...rest}
      type="primary"
      icon={backimg ? <Image source={backimg} resizeMode="stretch" style={[styles.picture, imgStyle]} /> : null}
      style={[backimg ? styles.area : styles.bar, style]}
      textStyle={textStyle}
    >
      {value}
    </Button>
  );

const styles = StyleSheet.create({
  area: { width: 254, height: 70, borderWidth: 0, backgroundColor: 'transparent' },
  picture: { position: 'absolute', width: '100%', height: '100%' },
  // Stands in the same place as a picture with its margins.
  bar: { width: 252, marginHorizontal: 1, marginVertical: 13 },
  waiting: { width: 252, height: 40, minHeight: 40, borderWidth: 0, backgroundColor: Colors.text4 },
  waitingText: { color: Colors.text1 },
});
