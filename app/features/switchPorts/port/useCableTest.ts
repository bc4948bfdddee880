import { useEffect, useRef } from 'react';
import { type SetFault, useWrite } from '#/core/changes/useWrite';
import { I18n } from '#/core/text/I18n';
import type { ShownPort } from '#/model/switch/panelRows';
import { type SwitchInUse, trackPort } from './shownPort';
import { type Cables, testCables } from './testCables';

/** Runs a cable test, one at a time for each switch, and follows it until the screen closes. */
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
