import type { Ref } from 'react';
import { type StyleProp, StyleSheet, type TextInput, type TextStyle, type ViewStyle } from 'react-native';
import { isValidIpAddress } from '#/core/helpers/ipv4';
import { I18n } from '#/core/text/I18n';
import { checkSceneAliasName, checkSsid, checkWifiPassword } from '#/model/validators';
import { Field } from '../screen/Field';
import { Input, type InputProps } from '../screen/Input';
import { useText } from '../screen/useText';

type Rule = 'ip' | 'ssidName' | 'ssidNameScene' | 'ssidPassword' | 'aliasName' | 'other';

type Props = Omit<InputProps, 'ref' | 'icon' | 'onToggleSecure' | 'eyeStyle' | 'unit' | 'error' | 'clear'> & {
  ref?: Ref<TextInput>;
  iconName?: string;
  /** Called after `onBlur`. */
  onBlurExtra?: () => void;
  /** Shows the eye. Pressing it calls `togglePassword`, which has to flip `secureTextEntry`. */
  passwordInput?: boolean;
  togglePassword?: () => void;
  eyeViewStyle?: StyleProp<ViewStyle>;
  autoCheckType?: Rule;
  checkRuleFunc?: (text: string) => boolean;
  textStyle?: StyleProp<TextStyle>;
};

const rules: Record<Exclude<Rule, 'other'>, (text: string) => boolean> = {
  ip: isValidIpAddress,
  ssidName: checkSsid,
  ssidNameScene: checkSsid,
  ssidPassword: checkWifiPassword,
  aliasName: checkSceneAliasName,
};

const help: Record<Rule, string> = {
  ip: 'components.needsIp',
  ssidName: 'components.needsSsid',
  ssidNameScene: 'components.needsSsid',
  ssidPassword: 'components.needsWifiPassword',
  aliasName: 'components.needsShortName',
  other: 'components.needsOther',
};

/** Returns what would be right if the text breaks the rule. An empty field isn't wrong yet. */
export const complaint = (text: string, rule?: Rule, isValid?: (text: string) => boolean): string | undefined => {
  if (!rule || !text) return undefined;
  const followsRule = rule === 'other' ? (isValid?.(text) ?? true) : rules[rule](text);
  return followsRule ? undefined : I18n.t(help[rule]);
};

/**
 * A text field that shows a complaint below it while `autoCheckType` or `checkRuleFunc` finds a fault. It only warns:
 * the form has to check again before saving.
 */
export function FormInput({
  iconName,
  onBlur,
  onBlurExtra,
  passwordInput,
  togglePassword,
  eyeViewStyle,
  autoCheckType,
  checkRuleFunc,
  secureTextEntry,
  defaultValue,
  value,
  onChangeText,
  style,
  ...input
}: Props) {
  const [text, change] = useText(value, defaultValue, onChangeText);
  return (
    <Field error={complaint(text, autoCheckType, checkRuleFunc)} style={styles.row}>
      <Input
        {...input}
        icon={iconName}
        value={text}
        // Never undefined for a password: the field would clean what the user types, as it does with other texts.
        secureTextEntry={passwordInput ? !!secureTextEntry : secureTextEntry}
        eyeStyle={eyeViewStyle}
        onToggleSecure={passwordInput ? togglePassword : undefined}
        onChangeText={change}
        onBlur={(event) => {
          onBlur?.(event);
          onBlurExtra?.();
        }}
        style={style}
      />
    </Field>
  );
}

const styles = StyleSheet.create({ row: { alignSelf: 'stretch' } });
