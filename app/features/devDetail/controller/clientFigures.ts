import { formatUnit } from '#/core/helpers/data';
import type { AcSta } from '#/services/cloud/clients';

// What a client sends ("↑") and receives ("↓").

export const speedOf = ({ uplinkRate, downlinkRate }: AcSta) => `↑ ${uplinkRate || 0}kbps  ↓ ${downlinkRate || 0}kbps`;

export const trafficOf = ({ wifiUp, wifiDown }: AcSta) => `↑ ${formatUnit(wifiUp)}B  ↓ ${formatUnit(wifiDown)}B`;
