/*
 * Builds the page of one camera from the route's parameters and ties three writes to it: rename,
 * restart and remove. A new name is written back to those parameters, from which the title is
 * read. A restart passes through a reading of the switch port and a question to the user before it
 * runs. The state that `useRestart` returns then decides which notice is shown, how the button
 * looks and whether removal is offered.
 */
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { lookOnlyNote } from '#/components/network/lookOnlyNote';
import { askName } from '#/components/overlay/askName';
import { askToConfirm } from '#/components/overlay/askToConfirm';
import { LateNotice } from '#/components/screen/LateNotice';
import { Notice } from '#/components/screen/Notice';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { useWrite } from '#/core/changes/useWrite';
import { toast } from '#/core/helpers/toast';
import { back, type ScreenProps, setParams } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { renameClient } from '#/model/clients/renameClient';
import { CameraAlarms } from './CameraAlarms';
import { CameraFactRows } from './CameraFactRows';
import { CameraTrend } from './CameraTrend';
import { readCameraPort, removeCamera } from './cameraPort';
import { cameraKey } from './cameras';
import { useRestart } from './useRestart';

const MAX_NAME_LENGTH = 24;

/**
 * Returns the error to show, or an empty text if the name is acceptable. A name of 24 is accepted
 * and one of 25 is not; `length` counts UTF-16 units, so that an emoji takes up two or more.
 */
const wrongName = (name: string) => {
  if (!name) return I18n.t('ipc.inputStaName');
  return name.length > MAX_NAME_LENGTH ? I18n.t('ipc.ipcNameInvalid') : '';
};

/**
 * Shows a camera, its alarms and its switch port. The user can rename and restart the camera, and remove it from the
 * lists while it is offline, unless he may only look.
 */
export default function IpcDetail({ route }: ScreenProps<'IpcDetail'>) {
  const t = I18n.t;
  const camera = route.params;
  const { network, ipcName, ipcMac, sn, portId } = camera;
  const cameraKeys = cameraKey(network);
  const rename = useWrite(
    async (name: string) => {
      await renameClient(network, ipcMac, name);
      // Handed on to the success step below, which has no other access to the name that was typed.
      return name;
    },
    cameraKeys,
    (name) => {
      // `ipcName` is read from the route's parameters. Without this step the title and the next
      // rename dialog would keep the old name.
      setParams(route, { ipcName: name });
      toast.success(t('ipc.editStaNameSuccess'));
    },
  );
  const askForName = () => {
    trackEvent(eventRecords.evEditIpcName, undefined, { network });
    askName({ title: t('ipc.editIpcName'), id: ipcMac, name: ipcName, check: wrongName, onConfirm: rename.run });
  };
  // Serves both as a flag and as content: if it is set, it replaces the restart button at the
  // foot, and the actions to rename and remove are left out.
  const lookOnly = lookOnlyNote(network);
  useHeader({
    title: ipcName,
    subtitle: network.networkName,
    right: !lookOnly && { label: t('ipc.editIpcName'), icon: 'pencil', disabled: rename.isBusy, onPress: askForName },
  });

  const restart = useRestart(camera);
  // The button, the fact rows and the removal row all use this value and not one from the route's
  // parameters, so that they agree with the notice at the top when the state changes during a
  // restart.
  const { isOnline } = restart;
  // A camera restarts when its port's power is cut. This works only if it gets its power from there.
  const checkPowerAndAsk = useWrite(
    () => readCameraPort(camera),
    [],
    ({ poeStatus }) => {
      // A status other than exactly 'On', a missing one included, ends here with a tip. The event
      // is tracked and the question asked only after this check, so `restart.run` is never offered
      // for a port that gives no power.
      if (poeStatus !== 'On') return toast.showCenterTips(t('ipc.ipcUplinkPoeNoPower'));
      trackEvent(eventRecords.evRestartIpc, undefined, { network, sn, portId, poeStatus });
      askToConfirm(t('ipc.isSureRebootIpc'), restart.run);
    },
  );
  const remove = useWrite(
    () => removeCamera(camera),
    cameraKeys,
    () => {
      toast.success(t('ipc.deleteIpcSuccess'));
      // The page describes a camera that has just been removed, so it closes instead of staying
      // open on old parameters.
      back(route);
    },
  );
  const askToRemove = () => {
    trackEvent(eventRecords.evRemoveIpc, undefined, { network, ipcMac });
    askToConfirm(t('ipc.isSureDeleteIpc'), remove.run);
  };
  // The button shows as loading through the whole course: the reading of the port, the restart
  // itself and the wait for the camera. This keeps the user informed between the steps, which are
  // separate writes.
  return (
    <Screen
      foot={
        lookOnly ?? (
          <Button
            type={isOnline ? undefined : 'primary'}
            loading={checkPowerAndAsk.isBusy || restart.isBusy || restart.isAwaited}
            onPress={() => checkPowerAndAsk.run()}
          >
            {t('ipc.rebootIpc')}
          </Button>
        )
      }
    >
      <State {...restart} />
      <CameraAlarms camera={camera} />
      <CameraFactRows camera={camera} isOnline={isOnline} />
      <CameraTrend camera={camera} />
      {isOnline || lookOnly ? null : (
        <Rows note={t('ipc.deleteIpcNote')}>
          <Row title={t('ipc.deleteIpc')} danger disabled={remove.isBusy} onPress={askToRemove} arrow={false} />
        </Rows>
      )}
    </Screen>
  );
}

/**
 * Picks one notice at most, and the order of the checks matters. The wait comes first, since the
 * camera may count as online or offline during it. `isBack` must come before `isOnline`, or a
 * camera that is back and online would get no notice. `isLost` comes before the last line, which
 * covers a camera that is offline without a restart having failed.
 */
function State({ isOnline, isAwaited, isBack, isLost }: Omit<ReturnType<typeof useRestart>, 'run' | 'isBusy'>) {
  const t = I18n.t;
  if (isAwaited) return <LateNotice tone="primary" text={t('ipc.restarting')} />;
  if (isBack) return <LateNotice tone="success" text={t('ipc.isBack')} />;
  if (isOnline) return null;
  if (isLost) return <LateNotice tone="danger" text={t('ipc.notBack')} />;
  return <Notice tone="danger" text={t('ipc.isOffline')} />;
}
