import { useEffect } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Empty } from '#/components/screen/Empty';
import { Failure } from '#/components/screen/Failure';
import { IconTile } from '#/components/screen/IconTile';
import { Row } from '#/components/screen/Row';
import { RunProgress } from '#/components/screen/RunProgress';
import { Screen } from '#/components/screen/Screen';
import { getDeviceName } from '#/core/helpers/deviceInfo';
import { refreshFinDevice } from '#/core/helpers/refreshScreens';
import { back, navigate, type ScreenProps, useBackButton } from '#/core/navigation';
import { phoneRun, startRun } from '#/core/startRun';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import { useRun } from '#/core/useRun';
import { versionLabel } from '../versionLabel';
import { newestOf } from './firmwareNeed';
import { SENT_PERCENT, upgradeOnSite } from './upgradeOnSite';
import { localUpgradeKey } from './useLocalUpgrade';

const goHome = () => navigate('HomeTabs');

/**
 * Brings firmware from the phone to a device as soon as the page opens, and shows the progress and the result. If the
 * phone is already upgrading the device, only shows that.
 */
export default function DeviceUpgrade({ route }: ScreenProps<'DeviceUpgrade'>) {
  const { params } = route;
  const { network, targetVersion, device, sn = device?.serialNumber ?? '', isCreateNet, needGobackHome } = params;
  // A project that is being created has no name yet.
  const networkLabel = isCreateNet ? network?.masterList?.[0]?.productClass : network?.networkName;
  const title = I18n.t('localUpgrade.upgrade');
  const name = device ? getDeviceName(device) : networkLabel;
  useHeader({ title, subtitle: name, onBack: goHome });
  useBackButton(goHome);
  const key = localUpgradeKey(sn);
  const { data, isFetchedAfterMount } = useRun(key, () => phoneRun(key), 500);
  // The user may upgrade another device meanwhile.
  const start = () => startRun(key, name ? labelled(title, name) : title, (tell) => upgradeOnSite(params, tell));
  // biome-ignore lint/correctness/useExhaustiveDependencies: once, whatever changes later
  useEffect(() => void start(), []);

  const leave = () => {
    if (needGobackHome) return goHome();
    back(route);
    if (isCreateNet) refreshFinDevice();
  };
  const version = versionLabel(newestOf(targetVersion).versionCode);
  const { result, percent = 0, fault } = (isFetchedAfterMount && data) || {};
  if (result === 'failed' || result === 'canceled') {
    return (
      <Screen foot={<Button onPress={goHome}>{I18n.t('localUpgrade.backToProjects')}</Button>}>
        <Failure
          title={I18n.t('localUpgrade.notUpgraded')}
          message={fault ?? I18n.t('localUpgrade.noPassword')}
          onRetry={start}
        />
      </Screen>
    );
  }
  if (result === 'done') {
    return (
      <Screen
        foot={
          <Button type="primary" onPress={leave}>
            {I18n.t('common.back')}
          </Button>
        }
      >
        <Empty
          picture={<IconTile name="chenggong" tone="success" size={56} round />}
          title={I18n.t('deviceUpdate.done')}
          text={I18n.t('localUpgrade.runsNow', { version })}
        />
      </Screen>
    );
  }
  const isSent = percent >= SENT_PERCENT;
  return (
    <Screen>
      <RunProgress
        percent={percent}
        title={I18n.t(isSent ? 'localUpgrade.installing' : 'localUpgrade.sending', { version })}
        note={I18n.t(isSent ? 'localUpgrade.stepInstall' : 'localUpgrade.stepSend')}
      >
        <Row icon="gongdian" title={I18n.t('localUpgrade.keepPower')} note={I18n.t('localUpgrade.keepPowerNote')} />
        <Row icon="wifi" title={I18n.t('localUpgrade.keepWifi')} note={I18n.t('localUpgrade.keepWifiNote')} />
      </RunProgress>
    </Screen>
  );
}
