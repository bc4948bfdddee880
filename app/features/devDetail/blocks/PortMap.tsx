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
  /** Reads the ports of the device with this serial number. */
  readPorts: (sn: string) => Promise<CloudResult<{ ports?: MapPort[] }>>;
  /** Reads where the ports are on the panel of this model. */
  readLayout: (model: string) => Promise<CloudResult<{ pannelInfo: Layout<Place> }>>;
  /** Puts the ports into their places. */
  arrange: (layout: Layout<Place>, ports: MapPort[]) => MapPlace[][];
};

/** Returns how a place on the panel is drawn, with its state in words for users who can't see it. Null for a gap. */
const toCell = (socket: MapPlace): PanelCell => {
  if (!socket) return null;
  const { state, fibre, marks, text } = portFaceOf(socket.port);
  const words = [text, ...marks.map((sign) => sign.text)].map((key) => I18n.t(key));
  const speed = state === 'fast' || state === 'slow' ? speedText(socket.port.speed) : '';
  const label = [...new Set([...words, speed])].filter(Boolean).join(', ');
  return { name: socket.label, state, fibre, marks: marks.map(({ mark }) => mark), label };
};

/**
 * A picture of a device's ports with a legend, from the cloud's data. If the cloud doesn't know the model's panel, it
 * says so.
 */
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
