import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { clockNote } from '#/components/device/clockNote';
import { DeviceRow } from '#/components/device/DeviceRow';
import { useHeader } from '#/components/header/useHeader';
import { Empty } from '#/components/screen/Empty';
import { LongList } from '#/components/screen/LongList';
import { Reading } from '#/components/screen/Reading';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { macText } from '#/core/helpers/mac';
import type { ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { RunVerdict } from './RunVerdict';
import { type ChangedPoint, type RadioChange, zarGetResultDetail } from './zarGetResultDetail';

const bands: Record<string, string> = { 1: '2.4 GHz', 2: '5 GHz' };

/** Shows the settings of a radio before and after the Wi-Fi was optimised. */
const RadioChanges = ({ radio: { radioId, changeList } }: { radio: RadioChange }) => (
  <Row
    title={
      <View style={styles.radio}>
        <Text style={type.label}>{bands[radioId] ?? I18n.t('zarMgr.radio', { radioId })}</Text>
        {changeList.map(({ name, old: oldValue, new: newValue }) => {
          const isSame = `${oldValue}` === `${newValue}`;
          return (
            <View key={name} style={styles.change}>
              <Text style={[type.text, styles.name]}>{name}</Text>
              <Text style={isSame ? styles.same : type.label}>
                {oldValue} → {newValue === '' ? '–' : newValue}
              </Text>
            </View>
          );
        })}
        {changeList.length ? null : <Text style={type.note}>{I18n.t('zarMgr.unchanged')}</Text>}
      </View>
    }
  />
);

const Point = ({ point }: { point: ChangedPoint }) => (
  <Rows style={styles.point}>
    <DeviceRow
      device={{ deviceType: point.productClass, serialNumber: point.sn }}
      name={point.aliasName || point.sn || point.mac}
      notes={[[point.productClass, point.sn].filter(Boolean).join(' · '), macText(point.mac)]}
    />
    {point.rlst.map((radio) => (
      <RadioChanges key={radio.radioId} radio={radio} />
    ))}
  </Rows>
);

/** Shows what the last optimisation of the Wi-Fi has changed at each access point, radio by radio. */
export default function ZarLastDetailPage({ route }: ScreenProps<'ZarLastDetailPage'>) {
  const { network, fromNimbo = true } = route.params;
  useHeader({ title: I18n.t('zarMgr.lastRun'), subtitle: network.networkName });
  // What an earlier visit has read may belong to the previous run.
  const [openedAt] = useState(Date.now);
  const query = useRead(['zar detail', network.lnid, `${fromNimbo}`, openedAt], async () => {
    const { code, msg, data } = await zarGetResultDetail(network, fromNimbo);
    if (!data) throw Object.assign(new Error(msg), { code });
    return data;
  });
  const { data, refetch } = query;
  if (!data) {
    return (
      <Screen onRefresh={refetch}>
        <Reading query={query} failure={I18n.t('zarMgr.getResultFail')}>
          {() => null}
        </Reading>
      </Screen>
    );
  }
  return (
    <Screen scroll={false}>
      <LongList
        data={data.apList}
        keyExtractor={({ sn, mac }) => sn || mac}
        contentContainerStyle={styles.page}
        ListHeaderComponent={
          <View style={styles.point}>
            <RunVerdict
              percent={data.lastOptPercent}
              points={data.lastOptApNum}
              time={[data.lastOptTime, clockNote('project', network.timezone)].filter(Boolean).join(' · ')}
            />
          </View>
        }
        ListEmptyComponent={<Empty icon="wifi" title={I18n.t('zarMgr.noChanges')} />}
        renderItem={({ item }) => <Point point={item} />}
      />
    </Screen>
  );
}

const styles = StyleSheet.create({
  page: { padding: space.l },
  point: { marginBottom: space.m },
  radio: { gap: space.xs },
  change: { flexDirection: 'row', gap: space.m },
  name: { flex: 1 },
  same: { ...type.text, color: Colors.text2 },
});
