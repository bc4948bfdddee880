import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { Iconfont, type IconName } from '../icon/Iconfont';
import { Button } from '../kit/Button';
import { space, type } from '../theme';
import { Card } from './Card';

type Props = {
  icon?: IconName | (string & {});
  /** In place of the icon. */
  picture?: ReactNode;
  title: string;
  text?: string;
  action?: string;
  onAction?: () => void;
  /** The action is under way. */
  isBusy?: boolean;
  /** Without a card of its own. */
  bare?: boolean;
};

/** Says that there is nothing to show yet, with a button for what would change that. */
export function Empty({ icon = 'kong', picture, title, text, action, onAction, isBusy, bare }: Props) {
  const content = (
    <View style={styles.message}>
      {picture ?? <Iconfont name={icon} size={40} color={Colors.text3} />}
      <View style={styles.words}>
        <Text role="heading" numberOfLines={3} style={styles.title}>
          {title}
        </Text>
        {text ? <Text style={styles.text}>{text}</Text> : null}
      </View>
      {action && onAction ? (
        <Button loading={isBusy} onPress={onAction} style={styles.button}>
          {action}
        </Button>
      ) : null}
    </View>
  );
  return bare ? content : <Card>{content}</Card>;
}

const styles = StyleSheet.create({
  message: { alignItems: 'center', gap: space.l, paddingVertical: space.m, paddingHorizontal: space.xs },
  words: { alignItems: 'center', gap: 6 },
  title: { ...type.name, textAlign: 'center' },
  text: { ...type.text, color: Colors.text2, textAlign: 'center' },
  button: { minWidth: 120, paddingHorizontal: space.xl },
});
