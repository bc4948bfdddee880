import { StyleSheet } from 'react-native';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { StatusBadge } from '#/components/screen/StatusBadge';
import { I18n } from '#/core/text/I18n';
import type { AclStaInfo } from '#/model/clients/aclClients';
import type { NetworkTarget } from '#/model/store/NetworkTarget';
import { stateOf } from '../../guard/guarded';
import { useGuardEntry } from './useGuardEntry';

type Props = NetworkTarget & { client: AclStaInfo };

/**
 * Shows whether the client has limits for children, and what it may do now. A tap opens the limits. If there are none
 * yet, the user can start them.
 */
export function GuardRow({ client, ...target }: Props) {
  const t = I18n.t;
  const { openLimits, isBusy } = useGuardEntry({ ...target, source: 'staInfo' });
  // Below the title: beside it, long languages would have no room.
  const state = client.isConfigAcl ? (
    <StatusBadge {...stateOf(client)} style={styles.state} />
  ) : (
    t('homeDeviceInfo.childValue')
  );
  return (
    <Rows>
      <Row
        icon="shield-check"
        title={t('homeDeviceInfo.childTitle')}
        note={isBusy ? t('common.pleaseWait') : state}
        disabled={isBusy}
        onPress={() => openLimits(client)}
      />
    </Rows>
  );
}

const styles = StyleSheet.create({ state: { alignSelf: 'flex-start' } });
