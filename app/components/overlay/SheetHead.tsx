import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { I18n } from '#/core/text/I18n';
import { Iconfont } from '../icon/Iconfont';
import { Press } from '../kit/Press';
import { size, space, type } from '../theme';

type Props = { title?: string; onClose?: () => void; right?: ReactNode };

/** The head of a bottom sheet: its title and its close button. */
export const SheetHead = ({ title, onClose, right }: Props) => (
  <View style={styles.head}>
    <View style={styles.words}>
      <Text role="heading" numberOfLines={2} style={type.header}>
        {title}
      </Text>
    </View>
    {right}
    {onClose ? (
      <Press aria-label={I18n.t('components.close')} onPress={onClose} style={styles.close}>
        <Iconfont name="guanbi" />
      </Press>
    ) : null}
  </View>
);

const styles = StyleSheet.create({
  head: {
    flexDirection: 'row',
    alignItems: 'center',
    minHeight: 56,
    paddingLeft: space.l,
    paddingRight: space.s,
  },
  words: { flex: 1, minWidth: 0, paddingVertical: space.m },
  close: { width: size.touch, height: size.touch, alignItems: 'center', justifyContent: 'center' },
});
