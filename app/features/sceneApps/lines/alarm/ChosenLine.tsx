import { useEffect, useState } from 'react';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { appEvents } from '#/core/events';
import { I18n, withUnit } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { WanLine } from '#/services/cloud/monitor';
import { lineTitle, UNKNOWN } from '../internetLines';
import { FlowChartComponents } from './FlowChartComponents';
import { periodsFor } from './periodsFor';

const speedText = (rate?: number) => (rate === undefined ? UNKNOWN : withUnit(rate, 'Mbps'));

/**
 * Shows an Internet line with its address, provider, bandwidth and traffic. A press lets the user choose another line, from a
 * list that the page around this card opens and answers by an event.
 */
export function ChosenLine({ network, lines }: { network: NetworkRecord; lines: WanLine[] }) {
  const t = I18n.t;
  const [chosenAlias, setChosenAlias] = useState<string | undefined>(lines[0]?.alias);
  useEffect(() => {
    const listener = appEvents.addListener<{ selectWan?: string }>('triggerSendSelectWanPort', ({ selectWan }) =>
      setChosenAlias(selectWan),
    );
    return listener.remove;
  }, []);
  const line = lines.find(({ alias }) => alias === chosenAlias) ?? lines[0];
  if (!line) return null;
  const openList = () => appEvents.emit('triggerWanPortList', { wanList: lines, selectWanInfo: line });
  return (
    <>
      <Rows title={t('createNet.baseInfo')}>
        <Row title={lineTitle(line)} onPress={lines.length > 1 ? openList : undefined} />
        <Row title="IP" value={line.ip || UNKNOWN} />
        <Row title={t('createNet.subNetAddr')} value={line.mask || UNKNOWN} />
        <Row title={t('depthNetSpeed.isp')} value={line.isp || UNKNOWN} />
        <Row title={t('bandWidthMonitor.upBandwidth')} value={speedText(line.upload)} />
        <Row title={t('bandWidthMonitor.downBandwidth')} value={speedText(line.download)} />
      </Rows>
      {line.alias ? (
        <FlowChartComponents
          charTitle={t('bandWidthMonitor.speendRatetrend')}
          conditionType={periodsFor('hour', 'day', 'week', 'month')}
          selectConditionType="week"
          network={network}
          selectWanInfo={line}
          title="Mbps"
        />
      ) : null}
    </>
  );
}
