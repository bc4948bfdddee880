/*
 * Reads the scan operations of a network's controller from the cloud and shows each as a row with
 * a time and a coloured badge. The read goes through atCloud, and its list passes demandList
 * before it is drawn. A small table turns the numeric state of an operation into tone and text,
 * with a waiting badge for whatever the table lacks. Pulling the page down reads again.
 */
import { useHeader } from '#/components/header/useHeader';
import { Empty } from '#/components/screen/Empty';
import { Reading } from '#/components/screen/Reading';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { StatusBadge } from '#/components/screen/StatusBadge';
import type { Tone } from '#/components/theme';
import { formatTimezoneTime } from '#/core/helpers/timezone';
import type { ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { atCloud } from '#/model/cloud/atCloud';
import { demandList } from '#/services/cloud/cloudCall';
import { controllerScanKey, getControllerScans } from './controllerScan';
import type { RrmOperation } from './ratioConfig';

/**
 * Keyed by the state that the cloud sends. The texts are keys, translated when a row is drawn.
 */
const states: Record<number, { tone: Tone; text: string }> = {
  0: { tone: 'primary', text: 'OptimizeIntl.stateRunning' },
  2: { tone: 'success', text: 'OptimizeIntl.stateDone' },
  3: { tone: 'danger', text: 'common.failed' },
};
const waitingState = { tone: 'neutral', text: 'OptimizeIntl.stateWaiting' } as const;

/**
 * Lists when the access points behind a controller have scanned for better channels, or will, and how each scan ended.
 * Times are in the network's zone.
 */
export default function OptimizeLogACEn({ route }: ScreenProps<'OptimizeLogACEn'>) {
  const { network } = route.params;
  useHeader({ title: I18n.t('OptimizeIntl.logTitle'), subtitle: network.networkName });
  const query = useRead(controllerScanKey(network, 'log'), async () => {
    const { rrmOperates } = await atCloud(network, getControllerScans);
    return demandList(rrmOperates);
  });
  // A scan that was ordered for a set time shows that time; one without it shows when it was
  // created.
  const timeOf = ({ scheduleTime, createTime }: RrmOperation) =>
    formatTimezoneTime(scheduleTime ?? createTime, network.timezone ?? '', 'String');
  return (
    <Screen onRefresh={query.refetch}>
      <Reading
        query={query}
        failure={I18n.t('OptimizeIntl.logFail')}
        isEmpty={({ length }) => !length}
        empty={<Empty icon="lishi" title={I18n.t('OptimizeIntl.noLog')} text={I18n.t('OptimizeIntl.noLogNote')} />}
      >
        {(scans) => (
          <Rows>
            {scans.map((operation, index) => {
              // A missing state becomes -1, which isn't in the table, so it shows as waiting, as
              // state 1 does. The ?? matters: with ||, state 0 would become -1 too, and a running
              // scan would show as waiting.
              const { tone, text } = states[operation.state ?? -1] ?? waitingState;
              return (
                <Row
                  key={operation.id ?? index}
                  title={timeOf(operation)}
                  right={<StatusBadge tone={tone} text={I18n.t(text)} />}
                />
              );
            })}
          </Rows>
        )}
      </Reading>
    </Screen>
  );
}
