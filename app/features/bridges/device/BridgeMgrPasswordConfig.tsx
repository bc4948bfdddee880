import { NewPassword } from '#/components/form/NewPassword';
import { useHeader } from '#/components/header/useHeader';
import { useWrite } from '#/core/changes/useWrite';
import { toast } from '#/core/helpers/toast';
import { back, type ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { inPasswordTurn } from '#/model/onSite/adminPassword';
import { bridgesKey, useBridge } from '../access/useBridge';
import { changePassword } from './changePassword';

/** Asks for a new administrator password, and gives it to all wireless bridges of the project, which share it. */
export default function BridgeMgrPasswordConfig({ route }: ScreenProps<'BridgeMgrPasswordConfig'>) {
  const t = I18n.t;
  const { params } = route;
  const { network, fromNimbo, bridges } = params;
  useHeader({ title: t('createNet.managePwd'), subtitle: network.networkName });
  const runAtBridge = useBridge(params);
  const save = useWrite(
    async (password: string) => {
      trackEvent(eventRecords.evBridgeConfigPwd, undefined, { network, fromNimbo });
      await inPasswordTurn(network, () => changePassword(runAtBridge, params, password, bridges));
      toast.showCenterTips(t('netBridgeMng.passwordChanged'));
    },
    bridgesKey(network),
    () => back(route),
    { name: `bridge password ${network.lnid}` },
  );
  return (
    <NewPassword
      label={t('netBridgeMng.newPassword')}
      note={t('netBridgeMng.passwordTellOthers')}
      isBusy={save.isBusy}
      onSave={save.run}
    />
  );
}
