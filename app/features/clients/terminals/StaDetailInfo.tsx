import { StyleSheet, Text } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { lookOnlyNote } from '#/components/network/lookOnlyNote';
import { askName } from '#/components/overlay/askName';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { formatUnit } from '#/core/helpers/data';
import { formatDateTime } from '#/core/helpers/format';
import { macText } from '#/core/helpers/mac';
import { transformStaInfo } from '#/core/helpers/staInfo';
import { type ScreenProps, setParams } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useWrite } from '#/core/useWrite';
import type { StaInfo } from '#/model/clients/getStaInfoList';
import { checkClientName, renameClient } from '#/model/clients/renameClient';
import { clientsKey } from '#/model/readKeys';
import { BlockRow } from './BlockRow';
import { connectionOf, isWireless, signalOf } from './display';
import { LinkStrip } from './LinkStrip';

/** Traffic now through the cloud, so far on site. */
const trafficOf = (client: StaInfo, fromNimbo: boolean) => {
  const amount = (value: unknown) => formatUnit((Number(value) || 0) * (fromNimbo ? 1024 : 1)).replace(/(?=\D?$)/, ' ');
  return fromNimbo
    ? ([
        ['netInfo.downloadNow', `${amount(client.downlinkRate)}bps`],
        ['netInfo.uploadNow', `${amount(client.uplinkRate)}bps`],
      ] as const)
    : ([
        ['netInfo.received', `${amount(client.flowDown)}B`],
        ['netInfo.sent', `${amount(client.flowUp)}B`],
      ] as const);
};

/** One client: how it is connected, and what can be done about it. */
export default function StaDetailInfo({ route }: ScreenProps<'StaDetailInfo'>) {
  const t = I18n.t;
  const { item, network, fromNimbo, title } = route.params;
  const shown = transformStaInfo(item, fromNimbo);
  const name = title || shown.aliasNameShow;
  const rename = useWrite(
    async (alias: string) => {
      await renameClient(network, item.mac, alias);
      return alias;
    },
    clientsKey(network),
    (alias) => setParams(route, { title: alias, item: { ...item, alias } }),
  );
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
              askName({ title: t('homeDeviceInfo.editName'), name, check: checkClientName, onConfirm: rename.run }),
          }
        : undefined,
  });
  const signal = isWireless(shown) ? signalOf(shown.rssi) : undefined;
  const came = Number(shown.onlineTime);
  const facts: (readonly [key: string, value: string | number | undefined])[] = [
    ['netInfo.connType', connectionOf(shown)],
    ['Wi-Fi', item.ssid],
    ['netInfo.channel', shown.channel],
    ['netInfo.ipAddr', shown.ipT],
    ['netInfo.macAddr', macText(shown.mac)],
    ['netInfo.onlineSince', came ? formatDateTime(came, 'yyyy-MM-dd hh:mm') : ''],
    ...trafficOf(item, fromNimbo),
    ['netInfo.maker', item.manufacture || item.manufactureEn],
  ];
  return (
    <Screen>
      <LinkStrip {...{ client: item, name, network, fromNimbo, signal }} />
      <Rows>
        {signal ? (
          <Row
            title={t('netInfo.signal')}
            value={
              <Text style={[styles.signal, signal.level === 1 && styles.weak]}>
                {shown.rssi ? `${signal.text} · ${shown.rssi} dBm` : signal.text}
              </Text>
            }
          />
        ) : null}
        {facts.map(([key, value]) => (value ? <Row key={key} title={t(key)} value={value} /> : null))}
      </Rows>
      {signal ? <BlockRow {...{ network, fromNimbo, client: item, name }} /> : null}
    </Screen>
  );
}

const styles = StyleSheet.create({
  signal: { ...type.row, color: Colors.text2 },
  weak: { color: Colors.danger5 },
});
