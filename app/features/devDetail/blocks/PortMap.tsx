import { type PanelCell, PortPanel } from '#/components/device/PortPanel';
import { PortLegend } from '#/components/picture/PortLegend';
import { Empty } from '#/components/screen/Empty';
import { Reading } from '#/components/screen/Reading';
import { Skeleton } from '#/components/screen/Skeleton';
import { legendOf } from '#/components/switch/portSigns';
import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { speedText } from '#/core/helpers/rates';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import type { CloudResult } from '#/services/cloud/cloudCall';
import { callInTenant } from '#/services/cloud/tenants';
import type { DevicePage } from '../common/devicePage';
import { deviceKey } from '../common/useDevice';
import { portFaceOf } from './portFace';
import type { Layout, MapPort } from './portMapApi';
import type { MapPlace } from './portPlaces';

export type PortMapProps = { page: DevicePage; model?: string };

type Props<Place> = PortMapProps & {
  readPorts: (sn: string) => Promise<CloudResult<{ ports?: MapPort[] }>>;
  readLayout: (model: string) => Promise<CloudResult<{ pannelInfo: Layout<Place> }>>;
  arrange: (layout: Layout<Place>, ports: MapPort[]) => MapPlace[][];
};

const toCell = (socket: MapPlace): PanelCell => {
  if (!socket) return null;
  const { state, fibre, marks, text } = portFaceOf(socket.port);
  const words = [text, ...marks.map((sign) => sign.text)].map((key) => I18n.t(key));
  const speed = state === 'fast' || state === 'slow' ? speedText(socket.port.speed) : '';
  const label = [...new Set([...words, speed])].filter(Boolean).join(', ');
  return { name: socket.label, state, fibre, marks: marks.map(({ mark }) => mark), label };
};

/** A device's front panel from the cloud's data, without a card around it. */
export function PortMap<Place>({ page, model, readPorts, readLayout, arrange }: Props<Place>) {
  const t = I18n.t;
  const { network, item } = page;
  const query = useRead([...deviceKey(page), 'portMap', model ?? ''], async () => {
    const { ports } = await ensureSuccess(callInTenant(network, () => readPorts(item.serialNumber)));
    const reply = model ? await callInTenant(network, () => readLayout(model)) : undefined;
    const layout = reply?.success ? reply.pannelInfo : undefined;
    return { rows: layout?.ports && ports?.length ? arrange(layout, ports) : [] };
  });
  return (
    <Reading
      query={query}
      loading={<Skeleton kind="block" bare />}
      isEmpty={({ rows }) => !rows.flat().some(Boolean)}
      empty={<Empty bare icon="ethernet" title={t('devDetail.noPanel')} />}
    >
      {({ rows }) => (
        <>
          <PortPanel rows={rows.map((row) => row.map(toCell))} />
          <PortLegend entries={legendOf(rows.flat().flatMap((socket) => (socket ? [portFaceOf(socket.port)] : [])))} />
        </>
      )}
    </Reading>
  );
}
