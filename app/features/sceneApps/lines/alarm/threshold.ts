import type { WanLine } from '#/services/cloud/monitor';

/** An hour. */
export const MAX_MINUTES = 60;

export const isThreshold = (text: string, most: number) => /^[1-9]\d*$/.test(text.trim()) && Number(text) <= most;

/** What a line carries when the cloud begins to warn, in Mbps. */
export const ratesAt = ({ upload, download }: WanLine, percentage: number) => {
  const part = (rate: number) => Number(((rate * percentage) / 100).toFixed(1));
  return { upload: part(upload), download: part(download) };
};
