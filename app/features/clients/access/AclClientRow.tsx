import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import type { AclStaInfo } from '#/model/clients/aclClients';
import { currentAccessOf } from '#/model/clients/aclRules';
import { ClientRow } from '../terminals/ClientRow';

/**
 * Shows whether a client has rules for its Internet access and, if it is online, whether they block it now. Empty until
 * the rules are read (`isKnown`).
 */
function Access({ client, isKnown }: { client: AclStaInfo; isKnown: boolean }) {
  const t = I18n.t;
  const { isConfigAcl, guardInfo, onlineStatus } = client;
  if (!isKnown) return null;
  if (!isConfigAcl) return <Text style={type.note}>{t('accessControl.noGuard')}</Text>;
  const isOff = onlineStatus === 'OFF';
  const isBlocked = !isOff && ['off', 'resting'].includes(currentAccessOf(guardInfo));
  const accessState = isBlocked ? 'noAccessNet' : 'accessNet';
  return (
    <View style={styles.access}>
      <Iconfont name={isBlocked ? 'jinzhi' : 'anquan'} size={18} color={isBlocked ? Colors.danger5 : Colors.success5} />
      <Text style={[type.note, isBlocked && styles.blocked]}>
        {t(`accessControl.${isOff ? 'guarding' : accessState}`)}
      </Text>
    </View>
  );
}

type Props = {
  client: AclStaInfo;
  fromNimbo: boolean;
  /** Its rules have been read. */
  isKnown: boolean;
  badge?: ReactNode;
  disabled: boolean;
  onPress: () => void;
};

/** A client with its access to the Internet. */
export const AclClientRow = ({ isKnown, ...row }: Props) => (
  <ClientRow
    {...row}
    note={I18n.t(row.client.onlineStatus === 'OFF' ? 'common.offline' : 'common.online')}
    right={<Access client={row.client} isKnown={isKnown} />}
  />
);

const styles = StyleSheet.create({
  access: { alignItems: 'center', maxWidth: 96 },
  blocked: { color: Colors.danger5, fontWeight: '600' },
});
