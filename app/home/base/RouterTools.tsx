import { ask } from '#/components/overlay/ask';
import { refuse } from '#/components/overlay/refuse';
import { tell } from '#/components/overlay/tell';
import { Card } from '#/components/screen/Card';
import { useWrite } from '#/core/changes/useWrite';
import { Colors } from '#/core/constants/Colors';
import { navigate } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
import { queryClient, useRead } from '#/core/useRead';
import { rebootNetwork } from '#/features/netDetail';
import { deviceUpgradeProcess, upgradeRisk } from '#/features/upgrade';
import { atCloud, changeAtCloud } from '#/model/cloud/atCloud';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getLedConfig, setLedConfig } from '#/services/cloud/led';
import { homeBaseKey } from '../project/homes/useHomeState';
import { type HomeTool, HomeTools } from '../shared/HomeTools';
import { isLookOnly } from '../shared/LookOnly';
import { requireOnlineRouter } from '../shared/routerTrouble';

/** Reads whether the lights of the home's routers are on. `toggle` switches them over. */
const useLed = (network: NetworkRecord) => {
  const key = homeBaseKey(network, 'led');
  const read = () => atCloud(network, getLedConfig);
  const { data } = useRead(key, read);
  const { run, isBusy } = useWrite(async () => {
    const current = data ?? (await read());
    const { enable: oldLed } = current;
    const newLed = !oldLed;
    trackEvent(eventRecords.evClickBaseLed, { oldLed, newLed });
    const isSet = async () => (await read()).enable === newLed;
    await changeAtCloud(network, (groupId) => setLedConfig(groupId, newLed), isSet);
    queryClient.setQueryData(key, { ...current, enable: newLed });
  }, key);
  return { isOn: data?.enable, toggle: run, isBusy };
};

/** Returns `restart`, which restarts all routers of the home once the user has agreed. */
const useRestart = (network: NetworkRecord) => {
  const t = I18n.t;
  const { run, isBusy } = useWrite(
    async () => {
      trackEvent(eventRecords.evClickBaseReboot, undefined, { network });
      await rebootNetwork(network, true);
      tell('common.notice', t('NetInfoDetail.susTip'), [{ text: t('createNet.gotIt') }]);
    },
    [],
    undefined,
    { name: `restart ${network.lnid}` },
  );
  const askToRestart = useWrite(
    () => upgradeRisk(network),
    [],
    (risk) =>
      ask({
        title: t('common.notice'),
        message: sentences(t('baseScene.rebootTips'), risk),
        buttons: [
          { text: t('common.cancel'), style: 'cancel' },
          { text: t('baseScene.rebootSure'), onPress: run },
        ],
      }),
  );
  return { restart: askToRestart.run, isBusy: isBusy || askToRestart.isBusy };
};

/** Whether the user can change the routers now. If not, tells him why. */
const mayChange = (network: NetworkRecord) =>
  isLookOnly(network) ? refuse(I18n.t('projectV2.onlyReadSharedProject')) : requireOnlineRouter(network);

const ledTextOf = (isOn: boolean | undefined) => {
  if (isOn === undefined) return 'baseScene.led';
  return isOn ? 'baseScene.ledOpen' : 'baseScene.ledClose';
};

/** The tools for the home's routers: restart, firmware, lights, password and the addresses of the home network. */
export function RouterTools({ network }: { network: NetworkRecord }) {
  const t = I18n.t;
  const led = useLed(network);
  const { restart, isBusy: isRestarting } = useRestart(network);
  const upgrade = useWrite(async () => {
    trackEvent(eventRecords.evClickBaseDevUpgreade, undefined, { network });
    await deviceUpgradeProcess(undefined, network, true);
  }, []);
  const target = { network, fromNimbo: true };
  const tools: HomeTool[] = [
    { key: 'reStart', name: t('baseScene.restart'), icon: 'restart', isBusy: isRestarting, onPress: restart },
    { key: 'upgrade', name: t('toolkit.networkUpgrade'), icon: 'update', isBusy: upgrade.isBusy, onPress: upgrade.run },
    {
      key: 'pilot',
      name: t(ledTextOf(led.isOn)),
      icon: 'lightbulb-on',
      color: led.isOn ? undefined : Colors.text3,
      isBusy: led.isBusy,
      onPress: led.toggle,
    },
    {
      key: 'password',
      name: t('baseScene.password'),
      icon: 'key',
      onPress: () => navigate('EditKestroPassword', target),
    },
    { key: 'lan', name: t('baseScene.lan'), icon: 'lan', onPress: () => navigate('EditLan', target) },
  ];
  return (
    <Card title={t('baseScene.tools')}>
      <HomeTools tools={tools.map((tool) => ({ ...tool, onPress: () => mayChange(network) && tool.onPress() }))} />
    </Card>
  );
}
