import { Button } from '#/components/kit/Button';
import { Notice } from '#/components/screen/Notice';
import { ResultHeader } from '#/components/screen/ResultHeader';
import { Screen } from '#/components/screen/Screen';
import { getTargetRouteByName, goBackToPage } from '#/core/helpers/goBack';
import { navigate, type Routes } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { I18n } from '#/core/text/I18n';
import { fromLastStep, trackVpn } from './trackVpn';

type Props = Routes['VpnAddAccount'] & {
  /** Why the users could not be saved, if so. */
  unsent: string;
  onUsers: () => void;
};

/** Shown once the VPN is on: leads to what its users need. */
export function VpnReady({ unsent, onUsers, ...given }: Props) {
  const t = I18n.t;
  const { network, accountMap } = given;
  const isEmpty = !Object.keys(accountMap).length;
  const finish = () => {
    trackVpn(network, eventRecords.evVpnClickFinish);
    goBackToPage(undefined, ['NetInfoDetailTabs', 'NetInfoDetailTabsLocal'].find(getTargetRouteByName));
  };
  const goToData = () => {
    trackVpn(network, eventRecords.evVpnGotoCopyInfo, {}, fromLastStep(network));
    navigate('VpnAddAccount', given);
  };
  const goToGuide = () => {
    trackVpn(network, eventRecords.evVpnLookTerminalGuide, {}, fromLastStep(network));
    navigate('VpnTerminalGuide');
  };
  const foot = isEmpty ? (
    <Button type="primary" onPress={finish}>
      {t('common.back')}
    </Button>
  ) : (
    [
      <Button key="guide" onPress={goToGuide}>
        {t('vpnConfig.lookGuide')}
      </Button>,
      <Button key="data" type="primary" onPress={goToData}>
        {t('vpnConfig.gotoCopy')}
      </Button>,
    ]
  );
  return (
    <Screen foot={foot}>
      <ResultHeader
        tone="success"
        title={t('vpnConfig.configSuccess')}
        text={t(isEmpty ? 'vpnConfig.successToAddAccount' : 'vpnConfig.successToCopyInfo')}
      />
      {unsent ? (
        <Notice
          tone="danger"
          text={t('vpnConfig.saveAccoutError', { errMsg: unsent })}
          action={t('vpnConfig.toUsers')}
          onAction={onUsers}
        />
      ) : null}
    </Screen>
  );
}
