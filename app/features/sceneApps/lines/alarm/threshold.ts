import type { WanLine } from '#/services/cloud/monitor';

export const MAX_MINUTES = 60;

export const isThreshold = (text: string, most: number) => /^[1-9]\d*$/.test(text.trim()) && Number(text) <= most;

/** Returns the traffic in Mbps from which the cloud warns. */
export const ratesAt = ({ upload, download }: WanLine, percentage: number) => {
  const part = (rate: number) => Number(((rate * percentage) / 100).toFixed(1));
  return { upload: part(upload), download: part(download) };
};
