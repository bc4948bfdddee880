import type { GatewayPort } from '#/services/cloud/sceneProbe';

/** The numbers by which people know a gateway's LAN ports: those that stand on the device. */
export const lanNumbers = (ports: GatewayPort[] = []): number[] =>
  ports
    .filter(({ type }) => type.toUpperCase() === 'LAN')
    .map(({ alias, port }) => Number(/^LAN\s?(\d+)$/i.exec(alias ?? '')?.[1] ?? Number(port) - 1));
