import { useEffect, useRef, useState } from 'react';
import { measureSpeed, type Speeds, unmeasured } from './measureSpeed';

/**
 * Measures the Internet speed through the Wi-Fi `ssid`, or through any connection. `onEnd` is called after each test, also if
 * the page closes.
 */
export const useSpeedTest = (ssid: string | undefined, onEnd: (speeds: Speeds) => void) => {
  const [speeds, setSpeeds] = useState(unmeasured);
  const stop = useRef<ReturnType<typeof measureSpeed>>(undefined);
  const latest = useRef(onEnd);
  latest.current = onEnd;
  useEffect(() => () => stop.current?.('closed'), []);

  const start = () => {
    stop.current?.('again');
    stop.current = measureSpeed(ssid, setSpeeds, (ended) => latest.current(ended));
  };
  return { speeds, start };
};
