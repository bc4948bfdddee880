/*
 * Draws a client's page entirely from the entry that the route brings along. It reads nothing
 * itself, so the figures stay the same while the page is open, and the caller has to pass the
 * whole entry. Texts that are empty or missing appear as a dash.
 */
import { StyleSheet, Text, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Iconfont } from '#/components/icon/Iconfont';
import { Card } from '#/components/screen/Card';
import { IconTile } from '#/components/screen/IconTile';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { StatusBadge } from '#/components/screen/StatusBadge';
import { space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { macText } from '#/core/helpers/mac';
import type { ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { speedOf, trafficOf } from './clientFigures';

/**
 * The page of a client at an access controller: its addresses, Wi-Fi, access point, speed and traffic, as they were in
 * the list.
 */
export default function AcStaDetailInfoEn({ route }: ScreenProps<'AcStaDetailInfoEn'>) {
  const t = I18n.t;
  const client = route.params.detailInfo;
  const mac = macText(client.mac);
  // With `||` an empty network name also gives way to the MAC address, which `??` would let
  // through as an empty title.
  useHeader({ title: client.ssid || mac });
  // The badge is fixed text and doesn't depend on a field of the client.
  return (
    <Screen>
      <Card style={styles.head}>
        <IconTile name="terminal" size={60} />
        <View style={styles.words}>
          <View style={styles.name}>
            <Text selectable style={type.name}>
              {mac}
            </Text>
            <StatusBadge tone="success" text={t('common.online')} />
          </View>
          <Text selectable style={type.text}>
            {client.ip || '–'}
          </Text>
        </View>
        <Iconfont name="wifi" color={Colors.primary5} />
      </Card>
      <Rows>
        <Row title="Wi-Fi" value={client.ssid || '–'} />
        <Row title={t('devDetailIntl.apMac')} value={macText(client.apMac) || '–'} />
        <Row title={t('devDetailIntl.speed')} value={speedOf(client)} />
        <Row title={t('devDetailIntl.traffic')} value={trafficOf(client)} />
      </Rows>
    </Screen>
  );
}

/**
 * `words` takes the width that the two icons leave. If the address and the badge don't fit there
 * side by side, `name` wraps the badge onto a second line, 2 below the first.
 */
const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'center', gap: space.l },
  words: { flex: 1, gap: 2 },
  name: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: space.s, rowGap: 2 },
});
