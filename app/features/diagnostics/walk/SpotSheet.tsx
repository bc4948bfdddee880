import { useEffect, useRef, useState } from 'react';
import { ScrollView, StyleSheet } from 'react-native';
import { Button } from '#/components/kit/Button';
import { ModalSheet } from '#/components/overlay/ModalSheet';
import { SheetHead } from '#/components/overlay/SheetHead';
import { Failure } from '#/components/screen/Failure';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { RunProgress } from '#/components/screen/RunProgress';
import { space } from '#/components/theme';
import { I18n, withUnit } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { measureSpot, type SpotStep } from './measureSpot';
import { interferenceText, rssiMapText } from './overviews';
import type { NetCheckSpotResult } from './walkTypes';

type MeasuredSpot = Omit<NetCheckSpotResult, 'remark'>;
type Props = {
  network: NetworkRecord;
  /** The spot's name unless the user enters one. */
  name: string;
  onSpot: (spot: NetCheckSpotResult) => void;
  /** Called if the user closes the sheet after a failed test, also while he repeats it: the spot has no result. */
  onFailed: () => void;
  onClosed: () => void;
};

const words = (key: string) => I18n.t(`NetCheck.${key}`);

/**
 * Tests the speed of the Wi-Fi where the phone is, on a sheet, and lets the user name the spot, or repeat a failed
 * test. However the sheet is closed, a finished test counts; without one, the spot counts as failed if any test failed.
 */
export function SpotSheet({ network, name, onSpot, onFailed, onClosed }: Props) {
  const [step, setStep] = useState<SpotStep>({ way: 'download' });
  const [measuredSpot, setMeasuredSpot] = useState<MeasuredSpot>();
  /** Why the last test failed. Undefined while a test runs. */
  const [fault, setFault] = useState<unknown>();
  /** Stays true while the user repeats the test. */
  const [hasFailedOnce, setFailedOnce] = useState(false);
  const [typedName, setTypedName] = useState('');
  const [runCount, setRunCount] = useState(0);
  const runningTest = useRef<AbortController>(undefined);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a further run begins anew
  useEffect(() => {
    const controller = new AbortController();
    runningTest.current = controller;
    const unlessStopped = (work: () => void) => controller.signal.aborted || work();
    // A step adds to the earlier ones of its way, such as a rate to the provider's name. Another way begins anew.
    measureSpot(network, controller.signal, (nextStep) =>
      unlessStopped(() => setStep((current) => ({ ...(nextStep.way === current.way && current), ...nextStep }))),
    ).then(
      (spot) => unlessStopped(() => setMeasuredSpot(spot)),
      (error) =>
        unlessStopped(() => {
          setFault(error);
          setFailedOnce(true);
        }),
    );
    return () => controller.abort();
  }, [network, runCount]);

  const close = () => {
    runningTest.current?.abort();
    if (measuredSpot) onSpot({ ...measuredSpot, remark: typedName.trim() || name });
    else if (hasFailedOnce) onFailed();
    onClosed();
  };
  const title = measuredSpot ? words('measured') : words('testHere');
  const retry = () => {
    setFault(undefined);
    setRunCount(runCount + 1);
  };
  const unfinishedTest = fault ? (
    <Failure bare title={words('spotFailed')} error={fault} onRetry={retry} />
  ) : (
    <TestProgress {...step} />
  );
  return (
    <ModalSheet
      isOpen
      position="bottom"
      label={title}
      backdropPressToClose={false}
      onDismiss={close}
      style={styles.sheet}
    >
      <SheetHead title={title} onClose={close} />
      <ScrollView contentContainerStyle={styles.content} keyboardShouldPersistTaps="handled">
        {measuredSpot ? (
          <>
            <SpotFigures spot={measuredSpot} />
            <Field label={words('spotName')}>
              <Input value={typedName} placeholder={name} maxLength={32} onChangeText={setTypedName} />
            </Field>
            <Button type="primary" onPress={close}>
              {words('keepSpot')}
            </Button>
          </>
        ) : (
          unfinishedTest
        )}
      </ScrollView>
    </ModalSheet>
  );
}

/** Shows how far the test has come. */
function TestProgress({ way, speed, scale, isListening }: SpotStep) {
  return (
    <RunProgress
      needsPhone
      percent={speed && scale ? (100 * speed) / scale : undefined}
      figure={speed === undefined ? undefined : withUnit(speed, 'Mbps', 2)}
      title={isListening ? words('listening') : I18n.t(`speedTest.${way}`)}
      note={words('standStill')}
    />
  );
}

/** Lists what was measured at a spot: rates, signal and interference. */
const SpotFigures = ({ spot }: { spot: MeasuredSpot }) => (
  <Rows>
    <Row title={I18n.t('speedTest.download')} value={withUnit(spot.downloadSpeed, 'Mbps')} />
    <Row title={I18n.t('speedTest.upload')} value={withUnit(spot.uploadSpeed, 'Mbps')} />
    <Row
      title={words('linkSpeed')}
      value={spot.negotiateRate ? withUnit(spot.negotiateRate, 'Mbps') : words('notMeasured')}
    />
    <Row
      title={words('throughput')}
      value={spot.throughput ? withUnit(spot.throughput, 'Mbps') : words('notMeasured')}
    />
    <Row
      title={words('signal')}
      value={[rssiMapText(spot.rssi), spot.rssi && withUnit(spot.rssi, 'dBm')].filter(Boolean).join(' · ')}
    />
    <Row title={words('interference')} value={interferenceText(spot)} />
  </Rows>
);

const styles = StyleSheet.create({
  // High enough for the results from the start, so that "Close" stays in its place when they come.
  sheet: { height: 556 },
  content: { flexGrow: 1, justifyContent: 'center', gap: space.l, padding: space.l, paddingTop: 1 },
});
