import type { GatewayPort } from '#/services/cloud/sceneProbe';

/** The number by which people know a gateway's LAN port: that which stands on the device. */
export const lanNumber = ({ alias, port }: { alias?: string; port: string | number }): number =>
  Number(/^LAN\s?(\d+)$/i.exec(alias ?? '')?.[1] ?? Number(port) - 1);

export const lanNumbers = (ports: GatewayPort[] = []): number[] =>
  ports.filter(({ type }) => type.toUpperCase() === 'LAN').map(lanNumber);
