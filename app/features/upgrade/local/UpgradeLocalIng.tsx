import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Progress } from '#/components/kit/Progress';
import { Card } from '#/components/screen/Card';
import { Empty } from '#/components/screen/Empty';
import { Notice } from '#/components/screen/Notice';
import { Screen } from '#/components/screen/Screen';
import { bytesText } from '#/core/helpers/data';
import { getDeviceName } from '#/core/helpers/deviceInfo';
import { back, replace, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { versionLabel } from '../versionLabel';
import { newestOf } from './firmwareNeed';
import { openLocalUpgrade } from './openLocalUpgrade';
import { useFirmwareDownloads } from './useFirmwareDownloads';

/** Lets the user download the firmware file that the phone lacks for an upgrade, and then start the upgrade. */
export default function UpgradeLocalIng({ route }: ScreenProps<'UpgradeLocalIng'>) {
  const { device } = route.params;
  useHeader({ title: I18n.t('localUpgrade.onlineUpgrade'), subtitle: device && getDeviceName(device) });
  const firmware = newestOf(route.params.targetVersion);
  const { runs, start } = useFirmwareDownloads();
  const { percent, isDone, fault } = runs[firmware.devType] ?? {};
  const upgrade = () =>
    openLocalUpgrade({ ...route.params, targetVersion: { ...firmware, existFirmwareFile: true } }, replace);
  return (
    <Screen
      foot={[
        <Button key="back" onPress={() => back(route)}>
          {I18n.t('common.cancel')}
        </Button>,
        <Button
          key="go"
          type="primary"
          loading={percent !== undefined}
          onPress={() => (isDone ? upgrade() : start(firmware))}
        >
          {I18n.t(isDone ? 'netInfo.upgradeNow' : 'localUpgrade.download')}
        </Button>,
      ]}
    >
      {fault ? <Notice tone="danger" text={fault} /> : null}
      <Card>
        <Empty
          bare
          icon={isDone ? 'chenggong' : 'download'}
          title={I18n.t(isDone ? 'localUpgrade.fileIsHere' : 'localUpgrade.fileIsMissing')}
          text={I18n.t(isDone ? 'localUpgrade.fileIsHereNote' : 'localUpgrade.fileIsMissingNote', {
            version: versionLabel(firmware.versionCode),
            size: bytesText(firmware.fileSize),
          })}
        />
        {percent === undefined ? null : (
          <Progress percent={percent} accessibilityLabel={I18n.t('localUpgrade.download')} />
        )}
      </Card>
    </Screen>
  );
}
