import { useEffect, useRef, useState } from 'react';
import { measureSpeed, type Speeds, unmeasured } from './measureSpeed';

/**
 * Measures the Internet speed through the Wi-Fi `ssid`, or through any connection. `onEnd` is called after each test,
 * also if the page closes.
 */
export const useSpeedTest = (ssid: string | undefined, onEnd: (speeds: Speeds) => void) => {
  const [speeds, setSpeeds] = useState(unmeasured);
  const stopTest = useRef<ReturnType<typeof measureSpeed>>(undefined);
  const latestOnEnd = useRef(onEnd);
  latestOnEnd.current = onEnd;
  useEffect(() => () => stopTest.current?.('closed'), []);

  const start = () => {
    stopTest.current?.('again');
    stopTest.current = measureSpeed(ssid, setSpeeds, (finalSpeeds) => latestOnEnd.current(finalSpeeds));
  };
  return { speeds, start };
};
