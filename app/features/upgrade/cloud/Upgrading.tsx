import { DeviceRow } from '#/components/device/DeviceRow';
import { useHeader } from '#/components/header/useHeader';
import { Notice } from '#/components/screen/Notice';
import { Row } from '#/components/screen/Row';
import { RunProgress } from '#/components/screen/RunProgress';
import { Skeleton } from '#/components/screen/Skeleton';
import { StatusBadge } from '#/components/screen/StatusBadge';
import { Constant } from '#/core/constants/Constant';
import { refreshNetInfoDetail } from '#/core/helpers/refreshScreens';
import { useWhenInFront } from '#/core/inFront';
import { replace, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useRun } from '#/core/useRun';
import { shortVersion } from '../versionLabel';
import { noteUpgradeEnd } from './beginUpgrade';
import { CardList } from './CardList';
import { CardPage } from './CardPage';
import { isPreparing } from './preparation';
import { type Job, type JobDevice, readJob } from './readJob';
import { isJobOverdue, upgradeStatusText } from './startText';
import { upgradeKey } from './useInstallation';

const states = {
  done: { tone: 'success', text: 'deviceUpdate.done', share: 1 },
  away: { tone: 'primary', text: 'deviceUpdate.restarting', share: 0.5 },
  old: { tone: 'neutral', text: 'deviceUpdate.waiting', share: 0 },
} as const;

/** Returns undefined while the upgrade is being prepared. */
const percentOf = (devices: JobDevice[]) =>
  devices.length
    ? (100 * devices.reduce((sum, { state }) => sum + states[state].share, 0)) / devices.length
    : undefined;

const doneOf = (devices: JobDevice[]) =>
  I18n.t('deviceUpdate.doneOf', {
    count: devices.filter(({ state }) => state === 'done').length,
    all: devices.length,
  });

/**
 * Shows how far a network's upgrade has come on each device, or that the cloud still prepares it. When it is over, its
 * record opens.
 */
export default function Upgrading({ route }: ScreenProps<'Upgrading'>) {
  const { network, fromNimbo, jobUniqueId } = route.params;
  const isIntl = Constant.isIntlVersion();
  const query = useRun(
    upgradeKey(network, jobUniqueId ?? 'newest'),
    async (): Promise<Job> => {
      if (!jobUniqueId && (await isPreparing(network))) return { isRunning: true, devices: [] };
      const job = await readJob(network, jobUniqueId);
      return { ...job, isRunning: job.isRunning && !isJobOverdue(job.startTime) };
    },
    6000,
  );
  const { data, isFetchedAfterMount, refetch } = query;
  const refresh = { label: I18n.t('components.refresh'), icon: 'shuaxin', onPress: () => refetch() };
  useHeader({
    title: I18n.t(isIntl ? 'deviceUpdate.onekeyUpgrade' : 'toolkit.networkUpgrade'),
    subtitle: network.networkName,
    right: isIntl ? refresh : undefined,
  });
  useWhenInFront(isFetchedAfterMount && data?.isRunning === false, () => {
    void noteUpgradeEnd(network);
    refreshNetInfoDetail(fromNimbo);
    replace('UpgradeLog', { network, fromNimbo });
  });

  const warning = <Notice text={I18n.t('deviceUpdate.keepPower')} />;
  const loading = (
    <>
      {warning}
      <Skeleton />
    </>
  );
  const titleOf = (devices: JobDevice[], startTime?: number) => {
    if (!devices.length) return I18n.t('deviceUpdate.preparing');
    return isIntl ? upgradeStatusText(startTime) : I18n.t('deviceUpdate.upgradingTips');
  };
  return (
    <CardPage query={query} failure={I18n.t('deviceUpdate.notRead')} loading={loading}>
      {({ devices, startTime }) => (
        <CardList
          query={query}
          above={
            <>
              {warning}
              <RunProgress
                percent={percentOf(devices)}
                title={titleOf(devices, startTime)}
                note={devices.length ? doneOf(devices) : undefined}
              >
                <Row icon="wifi" title={I18n.t('deviceUpdate.upgradingTips2')} note={I18n.t('deviceUpdate.comeBack')} />
              </RunProgress>
            </>
          }
          cards={[{ key: 'devices', rows: devices }]}
          keyOf={({ serialNumber }) => serialNumber}
        >
          {(device) => (
            <DeviceRow
              device={device}
              notes={[device.serialNumber, shortVersion(device.wanted)]}
              badge={<StatusBadge tone={states[device.state].tone} text={I18n.t(states[device.state].text)} />}
            />
          )}
        </CardList>
      )}
    </CardPage>
  );
}
