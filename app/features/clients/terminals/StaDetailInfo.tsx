/*
 * Draws the page of one client from the record in the route parameters, without a read of its own.
 * `transformStaInfo` prepares that record for display, while traffic, renaming and blocking work
 * with the raw one. A new name is written first and then put into the route parameters, from which
 * the page draws itself again. Whether there is a signal decides the rows: wireless clients get
 * the signal and the block row, others a plain row with the kind of connection.
 */
import { StyleSheet, Text, View } from 'react-native';
import { clockNote } from '#/components/device/clockNote';
import { useHeader } from '#/components/header/useHeader';
import { lookOnlyNote } from '#/components/network/lookOnlyNote';
import { askName } from '#/components/overlay/askName';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { StatCard } from '#/components/screen/StatCard';
import { space, type } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import { Colors } from '#/core/constants/Colors';
import { bytesText } from '#/core/helpers/data';
import { formatDateTime } from '#/core/helpers/format';
import { macText } from '#/core/helpers/mac';
import { rateText } from '#/core/helpers/rates';
import { transformStaInfo } from '#/core/helpers/staInfo';
import { type ScreenProps, setParams } from '#/core/navigation';
import { I18n, withUnit } from '#/core/text/I18n';
import type { StaInfo } from '#/model/clients/getStaInfoList';
import { checkClientName, renameClient } from '#/model/clients/renameClient';
import { clientsKey } from '#/model/readKeys';
import { BlockRow } from './BlockRow';
import { connectionOf, isWireless, signalOf } from './display';
import { LinkStrip } from './LinkStrip';

/** Returns the present rates through the cloud, or total amounts on site. */
const trafficOf = (client: StaInfo, fromNimbo: boolean) => {
  // Scales the value by 1000 for `rateText`, so 2500 goes in as 2500000. A missing or unreadable
  // rate counts as 0, and the card still has something to show.
  const rate = (kilobits: unknown) => rateText((Number(kilobits) || 0) * 1000);
  const amount = (bytes: unknown) => bytesText(Number(bytes));
  if (fromNimbo) {
    return [
      { label: 'netInfo.downloadNow', value: rate(client.downlinkRate) },
      { label: 'netInfo.uploadNow', value: rate(client.uplinkRate) },
    ];
  }
  return [
    { label: 'netInfo.received', value: amount(client.flowDown) },
    { label: 'netInfo.sent', value: amount(client.flowUp) },
  ];
};

/**
 * Shows how a client is connected, its traffic and its addresses. The user can rename it, and keep it off the Wi-Fi.
 */
export default function StaDetailInfo({ route }: ScreenProps<'StaDetailInfo'>) {
  const t = I18n.t;
  const { item, network, fromNimbo, title } = route.params;
  const shownClient = transformStaInfo(item, fromNimbo);
  // The title in the route comes first, because a rename stores the new name there. An empty title
  // falls back to the alias from the record.
  const name = title || shownClient.aliasNameShow;
  // After the write both `title` and `item.alias` change in the route parameters, since the page
  // draws from these and not from the list of clients. If only one changed, the header and the
  // record handed to the other components would disagree about the name.
  const rename = useWrite(
    async (alias: string) => {
      await renameClient(network, item.mac, alias);
      // Handed on as the result so that the callback below receives the new name.
      return alias;
    },
    clientsKey(network),
    (alias) => setParams(route, { title: alias, item: { ...item, alias } }),
  );
  // The pencil needs the cloud and a network for which `lookOnlyNote` gives no note; otherwise the
  // header has no button. It is disabled while a rename runs, so that a second one cannot start
  // from here.
  useHeader({
    title: name,
    subtitle: network.networkName,
    right:
      fromNimbo && !lookOnlyNote(network)
        ? {
            label: t('homeDeviceInfo.editName'),
            icon: 'pencil',
            disabled: rename.isBusy,
            onPress: () =>
              askName({
                title: t('homeDeviceInfo.editName'),
                id: item.mac,
                name,
                check: checkClientName,
                onConfirm: rename.run,
              }),
          }
        : undefined,
  });
  // Stays undefined for a client that is not wireless, and the rows below test just that. An
  // `rssi` of -84 gives level 1, which is drawn in the danger colour; -75 gives level 2 and keeps
  // the normal one.
  const signal = isWireless(shownClient) ? signalOf(shownClient.rssi) : undefined;
  // A missing time becomes NaN and an empty one 0. Both are falsy, so `joiningTime` is an empty
  // text and its row is left out.
  const joinedAt = Number(shownClient.onlineTime);
  const joiningTime = joinedAt
    ? [formatDateTime(joinedAt, 'yyyy-MM-dd hh:mm'), clockNote('phone', network.timezone)].filter(Boolean).join(' · ')
    : '';
  // Leaves out each fact whose value is empty, undefined or 0, so callers can pass values
  // unchecked. Without a signal, `signal && …` is undefined and the Wi-Fi row disappears. Titles
  // serve as keys and must differ within one call.
  const rowsFor = (facts: (readonly [title: string, value?: string | number])[]) =>
    facts.map(([title, value]) => (value ? <Row key={title} title={title} value={value} /> : null));
  return (
    <Screen>
      <LinkStrip {...{ client: item, name, network, fromNimbo, signal }} />
      <View style={styles.traffic}>
        {trafficOf(item, fromNimbo).map(({ label, value }) => (
          <StatCard key={label} label={t(label)} value={value} />
        ))}
      </View>
      <Rows title={t('netInfo.connection')}>
        {signal ? (
          <Row
            title={t('netInfo.signal')}
            value={
              <Text style={[styles.signal, signal.level === 1 && styles.weak]}>
                {shownClient.rssi ? `${signal.text} · ${withUnit(shownClient.rssi, 'dBm')}` : signal.text}
              </Text>
            }
          />
        ) : (
          <Row title={connectionOf(shownClient)} />
        )}
        {rowsFor([
          ['Wi-Fi', signal && [item.ssid, shownClient.band].filter(Boolean).join(' · ')],
          [t('netInfo.channel'), shownClient.channel],
          [t('netInfo.onlineSince'), joiningTime],
        ])}
      </Rows>
      <Rows title={t('netInfo.address')}>
        {rowsFor([
          [t('netInfo.ipAddr'), shownClient.ipT],
          [t('netInfo.macAddr'), macText(shownClient.mac)],
          [t('netInfo.maker'), item.manufacture || item.manufactureEn],
        ])}
      </Rows>
      {signal ? <BlockRow {...{ network, fromNimbo, client: item, name }} /> : null}
    </Screen>
  );
}

const styles = StyleSheet.create({
  traffic: { flexDirection: 'row', gap: space.m },
  signal: { ...type.row, color: Colors.text2 },
  weak: { color: Colors.danger5 },
});
