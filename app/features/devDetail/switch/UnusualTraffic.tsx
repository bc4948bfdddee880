import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { I18n } from '#/core/text/I18n';
import type { ShownPort } from '#/model/switch/panelRows';
import { placeOf, placeOfName } from '#/model/switch/portPlace';
import type { TrafficException } from '#/services/switch/cloud/care';
import type { Details } from './step';

/** Returns what is wrong at a port and what helps, or undefined for a kind that is unknown here. */
const adviceOn = ({ name, exception }: TrafficException, ports: ShownPort[]) => {
  const namedPort = ports.find(({ alias }) => alias === name);
  const port = namedPort ? placeOf(namedPort) : placeOfName(name);
  if (exception.includes('DOWN_NO_FLOW')) {
    return { title: I18n.t('devDetail.flowAbnormal', { port }), note: I18n.t('devDetail.portToStaConnMayFail') };
  }
  if (exception.includes('UP_OVER_LIMIT')) {
    return { title: I18n.t('devDetail.uplinkFlowMax', { port }), note: I18n.t('devDetail.swConnNumMax') };
  }
  return undefined;
};

/**
 * Returns the advice on unusual traffic. Empty beside a second switch: the cloud doesn't say which of them has the
 * port.
 */
export const trafficAdvice = ({ exceptions, devices }: Pick<Details, 'exceptions' | 'devices'>, ports: ShownPort[]) =>
  devices.filter(({ commonType }) => commonType === 'SWITCH').length === 1
    ? exceptions.flatMap((exception) => adviceOn(exception, ports) ?? [])
    : [];

/** The ports with unusual traffic, and what helps. */
export function UnusualTraffic({ details, ports }: { details: Details; ports: ShownPort[] }) {
  const advice = trafficAdvice(details, ports);
  if (!advice.length) return null;
  return (
    <Rows title={I18n.t('devDetail.unusualTraffic')}>
      {advice.map(({ title, note }) => (
        <Row key={title} title={title} note={note} />
      ))}
    </Rows>
  );
}
