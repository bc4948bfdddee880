import { Text } from 'react-native';
import { useSelector } from 'react-redux';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Progress } from '#/components/kit/Progress';
import { Card } from '#/components/screen/Card';
import { Empty } from '#/components/screen/Empty';
import { Reading } from '#/components/screen/Reading';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { StatusBadge } from '#/components/screen/StatusBadge';
import { type } from '#/components/theme';
import { bytesText } from '#/core/helpers/data';
import { navigate } from '#/core/navigation';
import type { StoreState } from '#/core/store/types';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n, withUnit } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { shortVersion } from '../versionLabel';
import type { DevFirmwareEntry } from './DevFirmwareEntry';
import { fetchDeviceVersionRemind } from './firmwareCatalogue';
import { newestOf } from './firmwareNeed';
import { type FileProgress, useFirmwareDownloads } from './useFirmwareDownloads';

const isMissing = ({ status, newVersion }: DevFirmwareEntry) => status !== 'finish' || !!newVersion;

/** Shows a firmware file: that it is on the phone, or a button to download it, or how far that has come. */
function FileRow({ entry, run = {}, start }: { entry: DevFirmwareEntry; run?: FileProgress; start: () => void }) {
  const { versionCode, fileSize } = newestOf(entry);
  const { percent, fault } = run;
  const canDownload = isMissing(entry);
  const description = `${shortVersion(versionCode)} · ${bytesText(fileSize)}`;
  return (
    <Row
      title={entry.devType}
      note={
        percent === undefined ? (
          (fault ?? description)
        ) : (
          <Progress percent={percent} accessibilityLabel={entry.devType} />
        )
      }
      value={percent === undefined ? undefined : withUnit(percent, '%')}
      right={canDownload ? undefined : <StatusBadge tone="success" text={I18n.t('experienceMgr.onPhone')} />}
      control={
        canDownload && percent === undefined ? (
          <Button
            size="middle"
            onPress={start}
            accessibilityLabel={I18n.t('experienceMgr.downloadOf', { name: entry.devType })}
          >
            {I18n.t(fault ? 'common.retry' : 'experienceMgr.download')}
          </Button>
        ) : undefined
      }
    />
  );
}

/**
 * Lists the firmware that the phone can bring to devices without the Internet. The user downloads the files here
 * beforehand.
 */
export default function ExperienceversionMgr() {
  useHeader({ title: I18n.t('experienceMgr.title') });
  const list = useSelector(({ app }: StoreState) => app.devFirmwareList ?? []) as DevFirmwareEntry[];
  const query = useRead(['firmware'], async () => {
    const catalogue = await fetchDeviceVersionRemind();
    return { ...catalogue, success: catalogue.code === 0 };
  });
  const { runs, start } = useFirmwareDownloads();
  const download = (entry: DevFirmwareEntry) => {
    trackEvent(eventRecords.clickExperienceDownload, { devType: entry.devType, version: newestOf(entry).versionCode });
    void start(entry);
  };
  const missingFiles = list.filter(isMissing);
  const downloadAll = () => {
    trackEvent(eventRecords.clickExperienceAllDownload);
    for (const entry of missingFiles) void start(entry);
  };
  const isBusy = missingFiles.some(({ devType }) => runs[devType]?.percent !== undefined);
  const downloadAllButton = (
    <Button type="primary" loading={isBusy} onPress={downloadAll}>
      {I18n.t('experienceMgr.downloadAll')}
    </Button>
  );
  return (
    <Screen foot={query.data && missingFiles.length ? downloadAllButton : undefined}>
      <Reading query={query} failure={I18n.t('experienceMgr.notRead')}>
        {() => (
          <>
            <Card title={I18n.t('experienceMgr.upgradeNote')}>
              <Text style={type.text}>{I18n.t('experienceMgr.upgrateNotice')}</Text>
            </Card>
            {list.length ? (
              <Rows>
                {list.map((entry) => (
                  <FileRow key={entry.devType} entry={entry} run={runs[entry.devType]} start={() => download(entry)} />
                ))}
              </Rows>
            ) : (
              <Empty icon="queshengkong" title={I18n.t('experienceMgr.quickUpgrade')} />
            )}
            <Rows>
              <Row
                icon="ap"
                title={I18n.t('localUpgrade.apUpgrade')}
                note={I18n.t('experienceMgr.newApNote')}
                onPress={() => navigate('KivDevUpgrade')}
              />
            </Rows>
          </>
        )}
      </Reading>
    </Screen>
  );
}
