import { useEffect, useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Reading } from '#/components/screen/Reading';
import { ResultHeader } from '#/components/screen/ResultHeader';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { RunProgress } from '#/components/screen/RunProgress';
import { Screen } from '#/components/screen/Screen';
import { useWrite } from '#/core/changes/useWrite';
import { getTargetRouteByName, goBackToPage } from '#/core/helpers/goBack';
import { push, type ScreenProps, setParams } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { useRun } from '#/core/useRun';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { CloudPrinterEntry } from '#/services/cloud/printers';
import { printTestPage, readPrintJob } from './testPage';
import { usePrinter } from './usePrinters';

const POLL_INTERVAL_MS = 1500;

const words = (key: string, params?: object) => I18n.t(`TestPrinter.${key}`, params);

type JobId = string | number;
type Outcome = 'printed' | 'failed';

const Advice = () => (
  <Rows title={words('advice')}>
    {['power', 'paper', 'address'].map((key) => (
      <Row key={key} title={words(key)} />
    ))}
  </Rows>
);

type JobProps = { network: NetworkRecord; jobId: JobId; onEnd: (outcome: Outcome) => void };

/** Shows how far a print job has come. Once it ends, `onEnd` gets whether it was printed. */
function JobProgress({ network, jobId, onEnd }: JobProps) {
  const jobQuery = useRun(['printJob', network.lnid, jobId], () => readPrintJob(network, jobId), POLL_INTERVAL_MS);
  const { data } = jobQuery;
  const isOver = data?.isRunning === false;
  // biome-ignore lint/correctness/useExhaustiveDependencies: once, when it is over
  useEffect(() => {
    if (isOver) onEnd(data.status === 'FINISH' ? 'printed' : 'failed');
  }, [isOver]);
  const progress = <RunProgress title={words(data?.status === 'PRINTING' ? 'printing' : 'waiting')} needsPhone />;
  return (
    <Reading query={jobQuery} failure={words('couldNotFollow')} loading={progress}>
      {() => progress}
    </Reading>
  );
}

/**
 * Prints a test page as soon as it opens, and asks whether it came out. If it didn't, gives advice, and offers to
 * print it again or to edit the printer.
 */
export default function TestPrinter({ route }: ScreenProps<'TestPrinter'>) {
  const { network, refreshData, backPage = 'CloudPrinter', loadData } = route.params;
  const printer = usePrinter(network, route.params.printerInfo);
  const { id, labelName = '' } = printer;
  useHeader({ title: words('title'), subtitle: labelName });
  const [jobId, setJobId] = useState<JobId>();
  const [outcome, setOutcome] = useState<Outcome>();
  const [fault, setFault] = useState<string>();
  const printing = useWrite(
    () => printTestPage(network, id ?? ''),
    [],
    (job) => setJobId(job.jobId),
    { name: `test page ${id}`, setFault },
  );
  const print = () => {
    setJobId(undefined);
    setOutcome(undefined);
    printing.run();
  };
  // biome-ignore lint/correctness/useExhaustiveDependencies: whoever comes here wants the page at once
  useEffect(print, []);

  const answer = (isPrinted: boolean) => {
    trackEvent(eventRecords.evIsPrintedTestPage, isPrinted, { network });
    if (!isPrinted) return setOutcome('failed');
    loadData?.();
    const page = getTargetRouteByName(backPage);
    goBackToPage(undefined, backPage);
    // The page where the test began then offers to share the printers.
    if (page?.key) setParams({ key: page.key, name: 'CloudPrinter' }, { isTestSuccess: true });
    refreshData?.();
  };
  const edit = () =>
    push('ConfigCloudPrinter', { network, isEdit: true, printerData: printer as CloudPrinterEntry, refreshData });

  if (outcome === 'printed') {
    return (
      <Screen
        foot={[
          <Button key="no" onPress={() => answer(false)}>
            {words('no')}
          </Button>,
          <Button key="yes" type="primary" onPress={() => answer(true)}>
            {words('yes')}
          </Button>,
        ]}
      >
        <ResultHeader tone="primary" title={words('question')} text={words('questionText', { name: labelName })} />
      </Screen>
    );
  }
  if (outcome === 'failed' || fault) {
    return (
      <Screen
        foot={[
          <Button key="edit" onPress={edit}>
            {words('edit')}
          </Button>,
          <Button key="again" type="primary" loading={printing.isBusy} onPress={print}>
            {words('again')}
          </Button>,
        ]}
      >
        <ResultHeader tone="warning" title={words('notPrinted')} text={fault} />
        <Advice />
      </Screen>
    );
  }
  return (
    <Screen>
      {jobId === undefined ? (
        <RunProgress title={words('sending')} needsPhone />
      ) : (
        <JobProgress network={network} jobId={jobId} onEnd={setOutcome} />
      )}
      {jobId === undefined ? null : <Advice />}
    </Screen>
  );
}
