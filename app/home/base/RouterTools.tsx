import { ask } from '#/components/overlay/ask';
import { tell } from '#/components/overlay/tell';
import { Card } from '#/components/screen/Card';
import { Colors } from '#/core/constants/Colors';
import { navigate } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { queryClient, useRead } from '#/core/useRead';
import { useWrite } from '#/core/useWrite';
import { rebootNetwork } from '#/features/netDetail';
import { deviceUpgradeProcess } from '#/features/upgrade';
import { inGroup } from '#/model/settings/inGroup';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getLedConfig, setLedConfig } from '#/services/cloud/led';
import { ensureWritable } from '../shared/ensureWritable';
import { type HomeTool, HomeTools } from '../shared/HomeTools';
import { routerThere } from '../shared/routerThere';

const useLed = (network: NetworkRecord) => {
  const key = ['homeBase', network.lnid, 'led'];
  const read = () => inGroup(network, getLedConfig);
  const { data } = useRead(key, read);
  const { run, isBusy } = useWrite(async () => {
    await ensureWritable(network);
    const known = data ?? (await read());
    const oldLed = 'enable' in known ? known.enable : undefined;
    if (oldLed === undefined) throw new Error(known.msg);
    const newLed = !oldLed;
    trackEvent(eventRecords.evClickBaseLed, { oldLed, newLed });
    const { success, msg } = await inGroup(network, (groupId) => setLedConfig(groupId, newLed));
    if (!success) throw new Error(msg);
    queryClient.setQueryData(key, { ...known, enable: newLed });
  }, key);
  return { isOn: data?.enable, toggle: run, isBusy };
};

const useRestart = (network: NetworkRecord) => {
  const t = I18n.t;
  const { run, isBusy } = useWrite(
    async () => {
      await ensureWritable(network);
      trackEvent(eventRecords.evClickBaseReboot, undefined, { network });
      const { success } = await rebootNetwork(network, true);
      if (success) tell('common.notice', t('NetInfoDetail.susTip'), [{ text: t('createNet.gotIt') }]);
      else tell('NetInfoDetail.failedReboot', t('NetInfoDetail.againTip'));
    },
    [],
    undefined,
    `restart ${network.lnid}`,
  );
  const restart = () =>
    ask({
      title: t('common.notice'),
      message: t('baseScene.rebootTips'),
      buttons: [
        { text: t('common.cancel'), style: 'cancel' },
        { text: t('baseScene.rebootSure'), onPress: run },
      ],
    });
  return { restart, isBusy };
};

/** What can be done with the router itself. */
export function RouterTools({ network }: { network: NetworkRecord }) {
  const t = I18n.t;
  const led = useLed(network);
  const { restart, isBusy: isRestarting } = useRestart(network);
  const upgrade = useWrite(async () => {
    trackEvent(eventRecords.evClickBaseDevUpgreade, undefined, { network });
    await deviceUpgradeProcess(undefined, network, true);
  }, []);
  const owner = { network, fromNimbo: true };
  const tools: HomeTool[] = [
    { key: 'reStart', name: t('baseScene.restart'), icon: 'restart', isBusy: isRestarting, onPress: restart },
    { key: 'upgrade', name: t('baseScene.upgrade'), icon: 'update', isBusy: upgrade.isBusy, onPress: upgrade.run },
    {
      key: 'pilot',
      name: t(led.isOn === undefined ? 'baseScene.led' : led.isOn ? 'baseScene.ledOpen' : 'baseScene.ledClose'),
      icon: 'lightbulb-on',
      color: led.isOn ? undefined : Colors.text3,
      isBusy: led.isBusy,
      onPress: led.toggle,
    },
    {
      key: 'password',
      name: t('baseScene.password'),
      icon: 'shield-key',
      onPress: () => navigate('EditKestroPassword', owner),
    },
    { key: 'lan', name: t('baseScene.lan'), icon: 'lan', onPress: () => navigate('EditLan', owner) },
  ];
  return (
    <Card title={t('baseScene.tools')}>
      <HomeTools tools={tools.map((tool) => ({ ...tool, onPress: () => routerThere(network) && tool.onPress() }))} />
    </Card>
  );
}
