import { StyleSheet, Text, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Iconfont } from '#/components/icon/Iconfont';
import { askToConfirm } from '#/components/overlay/askToConfirm';
import { Notice } from '#/components/screen/Notice';
import { type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { commonDelay } from '#/core/helpers/time';
import { navigate, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useWrite } from '#/core/useWrite';
import { ClientList } from '../terminals/ClientList';
import { ClientRow } from '../terminals/ClientRow';
import type { AclStaInfo } from './aclClients';
import { deleteAccessCtrlByMac, getAccessCtrlInCheck } from './aclDocument';
import { forMatAclRule } from './aclRules';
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
  const read = useAclClients(network, fromNimbo);
  const { clients = [], rules } = read.data ?? {};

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
      askToConfirm(t('accessControl.notCompatibleTip'), () => clean.run(item));
    },
  );

  const choose = (client: AclStaInfo) => {
    const { ruleList = [] } = client.guardInfo ?? {};
    // Only rules that its page can't show are worth another look before it opens.
    if (rules === 'read' && ruleList.some((rule) => !forMatAclRule(rule).isValid)) check.run(client);
    else open(client);
  };

  const isBusy = clean.isBusy || check.isBusy;
  const notice = isBusy ? 'common.pleaseWait' : rules === 'unread' ? 'accessControl.rulesUnread' : undefined;
  return (
    <ClientList
      read={read}
      clients={clients}
      fromNimbo={fromNimbo}
      failure={t('accessControl.getUserListFail')}
      notice={notice && <Notice text={t(notice)} />}
    >
      {(client, badge) => (
        <ClientRow
          client={client}
          fromNimbo={fromNimbo}
          badge={badge}
          note={t(client.onlineStatus === 'OFF' ? 'common.offline' : 'common.online')}
          right={<Access client={client} isKnown={rules === 'read'} />}
          disabled={isBusy}
          onPress={() => choose(client)}
        />
      )}
    </ClientList>
  );
}

const styles = StyleSheet.create({
  access: { alignItems: 'center', maxWidth: 96 },
  keptOff: { color: Colors.danger5, fontWeight: '600' },
});
