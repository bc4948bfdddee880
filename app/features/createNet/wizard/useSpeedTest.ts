import { useEffect, useRef, useState } from 'react';
import { I18n } from '#/core/text/I18n';
import type { DownloadProgress, UploadProgress } from '#/platform/measurement';
import {
  initSpeedTest,
  speedTestAddListener,
  startDownloadTest,
  startUploadTest,
  stopSpeedTest,
} from '#/services/device/measurement';
import { checkWifiConnect } from '#/services/device/phoneWifi';

/** Mbit/s. */
export type Speeds = { isRunning: boolean; down?: number; up?: number; fault?: string };

const SECONDS = 5;
const WATCH = 800;

type Progress = DownloadProgress | UploadProgress;

/** How fast the Internet is through this Wi-Fi: down, then up. It ends with the page, and when the phone leaves the Wi-Fi. */
export const useSpeedTest = (ssid: string, onEnd: (speeds: Speeds) => void) => {
  const [speeds, setSpeeds] = useState<Speeds>({ isRunning: false });
  const stop = useRef<() => void>(undefined);
  useEffect(() => () => stop.current?.(), []);

  const start = () => {
    stop.current?.();
    let now: Speeds = { isRunning: true };
    const show = (changes: Partial<Speeds>) => {
      now = { ...now, ...changes };
      setSpeeds(now);
    };
    const release = () => {
      clearInterval(watch);
      for (const listener of listeners) listener.remove();
      stop.current = undefined;
    };
    const end = (changes: Partial<Speeds>) => {
      release();
      show({ isRunning: false, ...changes });
      onEnd(now);
    };
    const follow = (field: 'down' | 'up', failure: string, next: () => void) => (progress: Progress) => {
      if (progress.status === 'failed') return end({ fault: I18n.t(failure) });
      if (progress.status === 'testing') {
        const rate = 'downloadTemp' in progress ? progress.downloadTemp : progress.uploadTemp;
        if (rate > 0) show({ [field]: rate });
      }
      if (progress.status !== 'finished') return;
      const average = 'downloadAvg' in progress ? progress.downloadAvg : progress.uploadAvg;
      if (!(average > 0)) return end({ fault: I18n.t(failure) });
      show({ [field]: average });
      next();
    };
    const listeners = [
      speedTestAddListener(
        'downloadProgress',
        'speed',
        follow('down', 'createNet.downloadTestTry', () => startUploadTest(SECONDS)),
      ),
      speedTestAddListener(
        'uploadProgress',
        'speed',
        follow('up', 'createNet.uplinkTestTry', () => end({})),
      ),
    ];
    const watch = setInterval(async () => {
      if ((await checkWifiConnect([{ ssidName: ssid }], ssid)).success || !stop.current) return;
      stopSpeedTest();
      end({ fault: I18n.t('createNet.curWifiNoSSID', { ssid }) });
    }, WATCH);
    stop.current = () => {
      stopSpeedTest();
      release();
    };
    show({});
    initSpeedTest();
    startDownloadTest(SECONDS);
  };
  return { speeds, start };
};
