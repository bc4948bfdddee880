import { RunstatisticsData } from '#/components/scene/RunstatisticsData';
import { LateNotice } from '#/components/screen/LateNotice';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { SecretRow } from '#/components/screen/SecretRow';
import { SwitchRow } from '#/components/screen/SwitchRow';
import { Colors } from '#/core/constants/Colors';
import { navigate } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { listed } from '#/core/text/phrases';
import type { NetworkTarget } from '#/model/store/NetworkTarget';
import { endRemoteAccess, hasLostLine, type RemoteAccess } from '#/model/vpn/remoteAccess';
import { useSwitchOff } from '../../useSwitchOff';
import { UNKNOWN } from '../internetLines';

type Props = NetworkTarget & {
  access: RemoteAccess;
  /** The key of the read that `access` comes from. */
  accessQueryKey: string[];
  reload: () => unknown;
};

/**
 * Shows how to connect to the network's VPN, and how many accounts it has and could still have. The user can change its
 * settings and accounts, or end it.
 */
export function SceneVpnConfig({ network, fromNimbo, access, accessQueryKey, reload }: Props) {
  const t = I18n.t;
  const { router, vpnBaseInfo, wanConfig, lanConfig, accountMap, maxAccountNum } = access;
  const { startAddr, endAddr, dns, secretKey } = vpnBaseInfo;
  const { mayEnd, switchProps } = useSwitchOff({
    network,
    fromNimbo,
    queryKey: accessQueryKey,
    title: t('sceneApply.closeVpnTitle'),
    message: t('sceneApply.closeVpnText'),
    endProgram: () => {
      trackEvent(eventRecords.evVpnClose, { productClass: router.productClass }, { gateWay: router });
      return endRemoteAccess(network);
    },
    showsProgress: false,
  });
  const edit = () =>
    navigate('VpnConfig', {
      network,
      isEdit: true,
      vpnBaseInfo,
      maxAccountNum,
      wanConfig,
      lanConfig,
      accountMap,
      loadData: () => void reload(),
    });
  const openAccounts = () =>
    navigate('VpnAddAccount', {
      network,
      fromNimbo,
      accountMap,
      maxAccountNum,
      serverInfo: { ip: `${wanConfig[0]?.ipaddr ?? ''}`, secretKey: `${secretKey ?? ''}` },
      refreshFunc: () => void reload(),
    });
  const users = Object.keys(accountMap);
  return (
    <>
      {hasLostLine(access) ? <LateNotice text={t('vpnConfig.lostLine')} /> : null}
      <RunstatisticsData
        statisticsArray={[
          { txt: t('sceneApply.vpnUsers'), count: users.length, color: Colors.primary5 },
          { txt: t('sceneApply.vpnFree'), count: Math.max(0, maxAccountNum - users.length), color: Colors.text4 },
        ]}
      />
      <Rows title={t('sceneApply.vpnConnect')}>
        <Row title={t('vpnConfig.server')} value={`${wanConfig[0]?.ipaddr || UNKNOWN}`} />
        {secretKey ? (
          <SecretRow title={t('vpnConfig.secretKey')} value={secretKey} />
        ) : (
          <Row title={t('vpnConfig.secretKey')} value={UNKNOWN} />
        )}
        <Row title={t('sceneApply.vpnAddresses')} value={startAddr ? `${startAddr} – ${endAddr}` : UNKNOWN} />
        <Row title="DNS" value={dns || UNKNOWN} />
        <Row title={t('vpnConfig.gotoCopy')} onPress={openAccounts} />
        <Row title={t('sceneApply.vpnGuide')} onPress={() => navigate('VpnTerminalGuide')} />
      </Rows>
      <Rows title={t('NetSceneSmart.schemeConfig')}>
        <SwitchRow title={t('sceneApply.vpnSwitch')} {...switchProps} />
        <Row
          title={t('sceneApply.vpnSettings')}
          note={listed(users) || undefined}
          onPress={mayEnd ? edit : undefined}
        />
      </Rows>
    </>
  );
}
