import { StyleSheet, Text, View } from 'react-native';
import { Button } from '#/components/kit/Button';
import { Card } from '#/components/screen/Card';
import { IconTile } from '#/components/screen/IconTile';
import { Screen } from '#/components/screen/Screen';
import { space, type } from '#/components/theme';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { getSchemeCount } from './schemeService';
import { schemesKey } from './useSavedSchemes';

const words = (key: string, params?: object) => I18n.t(`makeSchemes.${key}`, params);

/**
 * Explains what quotes are when the user opens them for the first time, and how many there are already. A button leads
 * on.
 */
export function Introduction({ onEnter }: { onEnter: () => void }) {
  const account = store.getState().app.nimboAuth?.account;
  const { data } = useRead(schemesKey(account ?? '', 'count'), getSchemeCount);
  return (
    <Screen
      foot={
        <Button type="primary" onPress={onEnter}>
          {words('begin')}
        </Button>
      }
    >
      <Card style={styles.card}>
        <IconTile name="clipboard-list" size={72} round />
        <Text role="heading" style={styles.title}>
          {words('introTitle')}
        </Text>
        <Text style={styles.text}>{words('introText')}</Text>
        <View>
          {account ? <Text style={styles.note}>{account}</Text> : null}
          {data ? <Text style={styles.note}>{words('introCount', { count: data.schemeCount })}</Text> : null}
        </View>
      </Card>
    </Screen>
  );
}

const styles = StyleSheet.create({
  card: { alignItems: 'center', gap: space.l, paddingVertical: space.xxl },
  title: { ...type.title, textAlign: 'center' },
  text: { ...type.text, textAlign: 'center' },
  note: { ...type.note, textAlign: 'center' },
});
