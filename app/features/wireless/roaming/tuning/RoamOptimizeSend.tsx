import { useEffect, useState } from 'react';
import { DeviceRow } from '#/components/device/DeviceRow';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Failure } from '#/components/screen/Failure';
import { Reading } from '#/components/screen/Reading';
import { ResultHeader } from '#/components/screen/ResultHeader';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { RunProgress } from '#/components/screen/RunProgress';
import { Screen } from '#/components/screen/Screen';
import { useWrite } from '#/core/changes/useWrite';
import { appEvents } from '#/core/events';
import { back, navigate, type ScreenProps, useBackButton, useUnsaved } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { useRun } from '#/core/useRun';
import { readSending, sendRoamOptimize, tuningKey } from './service';

const words = (key: string, params?: object) => I18n.t(`roamOptimize.${key}`, params);

const POLL_INTERVAL_MS = 1500;

type Props = ScreenProps<'RoamOptimizeSend'>['route']['params'];

const Sending = ({ percent }: { percent?: number }) => (
  // Without a percentage, the cloud hasn't accepted the settings yet.
  <RunProgress percent={percent} title={words('sending')} needsPhone={percent === undefined}>
    <Row icon="wifi" title={words('brief')} note={words('briefTip')} />
  </RunProgress>
);

/**
 * Shows how many access points have answered since the settings were sent, and at the end lists those that refused
 * them.
 */
function Arrival({ network, apList, sentAt, onRetry }: Props & { sentAt: number; onRetry: () => void }) {
  // `sentAt` keeps out the result of an earlier sending.
  const query = useRun(tuningKey(network, 'sending', `${sentAt}`), () => readSending(network), POLL_INTERVAL_MS);
  return (
    <Reading query={query} loading={<Sending />}>
      {({ list, isRunning }) => {
        const failedPoints = list.filter(({ state }) => state === 'FAILED');
        if (isRunning) {
          const answeredCount = list.filter(({ state }) => state !== 'WAIT').length;
          return <Sending percent={(100 * answeredCount) / list.length} />;
        }
        return (
          <>
            <ResultHeader
              tone={failedPoints.length ? 'warning' : 'success'}
              title={
                failedPoints.length
                  ? words('partlySent', { count: failedPoints.length, all: list.length })
                  : words('sent')
              }
              text={words(failedPoints.length ? 'partlySentTip' : 'sentTip')}
            />
            {failedPoints.length ? (
              <Rows title={words('unchanged')}>
                {failedPoints.map(({ sn, reason }) => (
                  <DeviceRow
                    key={sn}
                    device={apList.find(({ serialNumber }) => serialNumber === sn) ?? { serialNumber: sn }}
                    notes={[sn, reason]}
                  />
                ))}
              </Rows>
            ) : null}
            {failedPoints.length ? <Button onPress={onRetry}>{I18n.t('common.retry')}</Button> : null}
          </>
        );
      }}
    </Reading>
  );
}

/**
 * Sends the roaming settings of the previous pages as soon as this page opens, then shows which access points have
 * taken them.
 */
export default function RoamOptimizeSend({ route }: ScreenProps<'RoamOptimizeSend'>) {
  const { network, sceneType, selectType, apList, before } = route.params;
  /** When the cloud accepted the settings; 0 until then. */
  const [sentAt, setSentAt] = useState(0);
  const [fault, setFault] = useState<string>();
  /** Sends the roaming settings to the cloud, which hands them on to the access points. */
  const send = useWrite(
    async () => {
      trackEvent(eventRecords.evRecodeToSendRoamOptimize);
      await sendRoamOptimize(network, sceneType, selectType, apList, before);
      appEvents.emit('triggerUpload');
    },
    tuningKey(network, 'sending'),
    () => setSentAt(Date.now()),
    { setFault },
  );
  // biome-ignore lint/correctness/useExhaustiveDependencies: once, when the screen opens
  useEffect(() => send.run(), []);
  const { isBusy } = send;
  /** There was no answer, so the settings may have been sent. */
  const isUnseen = fault === I18n.t('common.notSeenYet');
  const openStart = () => navigate('RoamOptimizeStart', { network });
  // Until the cloud has the settings, only the previous pages hold them. Afterwards these pages are outdated.
  const leave = () => (sentAt ? openStart() : back(route));
  useHeader({ title: I18n.t('toolkit.roamingTuning'), subtitle: network.networkName, onBack: leave });
  useBackButton(leave);
  // Once the settings are sent, the pages below needn't ask any more whether to discard them.
  useUnsaved(route.key, sentAt ? (leavePage) => leavePage() : undefined);
  const renderState = () => {
    if (isBusy) return <Sending />;
    if (fault) {
      return <Failure title={isUnseen ? fault : words('notSent')} message={isUnseen ? '' : fault} onRetry={send.run} />;
    }
    if (!sentAt) return <Sending />;
    return <Arrival key={sentAt} {...route.params} sentAt={sentAt} onRetry={send.run} />;
  };
  return (
    <Screen
      foot={
        sentAt ? (
          <Button
            onPress={() => {
              trackEvent(eventRecords.evRecodeToSuccessRoamOptimize);
              openStart();
            }}
          >
            {I18n.t('common.gotit')}
          </Button>
        ) : undefined
      }
    >
      {renderState()}
    </Screen>
  );
}
