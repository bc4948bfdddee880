import { useEffect, useRef, useState } from 'react';
import { reasonOf } from '#/core/reasonOf';
import type { DevFirmwareEntry } from './DevFirmwareEntry';
import { downloadFirmware } from './firmwareCatalogue';

/** `percent`: only during the download. */
export type FileProgress = { percent?: number; isDone?: boolean; fault?: string };

/**
 * Returns `start`, which downloads a firmware file, and `runs`, the progress of each download by device type.
 * Downloads end when the screen closes.
 */
export const useFirmwareDownloads = () => {
  const [runs, setRuns] = useState<Record<string, FileProgress>>({});
  const screenController = useRef<AbortController>(undefined);
  useEffect(() => {
    const controller = new AbortController();
    screenController.current = controller;
    return () => controller.abort();
  }, []);
  const start = async (entry: DevFirmwareEntry) => {
    const signal = screenController.current?.signal;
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
