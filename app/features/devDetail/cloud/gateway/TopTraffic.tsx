import { StyleSheet, Text, View } from 'react-native';
import { Card } from '#/components/screen/Card';
import { space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { bytesText } from '#/core/helpers/data';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { type CloudRequest, cloudCall, demandList, route } from '#/services/cloud/cloudCall';
import type { DevicePage } from '../../common/devicePage';
import { deviceKey } from '../../common/useDevice';
import { askAbout } from '../blocks/deviceFigures';

type Kind = 'App' | 'Client';

/** In bytes. */
type Share = { name: string; up: number; down: number };

const getTop = cloudCall(
  (sn: string, kind: Kind): CloudRequest<{ data: Share[] }> => ({
    method: 'GET',
    route: route`/logbiz/api/vu/flow/top?sn=${sn}&kind=${kind}&access_token=`,
    timeout: 8000,
  }),
);

const MAX_ENTRIES = 5;

const titles = { App: 'devDetailIntl.topApps', Client: 'devDetailIntl.topClients' };

/**
 * A card with the applications or clients that used the gateway's Internet line most during the last day. There is no
 * card if none are known: not every cloud has this service.
 */
export function TopTraffic({ page, kind }: { page: DevicePage; kind: Kind }) {
  const t = I18n.t;
  const { data: top = [] } = useRead([...deviceKey(page), 'top', kind], async () => {
    const { data } = await askAbout(page, (sn) => getTop(sn, kind));
    return demandList(data)
      .map(({ name, up, down }) => ({ name, bytes: up + down }))
      .sort((a, b) => b.bytes - a.bytes)
      .slice(0, MAX_ENTRIES);
  });
  if (!top.length) return null;
  return (
    <Card title={t(titles[kind])} more={t('devDetailIntl.last24hours')}>
      {top.map(({ name, bytes }) => (
        <View key={name} accessible style={styles.line}>
          <View style={styles.words}>
            <Text numberOfLines={1} style={styles.name}>
              {name}
            </Text>
            <Text style={type.note}>{bytesText(bytes)}</Text>
          </View>
          <View style={styles.groove}>
            <View style={[styles.bar, { width: `${(100 * bytes) / (top[0]?.bytes || 1)}%` }]} />
          </View>
        </View>
      ))}
    </Card>
  );
}

const styles = StyleSheet.create({
  line: { gap: space.xs },
  words: { flexDirection: 'row', alignItems: 'center', gap: space.s },
  name: { ...type.text, flex: 1 },
  groove: { height: 6, borderRadius: 3, backgroundColor: Colors.line2 },
  bar: { height: 6, borderRadius: 3, backgroundColor: Colors.primary5 },
});
