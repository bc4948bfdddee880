import { type StyleProp, StyleSheet, Text, type TextStyle, View, type ViewStyle } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { Press } from '#/components/kit/Press';
import { usePageWidth } from '#/components/pageWidth';
import { space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { type FrameProps, QuestionFrame } from './QuestionFrame';

export type ChoiceProps = FrameProps & {
  selectionList?: string[];
  /** Style of each option. */
  checkBoxStyle?: StyleProp<ViewStyle>;
  /** Style of the area around the options; with `checkContainerStyle` also of each option. */
  containerStyle?: StyleProp<ViewStyle>;
  checkContainerStyle?: boolean;
  /** Style of the options' texts, if `checkTextStyle` is set. */
  textStyle?: StyleProp<TextStyle>;
  checkTextStyle?: boolean;
};

type Props = ChoiceProps & {
  several?: boolean;
  isChosen: (number: number) => boolean;
  onPress: (number: number) => void;
};

const marks = {
  one: ['radiobox-marked', 'radiobox-blank'],
  several: ['checkbox-marked', 'checkbox-blank-outline'],
} as const;

/**
 * A question with its options, of which one or several can be chosen. They are numbered from 1. `containerStyle` and
 * `textStyle` apply to each option only with `checkContainerStyle` and `checkTextStyle`.
 */
export function Options({
  selectionList = [],
  checkBoxStyle,
  containerStyle,
  checkContainerStyle,
  textStyle,
  checkTextStyle,
  several,
  isChosen,
  onPress,
  ...frame
}: Props) {
  const width = usePageWidth();
  const [on, off] = marks[several ? 'several' : 'one'];
  return (
    <QuestionFrame {...frame} style={containerStyle}>
      <View role={several ? 'group' : 'radiogroup'} aria-label={frame.title}>
        {selectionList.map((text, index) => {
          const chosen = isChosen(index + 1);
          return (
            <Press
              // biome-ignore lint/suspicious/noArrayIndexKey: an option is known by its place
              key={index}
              role={several ? 'checkbox' : 'radio'}
              aria-checked={chosen}
              onPress={() => onPress(index + 1)}
              style={[styles.option, { width: width - 30 }, checkContainerStyle && containerStyle, checkBoxStyle]}
              pressedStyle={styles.pressed}
            >
              <Iconfont name={chosen ? on : off} color={chosen ? Colors.primary5 : Colors.text3} />
              <Text style={[styles.text, checkTextStyle && textStyle]}>{text}</Text>
            </Press>
          );
        })}
      </View>
    </QuestionFrame>
  );
}

const styles = StyleSheet.create({
  option: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.m,
    maxWidth: '100%',
    minHeight: 44,
    paddingHorizontal: space.l,
    paddingVertical: space.s,
  },
  pressed: { backgroundColor: Colors.bg1 },
  text: { ...type.row, flex: 1 },
});
