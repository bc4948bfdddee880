import { useEffect, useRef, useState } from 'react';
import { reasonOf } from '#/core/reasonOf';
import type { DevFirmwareEntry } from './DevFirmwareEntry';
import { downloadFirmware } from './firmwareCatalogue';

/** `percent`: only during the download. */
export type FileProgress = { percent?: number; isDone?: boolean; fault?: string };

/** Downloads firmware, by device type. Downloads end when the screen closes. */
export const useFirmwareDownloads = () => {
  const [runs, setRuns] = useState<Record<string, FileProgress>>({});
  const closing = useRef<AbortController>(undefined);
  useEffect(() => {
    const screen = new AbortController();
    closing.current = screen;
    return () => screen.abort();
  }, []);
  const start = async (entry: DevFirmwareEntry) => {
    const signal = closing.current?.signal;
    if (!signal || runs[entry.devType]?.percent !== undefined) return;
    const tell = (run: FileProgress) => {
      if (!signal.aborted) setRuns((all) => ({ ...all, [entry.devType]: run }));
    };
    tell({ percent: 0 });
    try {
      await downloadFirmware(entry, (percent) => tell({ percent }), signal);
      tell({ isDone: true });
    } catch (error) {
      tell({ fault: reasonOf(error) });
    }
  };
  return { runs, start };
};
