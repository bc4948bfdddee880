/*
 * Ends the setup with a result whose text and buttons depend on whether the router has any users.
 * With users, it leads to their data and to the guide; without, only back. A fault with the users
 * appears beside the success, as the VPN itself is on by then.
 */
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
  usersFault: string;
  /**
   * Called from the fault's notice; `VpnConfig` returns to its users step then, with the entries
   * still there.
   */
  onUsers: () => void;
};

/**
 * Says that the VPN is on now, and leads to the data that its users need. If the users could not be saved, shows why,
 * and leads back to them.
 */
export function VpnReady({ usersFault, onUsers, ...params }: Props) {
  const t = I18n.t;
  const { network, accountMap } = params;
  // Counts the users that the router has. If none of the new ones could be sent and there were
  // none before, the screen therefore takes the empty form.
  const isEmpty = !Object.keys(accountMap).length;
  const finish = () => {
    trackVpn(network, eventRecords.evVpnClickFinish);
    // Takes the first of the two pages for which a route is found, and passes undefined if there
    // is neither.
    goBackToPage(undefined, ['NetInfoDetailTabs', 'NetInfoDetailTabsLocal'].find(getTargetRouteByName));
  };
  const goToData = () => {
    trackVpn(network, eventRecords.evVpnGotoCopyInfo, {}, fromLastStep(network));
    // `params` is all that came in except `usersFault` and `onUsers`, so `refreshFunc` goes along
    // and users added there reach `VpnConfig`.
    navigate('VpnAddAccount', params);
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
      {usersFault ? (
        <Notice tone="danger" text={usersFault} action={t('vpnConfig.toUsers')} onAction={onUsers} />
      ) : null}
    </Screen>
  );
}
