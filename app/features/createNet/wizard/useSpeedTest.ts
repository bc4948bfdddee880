import { useEffect, useRef, useState } from 'react';
import { measureSpeed, type Speeds, unmeasured } from './measureSpeed';

/**
 * How fast the Internet is through the Wi-Fi `ssid`, or through whatever the phone is on. `onEnd` hears of each test,
 * also of one that ends with the page.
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
