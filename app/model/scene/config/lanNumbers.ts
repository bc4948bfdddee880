import type { GatewayPort } from '#/services/cloud/sceneProbe';

/**
 * Returns the number that users see for a gateway's LAN port: they count from LAN0, `port` in answers counts from 1.
 */
export const lanNumber = (port: string | number): number => Number(port) - 1;

export const lanNumbers = (ports: GatewayPort[] = []): number[] =>
  ports.filter(({ type }) => type.toUpperCase() === 'LAN').map(({ port }) => lanNumber(port));
