import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Empty } from '#/components/screen/Empty';
import { Notice } from '#/components/screen/Notice';
import { Reading } from '#/components/screen/Reading';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { RunProgress } from '#/components/screen/RunProgress';
import { Screen } from '#/components/screen/Screen';
import { back, replace, type ScreenProps } from '#/core/navigation';
import { phoneRun, startRun } from '#/core/startRun';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { useRun } from '#/core/useRun';
import { versionLabel } from '#/features/upgrade';
import { getWifiName } from '#/services/device/bridges/bridgeRecords';
import { nbDbGetDevice } from './nbDb';
import { olderBridgeKey, useOlderBridge } from './olderBridge';
import { bridgeName } from './oneBridge';
import { readUpgrade, sendFirmware } from './sendFirmware';

/** Offers the newer firmware that the phone has for one older wireless bridge, and sends it to the bridge. */
export default function Upgrade({ route }: ScreenProps<'Upgrade'>) {
  const t = I18n.t;
  const { mac = '', isDetail } = route.params ?? {};
  const bridge = nbDbGetDevice(null, null, mac);
  useHeader({ title: t('netBridgeMng.upgradeBridge'), subtitle: bridge ? bridgeName(bridge) : getWifiName(mac) });
  const runAtBridge = useOlderBridge({ mac });
  const query = useRead(
    olderBridgeKey({ mac }, 'upgrade'),
    async (): Promise<Partial<Awaited<ReturnType<typeof readUpgrade>>>> => (mac ? runAtBridge(readUpgrade) : {}),
  );
  const key = ['firmware of an older bridge', mac];
  const { data: run } = useRun(
    key,
    () => phoneRun(key),
    500,
    ({ result }) => {
      if (result === 'done') replace('UpgradeSuccess', { isDetail });
    },
  );
  const start = () => void startRun(key, t('netBridgeMng.upgradeBridge'), (tell) => sendFirmware(runAtBridge, tell));

  if (run?.isRunning) {
    return (
      <Screen>
        <RunProgress percent={run.percent} title={t('netBridgeMng.versionDistribute')} note={t('createNet2.holdOn')} />
      </Screen>
    );
  }
  const laterButton = (
    <Button key="later" onPress={() => back(route)}>
      {t('netBridgeMng.notNow')}
    </Button>
  );
  const upgradeButton = (
    <Button key="now" type="primary" onPress={start}>
      {t('devDetail.upgrade')}
    </Button>
  );
  return (
    <Screen foot={query.data?.firmware ? [laterButton, upgradeButton] : undefined}>
      {run?.fault ? <Notice tone="danger" text={run.fault} /> : null}
      <Reading query={query}>
        {({ firmware, sysinfo }) =>
          firmware ? (
            <Rows note={t('netBridgeMng.upgradeCutsLinks')}>
              <Row title={t('netBridgeMng.runsNow')} value={versionLabel(sysinfo?.software_version)} />
              <Row title={t('netBridgeMng.newest')} value={versionLabel(firmware.versionCode)} />
            </Rows>
          ) : (
            <Empty title={t('netBridgeMng.noNewer')} text={t('netBridgeMng.noNewerHeld')} />
          )
        }
      </Reading>
    </Screen>
  );
}
