import { route } from '../routes';

/** Below these limits a link counts as slow. They are in Mbps, percent of the Wi-Fi's link rate, and dBm. */
route(
  'GET',
  '/ovraapp/speedtest/paramter',
  () => ({
    data: {
      realStaApSpeed: 65,
      staLinkSpeedError: 10,
      staRssi: -75,
      linkSpeedError: 10,
      apToIntenetLimit: 40,
      staToApLimit: 40,
      vuToIntenetLimit: 100,
      bandwidthDeviation: 90,
    },
  }),
  { open: true },
);
