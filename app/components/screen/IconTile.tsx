/*
 * Draws an icon in the middle of a square, or of a circle if `round`, with ground and icon
 * coloured by one tone. The icon takes 0.55 of the size, rounded: 44 gives 24. The caller's
 * `style` comes last and wins.
 */
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { Iconfont, type IconName } from '../icon/Iconfont';
import { radius, type Tone, tones } from '../theme';

type Props = {
  name: IconName | (string & {});
  tone?: Tone;
  size?: number;
  round?: boolean;
  style?: StyleProp<ViewStyle>;
};

/** An icon on a tinted ground. */
export const IconTile = ({ name, tone = 'primary', size = 44, round, style }: Props) => (
  <View
    style={[
      { alignItems: 'center', justifyContent: 'center', borderRadius: radius.tile },
      { width: size, height: size, backgroundColor: tones[tone].ground },
      round && { borderRadius: size / 2 },
      style,
    ]}
  >
    <Iconfont name={name} size={Math.round(size * 0.55)} color={tones[tone].text} />
  </View>
);
