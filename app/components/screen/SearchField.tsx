import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { Iconfont } from '../icon/Iconfont';
import { fill, hintColor, radius, size, space, type } from '../theme';
import { Input, type InputProps } from './Input';

type Props = Pick<InputProps, 'value' | 'onChangeText' | 'onSubmitEditing' | 'autoFocus' | 'placeholder' | 'style'> & {
  /** The hint stands in the middle until the field is used. */
  centred?: boolean;
};

/**
 * A field for a search text, with a magnifying glass. With `centred`, its hint stands in the middle until the user
 * presses it.
 */
export function SearchField({ placeholder = I18n.t('Common.search'), centred, style, ...input }: Props) {
  const [isFocused, setFocused] = useState(false);
  const isHintCentred = centred && !isFocused && !input.value;
  return (
    <View style={style}>
      <Input
        icon={isHintCentred ? undefined : 'fangdajing'}
        clear
        placeholder={isHintCentred ? undefined : placeholder}
        accessibilityLabel={placeholder}
        returnKeyType="search"
        autoCorrect={false}
        role="searchbox"
        style={styles.box}
        onFocus={() => setFocused(true)}
        onBlur={() => setFocused(false)}
        {...input}
      />
      {isHintCentred ? (
        <View aria-hidden style={styles.hint}>
          <Iconfont name="fangdajing" size={20} color={Colors.text3} />
          <Text style={styles.words}>{placeholder}</Text>
        </View>
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  box: { minHeight: size.touch, borderRadius: radius.full, borderColor: Colors.bg1, backgroundColor: Colors.bg1 },
  hint: {
    ...fill,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: space.s,
    pointerEvents: 'none',
  },
  words: { ...type.row, color: hintColor },
});
