import { route } from '../routes';

/** From when on a link counts as slow: Mbps, percent of a Wi-Fi's negotiated rate, and dBm. */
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
