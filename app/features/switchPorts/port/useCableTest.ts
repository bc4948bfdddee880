import { useEffect, useRef } from 'react';
import { type SetFault, useWrite } from '#/core/changes/useWrite';
import { I18n } from '#/core/text/I18n';
import type { ShownPort } from '#/model/switch/panelRows';
import { type SwitchInUse, trackPort } from './shownPort';
import { type Cables, testCables } from './testCables';

/**
 * Returns a function `run` that tests the cables on ports of a switch. Only one test runs at a time. `onDone` gets the
 * results, unless the screen has closed. `setFault` gets the error of a failed test; without it, a dialog shows the
 * error.
 */
export const useCableTest = (device: SwitchInUse, onDone: (cables: Cables) => void, setFault?: SetFault) => {
  const stopFlag = useRef({ stop: false }).current;
  useEffect(() => {
    stopFlag.stop = false;
    return () => {
      stopFlag.stop = true;
    };
  }, [stopFlag]);
  return useWrite(
    (ports: ShownPort[]) => {
      trackPort(device, I18n.t('switch.lineCheck'));
      return testCables(device, ports, stopFlag);
    },
    [],
    (cables) => cables && onDone(cables),
    { name: `cables ${device.item.serialNumber}`, setFault },
  );
};
