import { useMemo, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Iconfont } from '#/components/icon/Iconfont';
import { ask } from '#/components/overlay/ask';
import { Empty } from '#/components/screen/Empty';
import { LongRows } from '#/components/screen/LongRows';
import { Notice } from '#/components/screen/Notice';
import { Reading } from '#/components/screen/Reading';
import { Screen } from '#/components/screen/Screen';
import { SearchField } from '#/components/screen/SearchField';
import { StatusBadge } from '#/components/screen/StatusBadge';
import { space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { commonDelay } from '#/core/helpers/time';
import { navigate, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useWrite } from '#/core/useWrite';
import { ClientRow } from '../terminals/ClientRow';
import { useIsOwn } from '../terminals/reads';
import { MANY, searchClients } from '../terminals/searchClients';
import type { AclStaInfo } from './aclClients';
import { deleteAccessCtrlByMac, getAccessCtrlInCheck } from './aclDocument';
import { SETTLING } from './saveRules';
import { useAclClients } from './useAclClients';

/** Whether a client has rules, and what they do to it now. */
function Access({ client, isKnown }: { client: AclStaInfo; isKnown: boolean }) {
  const t = I18n.t;
  const { isConfigAcl, isNoAccessNet, onlineStatus } = client;
  if (!isKnown) return null;
  if (!isConfigAcl) return <Text style={type.note}>{t('accessControl.noGuard')}</Text>;
  const isOff = onlineStatus === 'OFF';
  const isKeptOff = !isOff && isNoAccessNet;
  const state = isOff ? 'guarding' : isKeptOff ? 'noAccessNet' : 'accessNet';
  return (
    <View style={styles.access}>
      <Iconfont name={isKeptOff ? 'jinzhi' : 'anquan'} size={18} color={isKeptOff ? Colors.danger5 : Colors.success5} />
      <Text style={[type.note, isKeptOff && styles.keptOff]}>{t(`accessControl.${state}`)}</Text>
    </View>
  );
}

/** Who may use the Internet and when: the clients, those with rules first. */
export default function AclUserList({ route }: ScreenProps<'AclUserList'>) {
  const t = I18n.t;
  const { network, fromNimbo, loadData } = route.params;
  useHeader({
    title: t('netInfo.userList'),
    subtitle: network.networkName,
    right: {
      label: t('accessControl.accessControl'),
      icon: 'yiwenshuoming',
      onPress: () => navigate('AccessControlIndex', { network, fromNimbo }),
    },
  });
  const isOwn = useIsOwn();
  const [typed, setTyped] = useState('');
  const read = useAclClients(network, fromNimbo);
  const { clients = [], rules } = read.data ?? {};
  const shown = useMemo(() => searchClients(clients, fromNimbo, typed), [clients, fromNimbo, typed]);

  const open = (item: AclStaInfo) => navigate('AclRuleList', { network, fromNimbo, item, loadData });
  const clean = useWrite(
    async (item: AclStaInfo) => {
      const { success, msg } = await deleteAccessCtrlByMac(network, item.mac, fromNimbo);
      if (!success) throw new Error(t('accessControl.clearConfigFailTip', { setMsg: msg }));
      await commonDelay(SETTLING);
      return item;
    },
    ['acl', network.lnid],
    open,
  );
  const check = useWrite(
    async (item: AclStaInfo) => ({
      item,
      ...(await getAccessCtrlInCheck(network, [item.mac], fromNimbo)),
      success: true,
    }),
    [],
    ({ item, isValid }) => {
      if (isValid) return open(item);
      ask({
        title: t('common.notice'),
        message: t('accessControl.notCompatibleTip'),
        buttons: [{ text: t('common.cancel') }, { text: t('common.confirm'), onPress: () => clean.run(item) }],
      });
    },
  );

  const unread = rules === 'unread' ? 'accessControl.rulesUnread' : undefined;
  const notice = clean.isBusy ? 'common.pleaseWait' : read.error ? 'components.notRenewed' : unread;

  if (!clients.length) {
    return (
      <Screen refreshing={read.isRefetching} onRefresh={() => void read.refetch()}>
        <Reading read={read} failure={t('accessControl.getUserListFail')}>
          {() => <Empty icon="account-multiple" title={t('accessControl.noUser')} text={t('netInfo.noClientsText')} />}
        </Reading>
      </Screen>
    );
  }
  return (
    <Screen
      scroll={false}
      top={
        clients.length > MANY ? (
          <SearchField
            value={typed}
            onChangeText={setTyped}
            placeholder={t('netInfo.searchClients', { count: clients.length })}
            style={styles.search}
          />
        ) : undefined
      }
    >
      <LongRows
        key={typed}
        data={shown}
        keyExtractor={({ mac }) => mac}
        maintainVisibleContentPosition={{ disabled: true }}
        refreshing={read.isRefetching}
        onRefresh={() => void read.refetch()}
        ListHeaderComponent={
          notice ? (
            <View style={styles.notice}>
              <Notice text={t(notice)} />
            </View>
          ) : null
        }
        ListEmptyComponent={<Empty icon="fangdajing" title={t('netInfo.noClientFound')} />}
        renderRow={(client: AclStaInfo) => (
          <ClientRow
            client={client}
            fromNimbo={fromNimbo}
            badge={isOwn(client.mac) ? <StatusBadge text={t('netInfo.local')} /> : undefined}
            note={t(client.onlineStatus === 'OFF' ? 'common.offline' : 'common.online')}
            right={<Access client={client} isKnown={rules === 'read'} />}
            disabled={clean.isBusy || check.isBusy}
            onPress={() => (rules === 'read' ? check.run(client) : open(client))}
          />
        )}
      />
    </Screen>
  );
}

const styles = StyleSheet.create({
  search: { paddingBottom: space.m },
  notice: { paddingBottom: space.m },
  access: { alignItems: 'center', maxWidth: 96 },
  keptOff: { color: Colors.danger5, fontWeight: '600' },
});
