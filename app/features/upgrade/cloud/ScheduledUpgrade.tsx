import { DeviceRow } from '#/components/device/DeviceRow';
import { Button } from '#/components/kit/Button';
import { lookOnlyNote } from '#/components/network/lookOnlyNote';
import { ask } from '#/components/overlay/ask';
import { Empty } from '#/components/screen/Empty';
import { Skeleton } from '#/components/screen/Skeleton';
import { useWrite } from '#/core/changes/useWrite';
import { Constant } from '#/core/constants/Constant';
import { toast } from '#/core/helpers/toast';
import { useWhenInFront } from '#/core/inFront';
import { back, replace, type ScreenProps } from '#/core/navigation';
import { reasonOf } from '#/core/reasonOf';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { shortVersion } from '../versionLabel';
import { callOff, openProgress, type StartedUpgrade, showUpgrade } from './beginUpgrade';
import { CardList } from './CardList';
import { CardPage } from './CardPage';
import {
  checkUpdate,
  getUpgradeJobUniqueId,
  type RecommendUpgradeDevice,
  type RunningJob,
  type UpgradeCheckResult,
} from './cloudUpgradeApi';
import { groupCards } from './groups';
import { type JobDevice, readJob } from './readJob';
import { hourText, projectTimeText, upgradeStatusText } from './startText';
import { upgradeKey } from './useInstallation';

type Props = ScreenProps<'UpgradeDevice'> & {
  /** Upgrades these devices at once. */
  begin: (snList: string[]) => Promise<StartedUpgrade>;
  /** Runs once the upgrade was cancelled. `devices`: those that can be upgraded. `snList`: those that it was for. */
  onCalledOff: (devices: RecommendUpgradeDevice[], snList: string[]) => void;
  /** Returns what tells a device from others of the same name. */
  idOf: (device: JobDevice) => string;
};

/** Empty if no upgrade waits any more. */
type Plan = { job?: RunningJob; devices?: JobDevice[] };

const REFRESH_INTERVAL_MS = 30000;

const startTextOf = (startTime: number) =>
  Constant.isIntlVersion() ? upgradeStatusText(startTime) : hourText(startTime);

/**
 * Shows an upgrade that waits for its hour, with its devices. The user can cancel it or start it now. Once it has begun,
 * its progress opens.
 */
