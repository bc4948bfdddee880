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
  /** Runs beside the field's own check when it is left. */
  onBlurExtra?: () => void;
  /** Shows the eye, whose owner flips `secureTextEntry`. */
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

/** What would be right, when the text breaks the rule. An empty field is not wrong yet. */
export const complaint = (text: string, rule?: Rule, own?: (text: string) => boolean): string | undefined => {
  if (!rule || !text) return undefined;
  const valid = rule === 'other' ? (own?.(text) ?? true) : rules[rule](text);
  return valid ? undefined : I18n.t(help[rule]);
};

/** One input row. Its check warns and stops nothing: the owner checks again before it saves. */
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
