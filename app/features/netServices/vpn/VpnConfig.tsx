/*
 * Leads through three steps held in one state value: settings, users, result. What the user typed
 * and what the router has are kept apart, for the settings as well as for the users; their
 * difference decides which users are sent and whether leaving needs a question. The save runs in a
 * fixed order, first the VPN and then its users. A failure of the first keeps the user on the
 * second step, while a failure of the second still leads to the result, from where he can return
 * and send the users again.
 */
import { useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { LoadingModal } from '#/components/overlay/LoadingModal';
import { LateNotice } from '#/components/screen/LateNotice';
import { Screen } from '#/components/screen/Screen';
import { StepHead } from '#/components/screen/StepHead';
import { useWayBack } from '#/components/screen/useWayBack';
import { Unanswered } from '#/core/changes/ensureSuccess';
import { useWrite } from '#/core/changes/useWrite';
import { vpnBaseFault } from '#/core/helpers/checkVpnBaseArgs';
import { CompareTwoObj } from '#/core/helpers/data';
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

/**
 * Stands in for the router's settings if the route has none, so that each input has a string.
 */
const noSettings = { startAddr: '', endAddr: '', dns: '', secretKey: '' };

/** Puts the text `key`, which says what failed, before the reason. `Unanswered` stays as it is: it may have been done. */
const failureOf = (key: string, error: unknown): Error => {
  if (error instanceof Unanswered) return error;
  return new Error(I18n.t(key, { errMsg: reasonOf(error) || I18n.t('common.unknownError') }));
};

/**
 * Sets up a router's VPN. The user enters its settings and then its users, whom he may skip. Saving switches the VPN
 * on, sends the users to the router, and shows the result. Users that he deletes are removed from the router
 * at once.
 */
export default function VpnConfig({ route }: ScreenProps<'VpnConfig'>) {
  const t = I18n.t;
  const { network, fromNimbo, maxAccountNum, wanConfig, lanConfig, accountMap, loadData } = route.params;
  const { isEdit, vpnBaseInfo = noSettings } = route.params;
  // The first Internet line is the one that is used; it is undefined if the list is empty.
  const [line] = wanConfig;

  const [configStep, setConfigStep] = useState<'baseArgs' | 'accountInfo' | 'end'>('baseArgs');
  /** The router's settings, once the VPN is on. */
  const [vpnAtRouter, setVpnAtRouter] = useState(isEdit ? vpnBaseInfo : undefined);
  // The settings that the form opens with: the router's own if the VPN is being edited, otherwise
  // a proposal. Kept from the first render, as they are also what edits are compared with until
  // the VPN is on.
  const [openedInfo] = useState(() => vpnAtRouter ?? proposeVpn(lanConfig, wanConfig));
  const [baseInfo, setBaseInfo] = useState(openedInfo);
  const [areErrorsShown, showErrors] = useState(false);
  /** The users as the form shows them. */
  const [accounts, setAccounts] = useState(accountMap);
  /** The users that the router has. */
  const [usersAtRouter, setUsersAtRouter] = useState(accountMap);
  const [usersFault, setUsersFault] = useState('');
  // The same object for each attempt, so a repeated save hands `startVpn` what the earlier one was
  // given.
  const [earlierSave] = useState({});

  const [saveFault, setSaveFault] = useState<string>();
  /**
   * Switches the router's VPN on, and then sends its users to the router. If only that fails, the last step says why.
   */
  const save = useWrite(
    async () => {
      trackVpn(network, eventRecords.evVpnSaveConfig, { accountNum: Object.keys(accounts).length });
      // An error here ends the write, so no users are sent to a router whose VPN didn't start.
      // `vpnAtRouter` is undefined until a save has worked or if the route isn't for editing.
      await startVpn(network, baseInfo, line, vpnAtRouter, earlierSave).catch((error) => {
        throw failureOf('vpnConfig.saveVpnError', error);
      });
      // Turns a failure into text and doesn't throw, because the VPN is on by now and the write as
      // a whole counts as done. Only the difference between the two maps is passed on.
      const reason = await sendUsers(network, changedUsers(usersAtRouter, accounts)).then(
        () => '',
        (error) => failureOf('vpnConfig.saveAccoutError', error).message,
      );
      loadData?.();
      // If sending failed, the old map stays the router's state. With users ann at the router and
      // ann and bob in the form, bob still counts as unsent, and the next save tries him again.
      return { reason, atRouter: reason ? usersAtRouter : accounts };
    },
    remoteAccessKey(network),
    ({ reason, atRouter }) => {
      // From here on the router counts as having these settings, so a second save passes them to
      // `startVpn` as the present ones.
      setVpnAtRouter(baseInfo);
      setUsersFault(reason);
      setUsersAtRouter(atRouter);
      setConfigStep('end');
    },
    { name: `start VPN ${network.lnid}`, setFault: setSaveFault },
  );

  const fault = vpnBaseFault(baseInfo, otherNets(lanConfig, wanConfig));
  // Going on is possible only with valid settings, so the save on the next step needs no check of
  // its own.
  const openUsers = () => {
    showErrors(true);
    if (fault) toast.showCenterTips(fault.msg, 2000);
    else setConfigStep('accountInfo');
  };
  // Runs the same save as the other button. It is offered only while the form has no users.
  const skipUsers = () => {
    trackVpn(network, eventRecords.evVpnClickSkip, {}, { network });
    save.run();
  };
  // Compares the form with the router's state, or with the opening proposal before the VPN is on.
  // A proposal that nobody touched therefore isn't a change, but users who could not be sent still
  // are.
  const isChanged = !CompareTwoObj([baseInfo, accounts], [vpnAtRouter ?? openedInfo, usersAtRouter]);
  // Without a handler from `useWayBack`, leaving goes straight back.
  const leave = useWayBack(route, isChanged && !save.isBusy) ?? (() => back(route));
  // From the users, back leads to the settings and keeps all entries, as they live in this
  // component. From the other two steps it leaves the screen. The header and the device's back
  // button share this function.
  const onBack = () => (configStep === 'accountInfo' ? setConfigStep('baseArgs') : leave());
  useHeader({ title: t('vpnConfig.configTitle'), subtitle: network.networkName, onBack });
  useBackButton(onBack);

  if (configStep === 'end') {
    return (
      <VpnReady
        {...{ network, fromNimbo, maxAccountNum, accountMap: usersAtRouter }}
        serverInfo={{ ip: line?.ipaddr ?? '', secretKey: baseInfo.secretKey }}
        refreshFunc={(change) => {
          // Both maps get the change, each based on its own current value. Users who are still
          // unsent thus stay in the form, and the change itself doesn't make the two differ.
          setUsersAtRouter(change);
          setAccounts(change);
          loadData?.();
        }}
        usersFault={usersFault}
        onUsers={() => setConfigStep('accountInfo')}
      />
    );
  }
  // The unary plus turns the comparison into the step's index: 0 for the settings, 1 for the
  // users.
  const steps = (
    <StepHead steps={[t('vpnConfig.baseArgs'), t('vpnConfig.accountInfo')]} step={+(configStep !== 'baseArgs')} />
  );
  if (configStep === 'baseArgs') {
    return (
      <Screen
        top={steps}
        foot={
          <Button type="primary" onPress={openUsers}>
            {t('vpnConfig.nextStep')}
          </Button>
        }
      >
        <VpnBaseArgsForm
          baseInfo={baseInfo}
          wan={line}
          fault={areErrorsShown ? fault : undefined}
          onChange={setBaseInfo}
        />
      </Screen>
    );
  }
  const isEmpty = !Object.keys(accounts).length;
  const saveButton = (
    <Button key="save" type="primary" disabled={isEmpty} onPress={() => save.run()}>
      {t('vpnConfig.saveConfig')}
    </Button>
  );
  const skipButton = (
    <Button key="skip" onPress={skipUsers}>
      {t('vpnConfig.skip')}
    </Button>
  );
  // Without users, skipping stands beside a disabled save button; with at least one, only saving
  // is left.
  return (
    <Screen top={steps} foot={isEmpty ? [skipButton, saveButton] : saveButton}>
      {saveFault ? <LateNotice tone="danger" text={saveFault} /> : null}
      <VpnAccountList
        accountMap={accounts}
        maxNum={maxAccountNum}
        addAccCallBack={async (account, password) => {
          // Has to come before the map is written, since an entry under the same name would be
          // overwritten.
          demandFreeName(accounts, account);
          setAccounts({ ...accounts, [account]: { account, password } });
        }}
        editCallBack={async (account, password) => setAccounts({ ...accounts, [account]: { account, password } })}
        deleteCallBack={async (account) => {
          // A user who was only typed in is unknown to the router, so he is just dropped from the
          // form. For one whom the router has, the removal must succeed first: if it throws, he
          // stays in both maps.
          if (hasUser(usersAtRouter, account)) {
            await removeUser(network, account);
            setUsersAtRouter((current) => withoutUser(current, account));
          }
          // Uses the current map and not `accounts`, which may be out of date after the wait for
          // the router.
          setAccounts((current) => withoutUser(current, account));
        }}
      />
      <LoadingModal visible={save.isBusy} txt={t('vpnConfig.sendConfig')} />
    </Screen>
  );
}
