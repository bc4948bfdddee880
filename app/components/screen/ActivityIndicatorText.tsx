import { ActivityIndicator, type StyleProp, Text, type TextStyle, View, type ViewStyle } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';

type Props = {
  text?: string;
  color?: string;
  size?: 'small' | 'large' | number;
  marginTop?: number;
  activetyWrap?: StyleProp<ViewStyle>;
  loading?: StyleProp<ViewStyle>;
  textStyle?: StyleProp<TextStyle>;
};

/** A spinner with a line of text under it. */
export const ActivityIndicatorText = ({
  text = '',
  color = Colors.primary5,
  size = 'large',
  marginTop = 30,
  activetyWrap,
  loading,
  textStyle,
}: Props) => (
  <View role="status" style={[{ alignItems: 'center', marginTop }, activetyWrap]}>
    <ActivityIndicator
      aria-label={text || I18n.t('Common.loading')}
      size={size}
      color={color}
      style={[{ marginTop: 20 }, loading]}
    />
    {text ? (
      <Text style={[{ marginTop: 10, fontWeight: '400', fontSize: 12, lineHeight: 16, color }, textStyle]}>{text}</Text>
    ) : null}
  </View>
);
