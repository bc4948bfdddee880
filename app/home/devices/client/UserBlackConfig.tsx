import { useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Toast } from '#/components/overlay/Toast';
import { Empty } from '#/components/screen/Empty';
import { MarkList } from '#/components/screen/MarkList';
import { Reading } from '#/components/screen/Reading';
import { Screen } from '#/components/screen/Screen';
import { StatusBadge } from '#/components/screen/StatusBadge';
import { transformStaInfo } from '#/core/helpers/staInfo';
import { back, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import {
  ClientRow,
  filterFor,
  isWireless,
  type StaInfo,
  sameMac,
  useClients,
  useFilters,
  useIsOwn,
} from '#/features/clients';
import { useBlock } from './useBlock';

/** Chooses clients that may no longer join the home's Wi-Fi. */
export default function UserBlackConfig({ route }: ScreenProps<'UserBlackConfig'>) {
  const t = I18n.t;
  const { network } = route.params;
  useHeader({ title: t('blackList.blackAddName'), subtitle: network.networkName });
  const isOwn = useIsOwn();
  const [marked, setMarked] = useState<string[]>([]);
  const read = useClients(network, true);
  const filters = useFilters(network, true).data;
  const blocked = filters ? filterFor(filters).macList : [];
  // Who is gone meanwhile, or is on the list already, isn't offered. The phone in the hand would lock itself out.
  const free = (staList: StaInfo[] = []) =>
    staList.filter(
      (client) => isWireless(transformStaInfo(client, true)) && !blocked.some(({ mac }) => sameMac(mac, client.mac)),
    );
  const nameOf = (client: StaInfo) => transformStaInfo(client, true).aliasNameShow;
  const { run, isBusy } = useBlock(network, () => {
    Toast.success(t('homeDeviceInfo.addOk'));
    back(route);
  });
  const chosen = free(read.data?.staList).filter(({ mac }) => marked.includes(mac));
  const block = () =>
    run(
      chosen.map((client) => ({ mac: client.mac, name: nameOf(client) })),
      true,
    );
  return (
    <Screen
      foot={
        <Button type="primary" disabled={!chosen.length} loading={isBusy} onPress={block}>
          {chosen.length ? t('blackList.blockCount', { count: chosen.length }) : t('homeDeviceInfo.block')}
        </Button>
      }
      refreshing={read.isRefetching}
      onRefresh={() => void read.refetch()}
    >
      <Reading
        read={read}
        failure={t('netInfo.clientsNotRead')}
        isEmpty={({ staList }) => !free(staList).length}
        empty={<Empty icon="devices" title={t('netInfo.noClients')} text={t('netInfo.noClientsText')} />}
      >
        {({ staList }) => (
          <MarkList
            items={free(staList)}
            idOf={({ mac }) => mac}
            marked={marked}
            onChange={(ids) => setMarked(ids.map(String))}
            mayMark={({ mac }) => !isOwn(mac)}
          >
            {(client, mark) => (
              <ClientRow
                client={client}
                fromNimbo
                note={client.manufacture || t('common.online')}
                badge={isOwn(client.mac) ? <StatusBadge text={t('netInfo.local')} /> : undefined}
                {...mark}
              />
            )}
          </MarkList>
        )}
      </Reading>
    </Screen>
  );
}
