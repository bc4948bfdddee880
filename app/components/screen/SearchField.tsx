import { StyleSheet } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { radius, size } from '../theme';
import { Input, type InputProps } from './Input';

type Props = Pick<InputProps, 'value' | 'onChangeText' | 'onSubmitEditing' | 'autoFocus' | 'placeholder' | 'style'>;

export function SearchField({ placeholder = I18n.t('Common.search'), style, ...input }: Props) {
  return (
    <Input
      icon="fangdajing"
      clear
      placeholder={placeholder}
      returnKeyType="search"
      autoCorrect={false}
      role="searchbox"
      style={[styles.box, style]}
      {...input}
    />
  );
}

const styles = StyleSheet.create({
  box: { minHeight: size.touch, borderRadius: radius.full, borderColor: Colors.bg1, backgroundColor: Colors.bg1 },
});
