import { useRef } from 'react';
import { ApplyHeaderStatus } from '#/components/scene/ApplyHeaderStatus';
import { Reading } from '#/components/screen/Reading';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Skeleton } from '#/components/screen/Skeleton';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { gatewaySnOf } from '#/model/devices/gatewaySnOf';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import {
  type InternetLines,
  type LineUsage,
  linesKey,
  lineTitle,
  percentOf,
  readLines,
  readUsage,
} from './internetLines';

const REFRESH_INTERVAL_MS = 5000;

/** Shows how many Internet lines the network has, their total bandwidth, and how much of it each line uses now. */
export function LinesInUse({ network }: { network: NetworkRecord }) {
  const t = I18n.t;
  const query = useRead(linesKey(network), () => readLines(network));
  return (
    <Reading query={query} loading={<Skeleton kind="rows" />} failure={t('sceneApply.linesNotRead')}>
      {({ lines, totalMbps }) => (
        <>
          <ApplyHeaderStatus
            applyStatusData={[
              { txt: t('sceneApply.wanNum'), value: lines.length, unit: t('common.tiao') },
              { txt: t('sceneApply.totalWanFlow'), value: totalMbps, unit: 'Mbps' },
            ]}
          />
          {lines.length ? <UsageRows {...{ network, lines, totalMbps }} /> : null}
        </>
      )}
    </Reading>
  );
}

/**
 * Lists the Internet lines with the share of the total bandwidth that each uses, read anew every few seconds. If the
 * cloud has no new figures for a line, its last ones stay.
 */
function UsageRows({ network, lines, totalMbps }: InternetLines & { network: NetworkRecord }) {
  const t = I18n.t;
  const lastUsage = useRef<Record<string, LineUsage>>({});
  const { data: usage } = useRead(
    ['lineUse', network.lnid, gatewaySnOf(network), ...lines.map(({ alias }) => alias ?? '')],
    async () => {
      lastUsage.current = await readUsage(network, lines, lastUsage.current);
      return lastUsage.current;
    },
    REFRESH_INTERVAL_MS,
  );
  return (
    <Rows title={t('sceneApply.runData')} note={t('sceneApply.wanUsedPercent')}>
      {lines.map((line) => {
        const { up, down } = usage?.[line.alias] ?? {};
        const value = `↑${percentOf(up, totalMbps)} ↓${percentOf(down, totalMbps)}`;
        return <Row key={lineTitle(line)} title={lineTitle(line)} value={value} />;
      })}
    </Rows>
  );
}
