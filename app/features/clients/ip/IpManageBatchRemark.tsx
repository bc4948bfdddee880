import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { lookOnlyNote } from '#/components/network/lookOnlyNote';
import { ListPickerModal } from '#/components/overlay/ListPickerModal';
import { Empty } from '#/components/screen/Empty';
import { Input } from '#/components/screen/Input';
import { LongRows } from '#/components/screen/LongRows';
import { Screen } from '#/components/screen/Screen';
import { useWayBack } from '#/components/screen/useWayBack';
import { hairline, space, type } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import { macText } from '#/core/helpers/mac';
import { toast } from '#/core/helpers/toast';
import { back, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import type { CellClient } from './ipCells';
import { MAX_NAME_LENGTH, nameAddresses, setKinds } from './nameAddresses';
import { WordButton } from './WordButton';

type EditedClient = CellClient & { key: string; name: string; kind?: string };

/**
 * Lists clients with their IP addresses, so that the user can name many at once and choose what kind of device each one
 * is.
 */
export default function IpManageBatchRemark({ route }: ScreenProps<'IpManageBatchRemark'>) {
  const t = I18n.t;
  const { network, ipGroupType, staIplist, allStaType, reloadFunc } = route.params;
  const isStatic = ipGroupType === 'static';
  const [firstClients] = useState(() =>
    staIplist.flatMap(({ ip, staList }) =>
      staList.map((client, index): EditedClient => {
        const { clientAlias: name = '', clientType: kind } = client;
        return { ...client, ip, key: `${ip} ${client.mac ?? index}`, name, kind };
      }),
    ),
  );
  const [clients, setClients] = useState(firstClients);
  const onBack = useWayBack(route, clients !== firstClients);
  useHeader({ title: t('IpManageDetail.onekeyCommit'), subtitle: network.networkName, onBack });
  /** The keys of clients that were sent once. If that has failed, the cloud may have it, so they are sent again. */
  const [sentKeys] = useState(() => new Set<string>());
  /** The client whose kind the user is choosing. */
  const [clientToSort, setClientToSort] = useState<EditedClient>();
  const edit = ({ key }: EditedClient, change: Partial<EditedClient>) =>
    setClients((currentClients) =>
      currentClients.map((client) => (client.key === key ? { ...client, ...change } : client)),
    );

  const changedIn = (field: 'name' | 'kind') =>
    clients.filter((client, index) => sentKeys.has(client.key) || client[field] !== firstClients[index]?.[field]);

  /** Sends the cloud the new names, then the new kinds of device. */
  const save = useWrite(
    async () => {
      const renamedClients = changedIn('name').map((client) => ({ ...client, name: client.name.trim() }));
      const clientsWithNewKind = changedIn('kind').filter(({ kind, mac }) => mac && kind);
      const kinds = clientsWithNewKind.map(({ mac = '', kind: clientType = '' }) => {
        const clientClass = allStaType.find(({ deviceType }) => deviceType === clientType)?.deviceClass;
        return { mac, clientClass, clientType };
      });
      for (const { key } of [...renamedClients, ...clientsWithNewKind]) sentKeys.add(key);
      try {
        await nameAddresses(network, renamedClients, isStatic);
        if (kinds.length) await setKinds(network, kinds);
      } finally {
        // Some names may have been saved before one was refused.
        reloadFunc();
      }
    },
    [],
    () => {
      toast.success(t('IpManager.saveSuccess'));
      back(route);
    },
  );
  const lookOnly = lookOnlyNote(network);
  const kindOf = ({ kind }: EditedClient) => allStaType.find(({ deviceType }) => deviceType === kind)?.remark;
  return (
    <Screen
      isLocked={save.isBusy}
      scroll={false}
      isReadOnly={!!lookOnly}
      foot={
        lookOnly ?? (
          <Button type="primary" loading={save.isBusy} disabled={!clients.length} onPress={save.run}>
            {t('common.save')}
          </Button>
        )
      }
    >
      <LongRows
        data={clients}
        keyExtractor={({ key }) => key}
        ListEmptyComponent={<Empty icon="account-multiple" title={t('IpManageBatchRemark.nobody')} />}
        renderRow={(client) => (
          <View style={styles.client}>
            <View style={styles.head}>
              <View style={styles.address}>
                <Text style={type.label}>{client.ip}</Text>
                {client.mac ? <Text style={type.note}>{macText(client.mac)}</Text> : null}
              </View>
              {client.mac ? (
                <WordButton
                  text={kindOf(client) ?? t('IpManageBatchRemark.staType')}
                  onPress={() => setClientToSort(client)}
                />
              ) : null}
            </View>
            <Input
              value={client.name}
              onChangeText={(name) => edit(client, { name })}
              placeholder={t('IpManageBatchRemark.staName')}
              accessibilityLabel={labelled(t('IpManageBatchRemark.staName'), client.ip)}
              maxLength={MAX_NAME_LENGTH}
            />
          </View>
        )}
      />
      <ListPickerModal
        isOpen={!!clientToSort}
        modalTitle={t('IpManageBatchRemark.selectStaTypeTitle')}
        initItem={clientToSort && kindOf(clientToSort)}
        dataList={allStaType.map(({ remark = '' }) => remark)}
        onCloseModal={(confirmed, choice) => {
          const kind = allStaType.find(({ remark }) => remark === choice?.selectChannel)?.deviceType;
          if (confirmed && kind && clientToSort) edit(clientToSort, { kind });
          setClientToSort(undefined);
        }}
      />
    </Screen>
  );
}

const styles = StyleSheet.create({
  client: { ...hairline, marginHorizontal: space.l, paddingVertical: space.m, gap: space.s },
  head: { flexDirection: 'row', alignItems: 'center', gap: space.s },
  address: { flex: 1, minWidth: 0, flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: space.s },
});
