type Figure = { value: string; unit: string };

/** For how long something has been so. */
export const getConnectTime = (seconds: number): Figure => {
  if (seconds < 60) return { value: `${seconds}`, unit: 's' };
  if (seconds < 3600) return { value: (seconds / 60).toFixed(1), unit: 'm' };
  return { value: (seconds / 3600).toFixed(1), unit: 'h' };
};

export const getFlowRate = (bytesPerSecond: number): string => {
  const bits = bytesPerSecond * 8;
  if (bits < 1024) return `${Math.round(bits)}bps`;
  return bits < 1048576 ? `${(bits / 1024).toFixed(1)}Kbps` : `${(bits / 1048576).toFixed(1)}Mbps`;
};

/** Bridges tell the rate of a link in Mbps. */
export const BYTES_OF_MBPS = 131072;