export function ScheduledUpgrade({ route, begin, onCalledOff, idOf }: Props) {
  const { network, fromNimbo } = route.params;
  const { lnid } = network;
  const query = useRead(
    upgradeKey({ lnid }, 'schedule'),
    async (): Promise<Plan> => {
      const job = await getUpgradeJobUniqueId(network);
      if (job.status === 'ERROR') throw new Error(job.msg);
      if (job.status === 'IDLE') return {};
      return { job, devices: (await readJob(network, job.jobUniqueId)).devices };
    },
    REFRESH_INTERVAL_MS,
  );
  const { job, devices = [] } = query.data ?? {};
  const { jobUniqueId = '', startTime, isScheduleUpgrade } = job ?? {};
  useWhenInFront(query.isFetchedAfterMount && isScheduleUpgrade === false, () =>
    replace('Upgrading', { network, fromNimbo, jobUniqueId }),
  );
  const snList = devices.map(({ serialNumber }) => serialNumber);
  const startText = startTime ? startTextOf(startTime) : '';
  // In the domestic edition the hour is chosen by the phone's clock.
  const projectTime = Constant.isIntlVersion() && projectTimeText(startTime, network.timezone);

  /** Shows what follows once the upgrade no longer waits. */
  const openPageFor = (state: UpgradeCheckResult) => {
    if (state.status === 'NEEDUPDATE') return onCalledOff(state.deviceList, snList);
    if (state.status === 'NONEED') return replace('NoUpgrade', { network, fromNimbo });
    if (state.status === 'EXECUTING') {
      return showUpgrade(route.params, { isWaiting: state.isScheduleUpgrade, isOther: true });
    }
    toast.fail(I18n.t('notice.updateNoticeError'));
    back(route);
  };
  /** Says that the upgrade has begun before it could be cancelled, and shows its progress. */
  const showBegun = () => {
    toast.showCenterTips(I18n.t('deviceUpdate.hasBegun'));
    openProgress(route.params);
  };

  const cancelUpgrade = useWrite(
    async () => {
      if (!(await callOff(network, jobUniqueId))) return undefined;
      return checkUpdate(network).catch((): UpgradeCheckResult => ({ status: 'ERROR' }));
    },
    upgradeKey({ lnid }),
    (nextState) => (nextState ? openPageFor(nextState) : showBegun()),
    { name: `upgrade called off ${lnid}` },
  );
  /**
   * Cancels the waiting upgrade, and upgrades the same devices at once. If it has begun by itself meanwhile, only shows
   * its progress. If the new upgrade can't begin, says that nothing is planned any more.
   */
  const startNow = useWrite(
    async () => {
      if (!(await callOff(network, jobUniqueId))) return { isWaiting: false };
      return begin(snList).catch((error) => {
        throw new Error([reasonOf(error), I18n.t('deviceUpdate.planIsOff')].filter(Boolean).join('\n'));
      });
    },
    upgradeKey({ lnid }),
    (startedUpgrade) => showUpgrade(route.params, startedUpgrade),
    { name: `upgrade scheduled ${lnid}` },
  );

  /**
   * Asks the user the question `message`, and runs `run` if he agrees. `text`: on the button for that. `event`: what
   * is reported then.
   */
  const askAndRun = (
    message: string,
    text: string,
    event: typeof eventRecords.evClickCannelScheduleBtn,
    run: () => void,
  ) =>
    ask({
      title: I18n.t('common.notice'),
      message,
      buttons: [
        { text: I18n.t('upgradeNet.letmesee'), style: 'cancel' },
        {
          text,
          onPress: () => {
            trackEvent(event, undefined, { network, fromNimbo });
            run();
          },
        },
      ],
    });
  const isBusy = cancelUpgrade.isBusy || startNow.isBusy;
  const buttons = [
    <Button
      key="cancel"
      loading={cancelUpgrade.isBusy}
      disabled={isBusy || !jobUniqueId}
      onPress={() =>
        askAndRun(
          I18n.t('upgradeNet.cannelScheduleUpgrade', { activeMomentText: startText }),
          I18n.t('deviceUpdate.cannelSchedule'),
          eventRecords.evClickCannelScheduleBtn,
          cancelUpgrade.run,
        )
      }
    >
      {I18n.t('deviceUpdate.cannelSchedule')}
    </Button>,
    <Button
      key="now"
      type="primary"
      loading={startNow.isBusy}
      // An empty list would mean every device.
      disabled={isBusy || !snList.length}
      onPress={() =>
        askAndRun(
          I18n.t('upgradeNet.ScheduleUpgradeNow'),
          I18n.t('upgradeNet.confirm2Upgrade'),
          eventRecords.evClickScheduleToUpgradeBtn,
          startNow.run,
        )
      }
    >
      {I18n.t('deviceUpdate.upgradeNow')}
    </Button>,
  ];
  // While it is being cancelled, the cloud already answers that nothing is planned.
  const isOff = !jobUniqueId && !isBusy;
  const foot = lookOnlyNote(network) ?? (isOff ? undefined : buttons);
  const plan = (
    <Empty
      icon="progress-clock"
      title={I18n.t('deviceUpdate.scheduleTimeTitle', { time: startText })}
      text={[projectTime, I18n.t('deviceUpdate.needToUpgradeTips')].filter(Boolean).join('\n')}
    />
  );
  const noPlan = (
    <Empty
      title={I18n.t('deviceUpdate.notWaiting')}
      action={I18n.t('deviceUpdate.onekeyUpgrade')}
      // There is nothing to cancel: that only shows what can be upgraded now.
      onAction={cancelUpgrade.run}
    />
  );
  return (
    <CardPage query={query} failure={I18n.t('deviceUpdate.getUpgradeDeviceFail')} foot={foot}>
      {() => (
        <CardList
          query={query}
          above={
            <>
              {jobUniqueId ? plan : null}
              {isOff ? noPlan : null}
              {jobUniqueId || isOff ? null : <Skeleton />}
            </>
          }
          cards={groupCards(devices)}
          keyOf={({ serialNumber }) => serialNumber}
        >
          {(device) => (
            <DeviceRow
              device={device}
              notes={[idOf(device), I18n.t('deviceUpdate.newVersion', { version: shortVersion(device.wanted) })]}
            />
          )}
        </CardList>
      )}
    </CardPage>
  );
}
