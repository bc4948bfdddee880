import {
  type StyleProp,
  StyleSheet,
  Text,
  type TextInputProps,
  type TextStyle,
  View,
  type ViewStyle,
} from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { Iconfont } from '../icon/Iconfont';
import { Press } from '../kit/Press';
import { Field } from '../screen/Field';
import { Input } from '../screen/Input';
import { fieldBox, hintColor, type } from '../theme';

type Props = Pick<
  TextInputProps,
  | 'placeholder'
  | 'value'
  | 'onChangeText'
  | 'keyboardType'
  | 'clearButtonMode'
  | 'returnKeyType'
  | 'multiline'
  | 'maxLength'
  | 'editable'
> & {
  headTitle?: string;
  isRequiedTips?: boolean;
  /** The text of a block that isn't editable. */
  textValue?: string;
  /** The whole block is a button, which opens a picker or a prompt. */
  isTouchClick?: boolean;
  touchCliciCallBack?: () => void;
  textInputWrapStyle?: StyleProp<TextStyle>;
  inputWrapStyle?: StyleProp<ViewStyle>;
  /** Says what would be right. */
  errorMsg?: string;
};

/**
 * A text field with a title above it. With `isTouchClick` the user can't type: a press calls `touchCliciCallBack`,
 * which lets him choose a value.
 */
export function FormInputWrap({
  headTitle,
  isRequiedTips,
  textValue,
  isTouchClick,
  touchCliciCallBack,
  textInputWrapStyle,
  inputWrapStyle,
  errorMsg,
  editable = true,
  placeholder,
  ...input
}: Props) {
  const block = (
    <Field label={headTitle} required={isRequiedTips} error={errorMsg}>
      {isTouchClick ? (
        <View style={[fieldBox, inputWrapStyle]}>
          <Text numberOfLines={2} style={[styles.text, !textValue && styles.hint, textInputWrapStyle]}>
            {textValue || placeholder}
          </Text>
          <Iconfont name="xia" size={22} color={Colors.text3} />
        </View>
      ) : (
        <Input
          {...input}
          editable={editable}
          value={editable ? input.value : (textValue ?? input.value)}
          placeholder={placeholder}
          textStyle={textInputWrapStyle}
          style={inputWrapStyle}
        />
      )}
    </Field>
  );
  return isTouchClick ? <Press onPress={touchCliciCallBack}>{block}</Press> : block;
}

const styles = StyleSheet.create({
  text: { ...type.row, flex: 1 },
  hint: { color: hintColor },
});
