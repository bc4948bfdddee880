import type { WifiEntry } from '#/platform/wifi';
import { scanWifiList, speedTestAddListener } from '#/services/device/measurement';

const parse = (text?: string): WifiEntry[] => {
  try {
    const list = JSON.parse(text ?? '[]');
    return Array.isArray(list) ? list : [];
  } catch {
    return [];
  }
};

/**
 * Creates a scanner for the Wi-Fi `ssid`. Each `scan` returns those of its access points that the phone hears. After
 * `close`, a running scan never resolves.
 */
export const createScanner = (ssid = '') => {
  const handlers = new Set<{ remove(): void }>();
  let isClosed = false;
  return {
    scan: () =>
      new Promise<WifiEntry[]>((resolve) => {
        if (isClosed) return;
        const handler = speedTestAddListener('scanWifiList', 'pingtest', ({ scanResult }) => {
          handler.remove();
          handlers.delete(handler);
          resolve(parse(scanResult));
        });
        handlers.add(handler);
        scanWifiList(ssid);
      }),
    close: () => {
      isClosed = true;
      for (const handler of handlers) handler.remove();
    },
  };
};
