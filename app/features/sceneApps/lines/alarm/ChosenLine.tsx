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
 * Shows an Internet line with its address, provider, bandwidth and traffic: at first the first line. If there are
 * several, a press lets the user choose another one. The page around this card shows the list: an event asks for it,
 * and another event brings the chosen line.
 */
export function ChosenLine({ network, lines }: { network: NetworkRecord; lines: WanLine[] }) {
  const t = I18n.t;
  const [chosenAlias, setChosenAlias] = useState<string | undefined>(lines[0]?.alias);
  useEffect(() => {
    const showChosenLine = ({ selectWan }: { selectWan?: string }) => setChosenAlias(selectWan);
    return appEvents.addListener('triggerSendSelectWanPort', showChosenLine).remove;
  }, []);
  const line = lines.find(({ alias }) => alias === chosenAlias) ?? lines[0];
  if (!line) return null;
  const askForLine = () => appEvents.emit('triggerWanPortList', { wanList: lines, selectWanInfo: line });
  return (
    <>
      <Rows title={t('createNet.baseInfo')}>
        <Row title={lineTitle(line)} onPress={lines.length > 1 ? askForLine : undefined} />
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
