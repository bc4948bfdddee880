import type { SwitchPort } from '#/services/switch/SwitchPort';
import type { PortRows } from './switchCommand';

/** "10M" and "10G" in Mbps, as managed switches write speeds; "Auto" stays. */
const speedCode = (speed: string) => {
  const number = Number.parseInt(speed, 10);
  return number ? `${speed.endsWith('G') ? number * 1000 : number}` : speed;
};

/** Returns "10M" or "10G" for a speed in Mbps. */
export const speedText = (code?: string) => {
  if (!/^\d+$/.test(code ?? '')) return code;
  return Number(code) >= 10000 ? `${Number(code) / 1000}G` : `${code}M`;
};

type PortRate = { speed: string; duplexMode: string; flowControl?: boolean };

/** A row for the module `port_base` of a managed switch. The port, or group, stays on or off as it is. */
export const portBaseRow = (
  { port, enable }: Pick<SwitchPort, 'port' | 'enable'>,
  { speed, duplexMode, flowControl = false }: PortRate,
): PortRows['port_base'] => ({
  lpid: port,
  enable: enable === 'false' ? 0 : 1,
  c_duplex: duplexMode,
  c_speed: speedCode(speed),
  c_flowcontrol: Number(flowControl),
});
