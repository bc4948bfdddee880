import type { PortState as Face } from '#/components/picture/drawing';
import { rateText } from '#/core/helpers/rates';
import { I18n } from '#/core/text/I18n';
import { lanNumber } from '#/model/scene/config/lanNumbers';
import type { RouterPort } from '#/services/device/kov/portPanel';
import type { PortState } from '#/services/device/ports';

/** A port of a gateway or router, as its page shows it. */
export type ShownPort = {
  name: string;
  isWan: boolean;
  fibre: boolean;
  face: Face;
  /** Speed, or that nothing is connected; empty if unknown. */
  state: string;
  address: string;
  /** Watts that it supplies, such as "6.4"; empty if it supplies none. */
  power: string;
  /** The VLAN that it carries untagged; "0" for none. Undefined if the model doesn't report it. */
  vlan?: { id: string; color: string };
};

const FAST_MBPS = 1000;

/** Returns what gateways and routers show alike of a port. */
const commonFieldsOf = (name: string, port: Pick<PortState, 'speed' | 'ipaddr'> & { status?: string }) => {
  const isUp = port.status === 'on';
  const speed = Number.parseFloat(port.speed);
  const linkedFace: Face = speed >= FAST_MBPS ? 'fast' : 'slow';
  const speedText = speed ? rateText(speed * 1e6) : '';
  const downText = port.status === 'off' ? I18n.t('devDetail.noLink') : '';
  return {
    name,
    isWan: name.includes('WAN'),
    fibre: name.endsWith('F'),
    face: isUp ? linkedFace : 'free',
    state: isUp ? speedText : downText,
    address: (isUp && port.ipaddr) || '',
  } satisfies Partial<ShownPort>;
};

/** "6.4" from "6.4W"; empty for "0.0W". */
const watts = (power: unknown) => `${Number.parseFloat(`${power}`) || ''}`;

export const gatewayPort = (port: PortState, power?: unknown): ShownPort => {
  const kind = port.name.toUpperCase();
  const name = kind.includes('LAN') ? `${kind}${lanNumber(port.portId ?? 1)}` : kind;
  return { ...commonFieldsOf(name, port), power: port.poe_direct === 'out' ? watts(power) : '' };
};

export const routerPort = (port: RouterPort): ShownPort => {
  const commonFields = commonFieldsOf((port.name ?? '').toUpperCase(), { ...port, speed: port.speed ?? '' });
  return { ...commonFields, isWan: port.type === 'WAN', power: port.isSupportPoe ? watts(port.poeUse) : '' };
};
