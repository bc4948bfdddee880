/** The Wi-Fi channel at a frequency in MHz, 0 for none. */
export const channelOf = (frequency: number): number => {
  if (frequency === 2484) return 14;
  if (frequency > 2400 && frequency < 2500) return (frequency - 2407) / 5;
  return frequency > 4900 && frequency < 5900 ? (frequency - 5000) / 5 : 0;
};
