import { bytesText } from '#/core/helpers/data';
import { rateText } from '#/core/helpers/rates';
import type { AcSta } from '#/services/cloud/clients';

// What a client sends ("↑") and receives ("↓").

export const speedOf = ({ uplinkRate, downlinkRate }: AcSta) =>
  `↑ ${rateText((uplinkRate || 0) * 1000)}  ↓ ${rateText((downlinkRate || 0) * 1000)}`;

export const trafficOf = ({ wifiUp, wifiDown }: AcSta) => `↑ ${bytesText(wifiUp)}  ↓ ${bytesText(wifiDown)}`;
