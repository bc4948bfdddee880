import { useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Empty } from '#/components/screen/Empty';
import { Reading } from '#/components/screen/Reading';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { StatusBadge } from '#/components/screen/StatusBadge';
import { sameMac } from '#/core/helpers/mac';
import { clientName, transformStaInfo } from '#/core/helpers/staInfo';
import { toast } from '#/core/helpers/toast';
import { back, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { ClientRow, isWireless, useClients, useFilters, useIsOwn } from '#/features/clients';
import type { StaInfo } from '#/model/clients/getStaInfoList';
import { filterFor } from '#/model/clients/staFilter';
import { useBlock } from './useBlock';

/** Lists the clients on the home's Wi-Fi. The user marks some, and a button blocks them. */
export default function UserBlackConfig({ route }: ScreenProps<'UserBlackConfig'>) {
  const t = I18n.t;
  const { network } = route.params;
  useHeader({ title: t('blackList.blackAddName'), subtitle: network.networkName });
  const [markedMacs, setMarkedMacs] = useState<string[]>([]);
  const toggle = (mac: string) =>
    setMarkedMacs((current) =>
      current.includes(mac) ? current.filter((markedMac) => markedMac !== mac) : [...current, mac],
    );
  const query = useClients(network, true);
  const isOwn = useIsOwn(network, query.data);
  const filtersQuery = useFilters(network, true);
  const filters = filtersQuery.data;
  const blockedClients = filters ? filterFor(filters).macList : [];
  const isBlocked = (client: StaInfo) => blockedClients.some(({ mac }) => sameMac(mac, client.mac));
  const selectableOf = (staList: StaInfo[] = []) =>
    staList
      .filter((client) => isWireless(transformStaInfo(client, true)) && !isBlocked(client))
      .sort((a, b) => clientName(a).localeCompare(clientName(b)));
  const { run, isBusy } = useBlock(network, () => {
    toast.success(t('homeDeviceInfo.addOk'));
    back(route);
  });
  const chosenClients = selectableOf(query.data?.staList).filter(({ mac }) => markedMacs.includes(mac));
  const block = () =>
    run(
      chosenClients.map((client) => ({ mac: client.mac, name: clientName(client) })),
      true,
    );
  return (
    <Screen
      isLocked={isBusy}
      foot={
        <Button type="primary" disabled={!chosenClients.length} loading={isBusy} onPress={block}>
          {chosenClients.length
            ? t('blackList.blockCount', { count: chosenClients.length })
            : t('homeDeviceInfo.block')}
        </Button>
      }
      refreshing={query.isRefetching}
      onRefresh={() => void query.refetch()}
    >
      <Reading
        // Without the filters, blocked clients would be listed and then vanish.
        query={filtersQuery.isPending ? { ...query, data: undefined } : query}
        failure={t('netInfo.clientsNotRead')}
        isEmpty={({ staList }) => !selectableOf(staList).length}
        empty={<Empty icon="devices" title={t('netInfo.noClients')} text={t('netInfo.noClientsText')} />}
      >
        {({ staList }) => (
          <Rows>
            {selectableOf(staList).map((client) => (
              <ClientRow
                key={client.mac}
                client={client}
                fromNimbo
                note={client.manufacture || t('common.online')}
                badge={isOwn(client) ? <StatusBadge text={t('netInfo.local')} /> : undefined}
                several
                chosen={markedMacs.includes(client.mac)}
                disabled={isOwn(client)}
                onPress={() => toggle(client.mac)}
              />
            ))}
          </Rows>
        )}
      </Reading>
    </Screen>
  );
}
