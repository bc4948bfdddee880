import { useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { ask } from '#/components/overlay/ask';
import { Empty } from '#/components/screen/Empty';
import { Notice } from '#/components/screen/Notice';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { RunProgress } from '#/components/screen/RunProgress';
import { Screen } from '#/components/screen/Screen';
import { StatusBadge } from '#/components/screen/StatusBadge';
import { useWrite } from '#/core/changes/useWrite';
import { bytesText } from '#/core/helpers/data';
import type { ScreenProps } from '#/core/navigation';
import { phoneRun, startRun } from '#/core/startRun';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import { useRun } from '#/core/useRun';
import { newestOf, shortVersion } from '#/features/upgrade';
import type { BridgeDetail } from '#/services/device/bridges/bridgeRecords';
import { getPykDeviceHostName } from '../access/bridgeNames';
import { isUpgraded, readVersions, sendFirmware } from './sendFirmware';

/**
 * Lists the wireless bridges for which there is newer firmware, and sends it to them from the phone. Afterwards the
 * user can check which have it.
 */
export default function BridgeUpgrade({ route }: ScreenProps<'BridgeUpgrade'>) {
  const t = I18n.t;
  const { upgradeList, isUnsure, ...target } = route.params;
  const { network } = target;
  useHeader({ title: t('upgradeNet.onkeyUpgrade'), subtitle: network.networkName });
  const key = ['bridge upgrade', network.lnid];
  const { data: run } = useRun(key, () => phoneRun(key), 500);
  /** Whether firmware was being sent while this page was open. What an earlier run has sent doesn't count. */
  const [isFollowed, setFollowed] = useState(false);
  if (run?.isRunning && !isFollowed) setFollowed(true);
  const isSent = isFollowed && run?.result === 'done';

  const [currentBridges, setCurrentBridges] = useState<BridgeDetail[]>([]);
  const checkVersions = useWrite(() => readVersions(target), [], setCurrentBridges);
  const currentStateOf = (bridge: BridgeDetail) => currentBridges.find(({ sn }) => sn === bridge.sn) ?? bridge;
  const isDone = upgradeList.every((upgrade) =>
    upgrade.devList.every((bridge) => isUpgraded(currentStateOf(bridge), upgrade)),
  );

  const start = () => {
    trackEvent(eventRecords.nbClickUpgrade, {}, { network });
    void startRun(key, t('upgradeNet.onkeyUpgrade'), (tell) => sendFirmware(target, upgradeList, tell));
  };
  if (!upgradeList.length) {
    return (
      <Screen>
        {isUnsure ? (
          <Empty title={t('netBridgeMng.noNewer')} text={t('netBridgeMng.noNewerText')} />
        ) : (
          <Empty icon="chenggong" title={t('netBridgeMng.allCurrent')} />
        )}
      </Screen>
    );
  }
  if (run?.isRunning) {
    return (
      <Screen>
        <RunProgress percent={run.percent} title={t('netBridgeMng.sendingFirmware')} note={t('createNet2.holdOn')} />
      </Screen>
    );
  }
  const askToStart = () =>
    ask({
      title: t('netBridgeMng.upgradeBridges'),
      message: t('netBridgeMng.upgradeCutsLinks'),
      buttons: [
        { text: t('common.cancel'), style: 'cancel' },
        { text: t('devDetail.upgrade'), onPress: start },
      ],
    });
  // Some bridges may still have the old firmware after a while.
  const upgradeButton = (
    <Button key="upgrade" type={isSent ? undefined : 'primary'} onPress={askToStart}>
      {t('devDetail.upgrade')}
    </Button>
  );
  const versionsButton = (
    <Button key="look" type="primary" loading={checkVersions.isBusy} onPress={checkVersions.run}>
      {t('netBridgeMng.seeVersions')}
    </Button>
  );
  const buttonsAfterSending = currentBridges.length ? [upgradeButton, versionsButton] : versionsButton;
  const buttons = isSent ? buttonsAfterSending : upgradeButton;
  return (
    <Screen foot={isDone ? undefined : buttons}>
      {isFollowed && run?.fault ? <Notice tone="danger" text={run.fault} /> : null}
      {isDone ? (
        <Notice tone="success" text={t('netBridgeMng.allCurrent')} />
      ) : isSent ? (
        <Notice tone="primary" text={t('netBridgeMng.bridgesInstall')} />
      ) : null}
      {upgradeList.map((bridgeUpgrade) => {
        const { versionCode, fileSize } = newestOf(bridgeUpgrade.target);
        const isOnPhone = isSent || bridgeUpgrade.target.existFirmwareFile;
        const note = isOnPhone ? undefined : t('netBridgeMng.fileIsFetched', { size: bytesText(fileSize) });
        return (
          <Rows
            key={bridgeUpgrade.devType}
            title={labelled(bridgeUpgrade.devType, shortVersion(versionCode))}
            note={note}
          >
            {bridgeUpgrade.devList.map((bridge) => (
              <Row
                key={bridge.sn}
                title={getPykDeviceHostName(bridge)}
                note={shortVersion(currentStateOf(bridge).softversion)}
                right={
                  isUpgraded(currentStateOf(bridge), bridgeUpgrade) ? (
                    <StatusBadge text={t('netBridgeMng.current')} tone="success" />
                  ) : (
                    <StatusBadge text={t('netBridgeMng.older')} tone="warning" />
                  )
                }
              />
            ))}
          </Rows>
        );
      })}
    </Screen>
  );
}
