/*
 * Turns the state of a camera search into one of three views: a list of cameras, the progress of a
 * running search, or a guide that offers to search again. The search belongs to the parent and
 * comes in as a prop, so that nothing is started here until the user asks for it; a retry and the
 * guide both call the same `run`. Cameras that are already known win over the other states: a
 * running or failed search is then reported above the list instead of replacing it.
 */
import { StyleSheet, View } from 'react-native';
import { DeviceCount } from '#/components/screen/DeviceCount';
import { LateNotice } from '#/components/screen/LateNotice';
import { LongRows } from '#/components/screen/LongRows';
import { Reading } from '#/components/screen/Reading';
import { RunProgress } from '#/components/screen/RunProgress';
import { StaleNotice } from '#/components/screen/StaleNotice';
import { space } from '#/components/theme';
import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { CameraRow } from './CameraRow';
import { RecognitionGuide } from './RecognitionGuide';
import type { CameraSearch } from './useCameraSearch';
import { usePlaces } from './usePlaces';

type Props = { network: NetworkRecord; search: CameraSearch };

/**
 * Lists the cameras that the cloud has recognised by the traffic at the switches. If there are none, shows the running
 * search or, after it, what a network needs so that cameras are found. The list scrolls by itself; without it, the
 * screen must scroll.
 */
export function CamerasByTraffic({ network, search: { query, run, isBusy, fault } }: Props) {
  const t = I18n.t;
  const placeOf = usePlaces(network);
  // Held back while a search is running, so that a retry shows progress and not the old failure.
  // Above the list, this notice also goes before the one for a failed reading, so at most one of
  // the two appears.
  const failureNotice =
    fault && !isBusy ? <LateNotice text={t('ipc.getIpcListFail')} action={t('common.retry')} onAction={run} /> : null;
  const cameras = query.data?.cameras ?? [];
  if (cameras.length) {
    // The texts of the rows depend on `placeOf`, which can change while the cameras stay the same,
    // hence `extraData`. A camera without a MAC is keyed by its position.
    return (
      <LongRows
        data={cameras}
        extraData={placeOf}
        keyExtractor={({ mac }, index) => mac || `${index}`}
        renderRow={(camera) => <CameraRow {...{ network, camera, placeOf }} />}
        ListHeaderComponent={
          <View style={styles.above}>
            {failureNotice ?? (query.error ? <StaleNotice error={query.error} onRetry={query.refetch} /> : null)}
            {isBusy ? <LateNotice tone="primary" text={t('ipc.findingMore')} /> : null}
            <DeviceCount
              icon="cameraNew"
              name={t('ipc.cameras')}
              online={cameras.filter(({ isOnline }) => isOnline).length}
              all={cameras.length}
            />
          </View>
        }
      />
    );
  }
  return (
    <Reading query={query} failure={t('ipc.getIpcListFail')}>
      {() =>
        isBusy ? (
          <RunProgress title={t('ipc.smartFinding')} note={t('ipc.findingNote')} needsPhone />
        ) : (
          <>
            {failureNotice}
            <RecognitionGuide onSearch={run} />
          </>
        )
      }
    </Reading>
  );
}

const styles = StyleSheet.create({ above: { gap: space.m, paddingBottom: space.m } });
