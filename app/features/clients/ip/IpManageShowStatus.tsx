/*
 * Reads the conflicts of one network through `readConflicts` and draws a card for each address,
 * with a line for each client on it. Pulling down and the button at the foot both refetch the same
 * query. The typed text is kept here and filters just the drawn cards, so a search causes no new
 * read. `useIpClients` supplies the actions handed to each client line, and the `picker` element,
 * which has to be rendered once beside the list.
 */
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
import { searchTextOf } from '#/core/text/searchTextOf';
import { useRead } from '#/core/useRead';
import { useClientKinds } from '#/model/clients/useClientKinds';
import { IpClientLines } from './AddressCard';
import { type Conflict, readConflicts } from './conflicts';
import { useIpClients } from './useIpClients';

/**
 * Lists the IP addresses that several clients use at the same time, with these clients. If there are none now, lists
 * the clients that the alarm `noticeData` names, without an address. The user can rename clients and check again.
 */
export default function IpManageShowStatus({ route }: ScreenProps<'IpManageShowStatus'>) {
  const t = I18n.t;
  const { network, noticeData } = route.params;
  useHeader({ title: t('IpManageShowStatus.title'), subtitle: network.networkName });
  const [typedText, setTypedText] = useState('');
  // The query is stored under these keys, and `useIpClients` gets the same array. Keep it one
  // constant, so that both name the same stored list.
  const keys = ['ipConflicts', network.lnid];
  const query = useRead(keys, () => readConflicts(network, noticeData));
  const kinds = useClientKinds(network).data?.data ?? [];
  const { picker, actions } = useIpClients({ network, isStatic: false, kinds, keys });
  const searchText = searchTextOf(typedText.trim());
  // A conflict matches if its address, or the MAC or alias of one of its clients, contains the
  // text. Clients known only by MAC have no alias, hence the fallback to an empty word.
  const matchesSearch = ({ ip, clients }: Conflict) =>
    [ip, ...clients.flatMap(({ mac, clientAlias }) => [mac, clientAlias])].some((word) =>
      searchTextOf(word ?? '').includes(searchText),
    );
  // The search field appears from four conflicts on. It also stays while text is typed, since
  // otherwise a recheck that leaves three would remove the field while its filter still hid cards.
  // `isEmpty` looks at the unfiltered list, so a search without hits doesn't claim that there is
  // no conflict.
  return (
    <Screen
      refreshing={query.isRefetching}
      onRefresh={() => void query.refetch()}
      top={
        (query.data?.length ?? 0) > 3 || typedText ? (
          <SearchField
            value={typedText}
            onChangeText={setTypedText}
            placeholder={t('IpManageShowStatus.ipSearchTip')}
            style={styles.search}
          />
        ) : undefined
      }
      foot={
        query.data ? (
          <Button loading={query.isRefetching} onPress={() => void query.refetch()}>
            {t('createNet2.checkAgain')}
          </Button>
        ) : undefined
      }
    >
      <Reading
        query={query}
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
            {conflicts.filter(matchesSearch).map(({ ip, clients }) => (
              <Card key={ip} title={ip || t('IpManageShowStatus.fromAlarm')}>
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
