/*
 * Reads the router's VPN state once into a cache entry that belongs to this page, and draws the
 * page from it. The settings form, the user data screen and the user list hand confirmed changes
 * back through callbacks, which patch that entry instead of reading the router again. Setting up
 * is the exception: `VpnConfig` gets `loadData`, which repeats the read. If the VPN is off, the
 * page offers only the setup; if it is on, it offers the switch, the settings and the users.
 */
import { useRef } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { lookOnlyNote } from '#/components/network/lookOnlyNote';
import { askBefore } from '#/components/overlay/askBefore';
import { getImage } from '#/components/picture/getImage';
import { Picture } from '#/components/picture/Picture';
import { Card } from '#/components/screen/Card';
import { Notice } from '#/components/screen/Notice';
import { Reading } from '#/components/screen/Reading';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { RunProgress } from '#/components/screen/RunProgress';
import { Screen } from '#/components/screen/Screen';
import { SwitchRow } from '#/components/screen/SwitchRow';
import { useWrite } from '#/core/changes/useWrite';
import type { VpnBaseArgs } from '#/core/helpers/checkVpnBaseArgs';
import { navigate, type ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { I18n } from '#/core/text/I18n';
import { queryClient, useRead } from '#/core/useRead';
import { remoteAccessKey } from '#/model/readKeys';
import {
  endRemoteAccess,
  hasLostLine,
  interfaceOf,
  type RemoteAccess,
  readRemoteAccess,
} from '#/model/vpn/remoteAccess';
import { useProgramInUse } from '../useProgramInUse';
import { refreshRouter } from './refreshRouter';
import type { ChangeUsers } from './routes';
import { trackVpn } from './trackVpn';
import { usersAtRouter } from './usersAtRouter';
import { VpnAccountList } from './VpnAccountList';
import { settingsOf } from './vpnSettings';

/**
 * Shows whether the VPN of a network's router is on. If so, the user can switch it off, and open its settings and its
 * users; if not, he can set it up.
 */
export default function VpnGuide({ route }: ScreenProps<'VpnGuide'>) {
  const t = I18n.t;
  const { network } = route.params;
  useHeader({ title: t('vpnConfig.guideTitle'), subtitle: network.networkName });
  const key = remoteAccessKey(network);
  // Extends the shared key by the route's own, so that two open copies of this screen don't share
  // an entry.
  const pageKey = [...key, route.key];
  // A ref and not a state, as it must last between reads but needn't cause a render.
  const isRouterRefreshed = useRef(false);
  const query = useRead(pageKey, async (signal) => {
    // The refresh is needed only before the first read. The flag is set after it has succeeded, so
    // if it throws, the next read tries it again; later reads go straight to the settings.
    if (!isRouterRefreshed.current) await refreshRouter(network, signal);
    isRouterRefreshed.current = true;
    // `true`: the router may never have had a VPN.
    const access = await readRemoteAccess(network, true);
    // Without an Internet line there is nothing to set the VPN up on, so the read counts as failed
    // and `Reading` gets an error instead of data.
    if (!access.wanConfig.length) throw new Error(t('vpnConfig.noLine'));
    return access;
  });
  // Undefined until the first read has worked, which is neither on nor off.
  useProgramInUse(network, query.data?.isOn);
  const loadData = () => void query.refetch();
  /** Shows a confirmed change of the VPN. Reading everything again would take long. */
  const showChange = (change: (current: RemoteAccess) => Partial<RemoteAccess>) =>
    queryClient.setQueryData<RemoteAccess>(pageKey, (current) => current && { ...current, ...change(current) });
  // Updates both forms in which the settings are cached, as `VpnBaseConfig` opens with `vpnConfig`
  // and the user data needs the key from `vpnBaseInfo`. Saving there uses the first Internet line,
  // so the entry takes over that line's interface too, which `hasLostLine` can then judge. Without
  // a line, the old interface stays.
  const showSettings = (vpnBaseInfo: VpnBaseArgs) =>
    showChange(({ vpnConfig, wanConfig: [line] }) => ({
      vpnBaseInfo,
      vpnConfig: { ...vpnConfig, ...settingsOf(vpnBaseInfo), ...(line && { ipsecIntfAlais: interfaceOf(line) }) },
    }));
  // Passes the cached users through `change` and stores the result. Before any data is there,
  // `showChange` leaves the entry undefined.
  const changeUsers: ChangeUsers = (change) => showChange(({ accountMap }) => ({ accountMap: change(accountMap) }));
  // Once the router has confirmed, only `isOn` is changed. Users and settings stay in the entry,
  // so a setup that is started right afterwards gets the same users.
  const switchOff = useWrite(
    () => {
      trackVpn(network, eventRecords.evVpnClose);
      return endRemoteAccess(network);
    },
    key,
    () => showChange(() => ({ isOn: false })),
    { name: `end remote access ${network.lnid}` },
  );

  // The switch works only while the VPN is on, so this is always about switching off. The write
  // starts only if the question is confirmed.
  const askToSwitchOff = () =>
    askBefore(
      {
        title: t('vpnConfig.closeVpn'),
        message: t('vpnConfig.closeVpnTips'),
        act: t('vpnConfig.confirm'),
        stay: t('vpnConfig.cannel'),
      },
      switchOff.run,
    );

  const access = query.data;
  // Passes neither `isEdit` nor settings, so `VpnConfig` begins with a proposal. The users go
  // along, as the router may still have some.
  const start = () => {
    if (!access) return;
    trackVpn(network, eventRecords.evVpnClickStartConfig);
    const { maxAccountNum, wanConfig, lanConfig, accountMap } = access;
    navigate('VpnConfig', { network, maxAccountNum, wanConfig, lanConfig, accountMap, loadData });
  };
  const showGuide = () => {
    trackVpn(network, eventRecords.evVpnLookTerminalGuide);
    navigate('VpnTerminalGuide');
  };
  // `showSettings` runs only after the router has taken the change, so an abandoned or failed edit
  // leaves this page as it was.
  const openSettings = ({ vpnConfig, wanConfig, lanConfig }: RemoteAccess) =>
    navigate('VpnBaseConfig', { network, vpnConfig, wanConfig, lanConfig, onSaved: showSettings });
  // `changeUsers` goes along so that users added on that screen appear here, too. The address is
  // empty if there is no line.
  const openUserData = ({ accountMap, maxAccountNum, vpnBaseInfo, wanConfig }: RemoteAccess) =>
    navigate('VpnAddAccount', {
      network,
      accountMap,
      maxAccountNum,
      refreshFunc: changeUsers,
      serverInfo: { ip: wanConfig[0]?.ipaddr ?? '', secretKey: vpnBaseInfo.secretKey },
    });
  const lookOnly = lookOnlyNote(network);
  const guideButton = (
    <Button type="primary" onPress={showGuide}>
      {t('vpnConfig.gotoGerminalGuide')}
    </Button>
  );
  // If the network may only be looked at, the note takes the button's place.
  const startButton = lookOnly ?? (
    <Button type="primary" onPress={start}>
      {t('vpnConfig.startingConfig')}
    </Button>
  );
  // The foot stays empty until there is data, since only then is it known which button fits. While
  // switching off is under way, the switch already shows off, but the rest of the page stays until
  // the router has confirmed.
  return (
    <Screen foot={access && (access.isOn ? guideButton : startButton)}>
      <Reading
        query={query}
        loading={<RunProgress title={t('vpnConfig.loadingConfig')} note={t('addDevice.lookingNote')} needsPhone />}
        failure={t('vpnConfig.loadingConfigErr')}
      >
        {(remoteAccess) => (
          <>
            <Rows note={t('vpnConfig.vpnTypeTips1')}>
              <SwitchRow
                title={t('vpnConfig.vpnTypeTips')}
                value={remoteAccess.isOn && !switchOff.isBusy}
                loading={switchOff.isBusy}
                disabled={!remoteAccess.isOn || !!lookOnly}
                onChange={askToSwitchOff}
              />
            </Rows>
            {remoteAccess.isOn ? (
              <>
                {lookOnly}
                {hasLostLine(remoteAccess) ? <Notice text={t('vpnConfig.lostLine')} /> : null}
                <Rows>
                  <Row
                    title={t('vpnConfig.baseArgs')}
                    value={t('vpnConfig.configed')}
                    onPress={() => openSettings(remoteAccess)}
                  />
                  <Row title={t('vpnConfig.gotoCopy')} onPress={() => openUserData(remoteAccess)} />
                </Rows>
                <VpnAccountList
                  accountMap={remoteAccess.accountMap}
                  maxNum={remoteAccess.maxAccountNum}
                  isReadOnly={!!lookOnly}
                  {...usersAtRouter(network, changeUsers)}
                />
              </>
            ) : (
              <Card>
                <Picture source={getImage(t('imgPath.VpnGuide_vpnguide'))} />
              </Card>
            )}
          </>
        )}
      </Reading>
    </Screen>
  );
}
