import { useRef, useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { LoadingModal } from '#/components/overlay/LoadingModal';
import { Notice } from '#/components/screen/Notice';
import { Screen } from '#/components/screen/Screen';
import { StepHead } from '#/components/screen/StepHead';
import { useWrite } from '#/core/changes/useWrite';
import { vpnBaseFault } from '#/core/helpers/checkVpnBaseArgs';
import { toast } from '#/core/helpers/toast';
import { back, type ScreenProps, useBackButton } from '#/core/navigation';
import { reasonOf } from '#/core/reasonOf';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { I18n } from '#/core/text/I18n';
import { remoteAccessKey } from '#/model/readKeys';
import { trackVpn } from './trackVpn';
import { VpnAccountList } from './VpnAccountList';
import { VpnBaseArgsForm } from './VpnBaseArgsForm';
import { VpnReady } from './VpnReady';
import { otherNets, proposeVpn, startVpn } from './vpnSettings';
import { changedUsers, demandFreeName, hasUser, removeUser, sendUsers, withoutUser } from './vpnUsers';

const nothing = { startAddr: '', endAddr: '', dns: '', secretKey: '' };

/** Sets up a router's VPN: asks for its settings, then for its users, and switches it on. */
export default function VpnConfig({ route }: ScreenProps<'VpnConfig'>) {
  const t = I18n.t;
  const { network, fromNimbo, maxAccountNum, wanConfig, lanConfig, accountMap, loadData } = route.params;
  const { isEdit, vpnBaseInfo = nothing } = route.params;
  const [line] = wanConfig;

  const [configStep, setConfigStep] = useState<'baseArgs' | 'accountInfo' | 'end'>('baseArgs');
  /** The router's settings, once the VPN is on. */
  const [firstVpn, setFirst] = useState(isEdit ? vpnBaseInfo : undefined);
  const [baseInfo, setBaseInfo] = useState(() => firstVpn ?? proposeVpn(lanConfig, wanConfig));
  const [isChecked, setChecked] = useState(false);
  const [accounts, setAccounts] = useState(accountMap);
  /** The users that the router has. */
  const [known, setKnown] = useState(accountMap);
  const [unsent, setUnsent] = useState('');
  const [sent] = useState(() => new Set<string>());
  const draft = useRef({}).current;

  const [saveFault, setSaveFault] = useState<string>();
  const save = useWrite(
    async () => {
      trackVpn(network, eventRecords.evVpnSaveConfig, { accountNum: Object.keys(accounts).length });
      await startVpn(network, baseInfo, line, firstVpn, draft);
      const reason = await sendUsers(network, changedUsers(known, accounts), known, sent).then(
        () => '',
        (error) => reasonOf(error) || t('common.unknownError'),
      );
      loadData?.();
      return { reason, atRouter: reason ? known : accounts };
    },
    remoteAccessKey(network),
    ({ reason, atRouter }) => {
      setFirst(baseInfo);
      setUnsent(reason);
      setKnown(atRouter);
      setConfigStep('end');
    },
    { name: `start VPN ${network.lnid}`, setFault: setSaveFault },
  );

  const fault = vpnBaseFault(baseInfo, otherNets(lanConfig, wanConfig));
  const goOn = () => {
    setChecked(true);
    if (fault) toast.showCenterTips(fault.msg, 2000);
    else setConfigStep('accountInfo');
  };
  const doSkip = () => {
    trackVpn(network, eventRecords.evVpnClickSkip, {}, { network });
    save.run();
  };
  const onBack = () => (configStep === 'accountInfo' ? setConfigStep('baseArgs') : back(route));
  useHeader({ title: t('vpnConfig.configTitle'), subtitle: network.networkName, onBack });
  useBackButton(onBack);

  if (configStep === 'end') {
    return (
      <VpnReady
        {...{ network, fromNimbo, maxAccountNum, accountMap: known }}
        serverInfo={{ ip: line?.ipaddr ?? '', secretKey: baseInfo.secretKey }}
        refreshFunc={(change) => {
          setKnown(change);
          setAccounts(change);
          loadData?.();
        }}
        unsent={unsent}
        onUsers={() => setConfigStep('accountInfo')}
      />
    );
  }
  const steps = (
    <StepHead steps={[t('vpnConfig.baseArgs'), t('vpnConfig.accountInfo')]} step={+(configStep !== 'baseArgs')} />
  );
  if (configStep === 'baseArgs') {
    return (
      <Screen
        top={steps}
        foot={
          <Button type="primary" onPress={goOn}>
            {t('vpnConfig.nextStep')}
          </Button>
        }
      >
        <VpnBaseArgsForm baseInfo={baseInfo} wan={line} fault={isChecked ? fault : undefined} onChange={setBaseInfo} />
      </Screen>
    );
  }
  const isEmpty = !Object.keys(accounts).length;
  const saving = (
    <Button key="save" type="primary" disabled={isEmpty} onPress={() => save.run()}>
      {t('vpnConfig.saveConfig')}
    </Button>
  );
  const skipping = (
    <Button key="skip" onPress={doSkip}>
      {t('vpnConfig.skip')}
    </Button>
  );
  return (
    <Screen top={steps} foot={isEmpty ? [skipping, saving] : saving}>
      {saveFault ? <Notice tone="danger" text={t('vpnConfig.saveVpnError', { errMsg: saveFault })} /> : null}
      <VpnAccountList
        accountMap={accounts}
        maxNum={maxAccountNum}
        addAccCallBack={async (account, password) => {
          demandFreeName(accounts, account);
          setAccounts({ ...accounts, [account]: { account, password } });
        }}
        editCallBack={async (account, password) => setAccounts({ ...accounts, [account]: { account, password } })}
        deleteCallBack={async (account) => {
          if (hasUser(known, account)) {
            await removeUser(network, account);
            setKnown((current) => withoutUser(current, account));
          }
          setAccounts((current) => withoutUser(current, account));
        }}
      />
      <LoadingModal visible={save.isBusy} txt={t('vpnConfig.sendConfig')} />
    </Screen>
  );
}
