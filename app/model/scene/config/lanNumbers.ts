import type { GatewayPort } from '#/services/cloud/sceneProbe';

/** People know a gateway's LAN ports from LAN0; `port`, in all answers, counts from 1. */
export const lanNumber = (port: string | number): number => Number(port) - 1;

export const lanNumbers = (ports: GatewayPort[] = []): number[] =>
  ports.filter(({ type }) => type.toUpperCase() === 'LAN').map(({ port }) => lanNumber(port));
