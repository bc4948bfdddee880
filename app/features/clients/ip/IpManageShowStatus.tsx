import { useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Card } from '#/components/screen/Card';
import { Empty } from '#/components/screen/Empty';
import { Reading } from '#/components/screen/Reading';
import { Screen } from '#/components/screen/Screen';
import { SearchField } from '#/components/screen/SearchField';
import { space, type } from '#/components/theme';
import type { ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getSmartSceneIpSegs } from '#/services/cloud/ipManagement';
import { callInTenant } from '#/services/cloud/tenants';
import { getTypesNum } from '#/services/switch/cloud/ports';
import { IpClientLines } from './AddressCard';
import { type CellClient, getIpStaList, getSegAllIpList, macsIn, refreshNetStaInfo } from './ipCells';
import { useIpClients } from './useIpClients';

type Conflict = { ip: string; clients: CellClient[] };

const named = (client: CellClient, ip: string): CellClient => ({ ...client, clientAlias: client.alias, ip });

/** The addresses that several clients claim: in the ranges that are managed, and what the alarm names. */
const readConflicts = async (network: NetworkRecord, noticeData: object = {}): Promise<Conflict[]> => {
  await refreshNetStaInfo(network);
  const ranges = await callInTenant(network, () => getSmartSceneIpSegs(network));
  if (!ranges.success) throw new Error(ranges.msg);
  const found = new Map<string, CellClient[]>();
  for (const range of (ranges.data ?? []).filter(({ existConflict }) => existConflict)) {
    const { success, msg, data } = await getSegAllIpList(network, range);
    if (!success) throw new Error(msg);
    for (const { ip, mac, status } of data) {
      if (status !== 'conflict') continue;
      const clients = await getIpStaList(network, mac);
      found.set(
        ip,
        clients.length ? clients.map((client) => named(client, ip)) : macsIn(mac).map((one) => ({ mac: one, ip })),
      );
    }
  }
  const seen = new Set([...found.values()].flat().map(({ mac }) => mac));
  const told = macsIn(JSON.stringify(noticeData)).filter((mac) => !seen.has(mac));
  if (told.length && !found.size) {
    const clients = await getIpStaList(network, [...new Set(told)].join(','));
    if (clients.length)
      found.set(
        '',
        clients.map((client) => named(client, '')),
      );
  }
  return [...found].map(([ip, clients]) => ({ ip, clients }));
};

/** Which clients quarrel over an address. */
export default function IpManageShowStatus({ route }: ScreenProps<'IpManageShowStatus'>) {
  const t = I18n.t;
  const { network, noticeData } = route.params;
  useHeader({ title: t('IpManageShowStatus.title'), subtitle: network.networkName });
  const [typed, setTyped] = useState('');
  const read = useRead(['ipConflicts', network.lnid], () => readConflicts(network, noticeData));
  const kinds = useRead(['clientKinds'], () => getTypesNum()).data?.data ?? [];
  const { picker, actions } = useIpClients({ network, isStatic: false, kinds, onChanged: () => void read.refetch() });
  const wanted = typed.trim().toLowerCase();
  const fits = ({ ip, clients }: Conflict) =>
    [ip, ...clients.flatMap(({ mac, clientAlias }) => [mac, clientAlias])].some((word) =>
      word?.toLowerCase().includes(wanted),
    );
  return (
    <Screen
      refreshing={read.isRefetching}
      onRefresh={() => void read.refetch()}
      top={
        (read.data?.length ?? 0) > 3 ? (
          <SearchField
            value={typed}
            onChangeText={setTyped}
            placeholder={t('IpManageShowStatus.ipSearchTip')}
            style={styles.search}
          />
        ) : undefined
      }
      foot={
        read.data ? (
          <Button loading={read.isRefetching} onPress={() => void read.refetch()}>
            {t('IpManageShowStatus.checkAgain')}
          </Button>
        ) : undefined
      }
    >
      <Reading
        read={read}
        failure={t('IpManageShowStatus.notRead')}
        isEmpty={(conflicts) => !conflicts.length}
        empty={
          <Empty
            icon="zhengque"
            title={t('IpManageShowStatus.noConflict')}
            text={t('IpManageShowStatus.noConflictText')}
          />
        }
      >
        {(conflicts) => (
          <>
            <Text style={type.text}>{t('IpManageShowStatus.whatToDo')}</Text>
            {conflicts.filter(fits).map(({ ip, clients }) => (
              <Card key={ip} title={ip || t('IpManageShowStatus.ipConfict')}>
                {clients.map((client) => (
                  <IpClientLines key={client.mac} client={client} {...actions} />
                ))}
              </Card>
            ))}
          </>
        )}
      </Reading>
      {picker}
    </Screen>
  );
}

const styles = StyleSheet.create({ search: { paddingBottom: space.m } });
