/*
 * Edits a copy of the VPN's settings and writes it to the router when the user saves. The settings
 * at opening stay unchanged beside the edited ones, to tell whether anything was edited and to
 * give `changeVpn` both states. After a successful write, the caller hears of the new settings
 * first, and then the screen closes.
 */
import { useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { lookOnlyNote } from '#/components/network/lookOnlyNote';
import { Screen } from '#/components/screen/Screen';
import { useWayBack } from '#/components/screen/useWayBack';
import { useWrite } from '#/core/changes/useWrite';
import { vpnBaseFault } from '#/core/helpers/checkVpnBaseArgs';
import { toast } from '#/core/helpers/toast';
import { back, type ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { I18n } from '#/core/text/I18n';
import { SaveFoot } from '#/features/netSettings';
import { remoteAccessKey } from '#/model/readKeys';
import { baseInfoOf, hasLostLine } from '#/model/vpn/remoteAccess';
import { trackVpn } from './trackVpn';
import { VpnBaseArgsForm } from './VpnBaseArgsForm';
import { changeVpn, otherNets } from './vpnSettings';

/** The form in which the user changes the key and the addresses of a VPN that is on. */
export default function VpnBaseConfig({ route }: ScreenProps<'VpnBaseConfig'>) {
  const t = I18n.t;
  const { network, vpnConfig, wanConfig, lanConfig, onSaved } = route.params;
  // Computed once, so it remains the same object for the life of the screen. The tests `baseInfo
  // !== before` rely on that: a new object on each render would look like an edit. Typing
  // something and undoing it still counts as an edit.
  const [before] = useState(() => baseInfoOf(vpnConfig));
  const [baseInfo, setBaseInfo] = useState(before);
  const [areErrorsShown, showErrors] = useState(false);
  // One object that outlives the renders, so a second attempt to save passes `changeVpn` the same
  // one as the first.
  const [earlierSave] = useState({});
  // Worked out on each render, but the form gets it only after the first attempt to save.
  const fault = vpnBaseFault(baseInfo, otherNets(lanConfig, wanConfig));
  const [saveFault, setSaveFault] = useState<string>();
  const save = useWrite(
    async () => {
      trackVpn(network, eventRecords.evVpnSaveModify);
      // If this throws, `onSaved` isn't reached, and the caller goes on showing the old settings.
      await changeVpn(network, before, baseInfo, earlierSave, wanConfig[0]);
      onSaved(baseInfo);
    },
    remoteAccessKey(network),
    () => {
      toast.success(t('common.saveConfigOk'));
      back(route);
    },
    { name: `change VPN ${network.lnid}`, setFault: setSaveFault },
  );
  const lookOnly = lookOnlyNote(network);
  // Going back is guarded only while there is an edit to lose: not if the screen is read-only, and
  // not while the save is running.
  useHeader({
    title: t('vpnConfig.baseArgs'),
    subtitle: network.networkName,
    onBack: useWayBack(route, baseInfo !== before && !lookOnly && !save.isBusy),
  });
  // From the first press on, errors stay visible and follow the typing. Settings with a fault
  // never get to the write.
  const submit = () => {
    showErrors(true);
    if (fault) toast.showCenterTips(fault.msg, 2000);
    else save.run();
  };
  return (
    <Screen
      isReadOnly={!!lookOnly}
      foot={
        lookOnly ?? (
          <SaveFoot
            fault={saveFault}
            note={t('vpnConfig.changeNote')}
            isBusy={save.isBusy}
            // If the VPN's Internet line is gone, saving moves the VPN to another one, also without an edit.
            disabled={baseInfo === before && !hasLostLine(route.params)}
            onSave={submit}
          />
        )
      }
    >
      <VpnBaseArgsForm
        baseInfo={baseInfo}
        wan={wanConfig[0]}
        fault={areErrorsShown ? fault : undefined}
        disabled={save.isBusy}
        onChange={setBaseInfo}
      />
    </Screen>
  );
}
