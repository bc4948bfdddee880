import { DeviceRow } from '#/components/device/DeviceRow';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Empty } from '#/components/screen/Empty';
import { Reading } from '#/components/screen/Reading';
import { Rows } from '#/components/screen/Rows';
import { RunProgress } from '#/components/screen/RunProgress';
import { Screen } from '#/components/screen/Screen';
import { goBackToPage } from '#/core/helpers/goBack';
import { navigate, type ScreenProps, useBackButton } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import { type Run, useRun } from '#/core/useRun';
import type { ConflictDevice } from '#/model/conflict/ConflictDevice';
import { checkLoqConfilct } from '#/model/conflict/loqConflict';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { openProject } from './openProject';

/** `isRunning`: the new switch isn't online yet, so it can't look around. */
type NeighborSearch = Run & { devices: ConflictDevice[] };

/** Asks the first switch of a project which other devices it sees. */
const lookAround = async (network: NetworkRecord, signal: AbortSignal): Promise<NeighborSearch> => {
  const stopFlag = { stop: false };
  signal.addEventListener('abort', () => {
    stopFlag.stop = true;
  });
  const result = await checkLoqConfilct(network, stopFlag);
  if (result.status === 'SUCCESS') return { isRunning: false, devices: [...result.newDevList, ...result.confDevList] };
  const isRunning = result.msg === I18n.t('domain.noSwitchInNet');
  if (result.status === 'ERROR' && !isRunning) throw new Error(result.msg);
  return { isRunning, devices: [] };
};

const POLL_INTERVAL_MS = 5000;

const goHome = () => goBackToPage(undefined, 'HomeTabs');

/**
 * Looks for further switches around the first switch of a new project, and lists them. The user can add them to the
 * project, or open the project without them.
 */
export default function FindNeighborLoq({ route }: ScreenProps<'FindNeighborLoq'>) {
  const t = I18n.t;
  const { network } = route.params;
  const skip = () => openProject(network);
  useHeader({
    title: t('addDevice.createMonitorNetwork'),
    subtitle: network.networkName,
    onBack: goHome,
    right: { label: t('common.skip'), onPress: skip },
  });
  useBackButton(goHome);
  const query = useRun(['neighbourSwitches', network.lnid], (signal) => lookAround(network, signal), POLL_INTERVAL_MS);
  /** The first switch can't look around yet. It is asked again and again until it is online. */
  const isSwitchOffline = !!query.data?.isRunning;
  // A new search hides the devices found before, which may have joined by now.
  const isLooking = query.isFetching && !isSwitchOffline;
  const data = isLooking ? undefined : query.data;
  const devices = data?.devices ?? [];
  const add = () => navigate('ConflictHandle', { network, conflictList: devices, fromNimbo: true, isLoq: true });
  return (
    <Screen
      foot={
        devices.length ? (
          <Button type="primary" onPress={add}>
            {t('conflict.addToProject')}
          </Button>
        ) : (
          <Button type="primary" disabled={isLooking} onPress={skip}>
            {t('createNet2.openProject')}
          </Button>
        )
      }
    >
      <Reading
        query={{ ...query, data }}
        loading={<RunProgress needsPhone title={t('addDevice.lookingAround')} note={t('addDevice.lookingNote')} />}
        failure={t('addDevice.notLooked')}
        isEmpty={(found) => !found.devices.length}
        empty={
          isSwitchOffline ? (
            <RunProgress needsPhone title={t('addDevice.waitOnline')} note={t('addDevice.addedText')} />
          ) : (
            <Empty
              icon="magnify"
              title={t('addDevice.noNeighbour')}
              text={t('addDevice.noNeighbourText')}
              action={t('createNet2.discoverAgain')}
              onAction={() => void query.refetch()}
            />
          )
        }
      >
        {({ devices: foundDevices }) => (
          <Rows title={t('addDevice.neighbours')}>
            {foundDevices.map(({ sn, deviceType, networkName }) => (
              <DeviceRow key={sn} device={{ deviceType }} name={deviceType} notes={[labelled('SN', sn), networkName]} />
            ))}
          </Rows>
        )}
      </Reading>
    </Screen>
  );
}
