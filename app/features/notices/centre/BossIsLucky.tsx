import { useEffect } from 'react';
import { StyleSheet, Text } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Card } from '#/components/screen/Card';
import { Screen } from '#/components/screen/Screen';
import { type } from '#/components/theme';
import type { ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { expireCurrentNotices } from '../registry/networkNotices';

/** Says how much money was paid back to the user. The cloud sends the amount as `createTime`. */
export default function BossIsLucky({ route: { params } }: ScreenProps<'BossIsLucky'>) {
  const t = I18n.t;
  const { warnTypeDesc, warnLog, createTime = '' } = params ?? {};
  useHeader({ title: t('bossIsLucky.title') });
  useEffect(() => () => expireCurrentNotices('BossIsLucky'), []);
  return (
    <Screen>
      <Card>
        {[warnTypeDesc, warnLog, t('bossIsLucky.moneyBack', { money: createTime }), t('bossIsLucky.tips')].map(
          (line, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: the lines never change places
            <Text key={index} style={styles.line}>
              {line}
            </Text>
          ),
        )}
      </Card>
    </Screen>
  );
}

const styles = StyleSheet.create({ line: { ...type.row, textAlign: 'center' } });
