import { useState } from 'react';
import { lookOnlyNote } from '#/components/network/lookOnlyNote';
import { useWrite } from '#/core/changes/useWrite';
import { toast } from '#/core/helpers/toast';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { userLogConfig } from '#/core/telemetry/userLog';
import { userLogData } from '#/core/telemetry/userLogData';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { switchGuardsKey } from '#/model/readKeys';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { changeEachSwitch, type ListedSwitch } from './listedSwitch';
import { findLoopSwitches, isEligible, type LoopSwitch, readSwitch, setLoop } from './loops';
import { switchRows } from './switchRows';
import { useReport } from './useReport';

export type LoopParams = {
  network: NetworkRecord;
  /** The switches of a scene that is being set up, and whether they are to prevent loops. */
  loqList?: { serialNumber: string; isOpenLoop?: boolean; isChosen?: boolean }[];
  /** If given, nothing is sent: it gets the user's choice, which the scene applies later. */
  checkLoopState?: (isOn: boolean, switches: (LoopSwitch['device'] & { enable: boolean })[]) => void;
  /** Called after each change. */
  updateDataFunc?: () => void;
};

/**
 * Reads which switches of a network prevent loops, and turns that on and off. While the user sets up all networks of a
 * site at once, called a scene, it only collects his choices: `checkLoopState` is given then and gets them, and the
 * scene applies them at its end. `onChanged`: gets whether any switch prevents loops after a change.
 */
export const useLoopSwitches = (params: LoopParams, fromNimbo: boolean, onChanged: (isOn: boolean) => void) => {
  const t = I18n.t;
  const { network, loqList, checkLoopState: reportChoices, updateDataFunc } = params;
  const target = { network, fromNimbo };
  // `lnid`: the network's id on the phone.
  const key = ['loopSwitches', network.lnid, `${fromNimbo}`];
  const rows = switchRows<LoopSwitch>(key);
  const readRow = (device: ListedSwitch) => readSwitch(target, device);
  const query = useRead(key, async (signal) => rows.readAll(target, await findLoopSwitches(target), readRow, signal));

  /** What the user has chosen for the scene, by serial number. */
  const [sceneChoices, setSceneChoices] = useState<Record<string, boolean>>({});
  /** Returns the switch as the scene will set it. Without a scene, it is as it was read. */
  const withSceneChoice = (loopSwitch: LoopSwitch): LoopSwitch => {
    const { isOpenLoop, isChosen } =
      loqList?.find(({ serialNumber }) => serialNumber === loopSwitch.serialNumber) ?? {};
    // Before the user has chosen anything for it, the scene leaves it as it is.
    const earlierChoice = isChosen ? !!isOpenLoop : !!isOpenLoop || loopSwitch.enable;
    return { ...loopSwitch, enable: sceneChoices[loopSwitch.serialNumber] ?? earlierChoice };
  };
  const switches = (query.data ?? []).map(withSceneChoice);
  const eligible = switches.filter(isEligible);

  // Until all switches are read, some of the list may be missing.
  const isRead = !!query.data && !query.isFetching && !query.isError;
  const reportedState = eligible.map(({ serialNumber, enable }) => `${serialNumber}${enable}`).join();
  useReport(isRead, reportedState, () =>
    reportChoices?.(
      eligible.some(({ enable }) => enable),
      eligible.map(({ device, enable }) => ({ ...device, enable })),
    ),
  );

  /**
   * Turns loop prevention on or off at these switches, shows each result in the list, and says whether all have
   * accepted it. `isAll`: the user has pressed the button for all switches.
   */
  const change = useWrite(
    async (changedSwitches: LoopSwitch[], enable: boolean, isAll: boolean) => {
      const motion = t(isAll ? 'NetDevLoopSwitch.loopOneClickOpen' : 'NetDevLoopSwitch.loopSingleOperate');
      trackEvent(eventRecords.evSetLoqLoopState, { motion }, { network, fromNimbo });
      const { toolBox } = userLogData;
      userLogConfig(toolBox, toolBox.loopPreventFinish, network.nimboGroupId, network.lnid);
      const results: LoopSwitch[] = [];
      await changeEachSwitch(target, changedSwitches, async (loopSwitch) => {
        const result = await setLoop(target, loopSwitch, enable);
        rows.put(result);
        results.push(result);
      });
      updateDataFunc?.();
      // If no switch accepted it, the list stays open and says why.
      if (results.some(({ errorMsg }) => !errorMsg)) onChanged(rows.all().some((row) => row.enable));
      return results;
    },
    switchGuardsKey(network),
    (results) => {
      const hasFailure = results.some(({ errorMsg }) => errorMsg);
      toast.showCenterTips(t(hasFailure ? 'NetDevLoopSwitch.someFailed' : 'NetDevLoopSwitch.finished'));
    },
    { name: `loops ${network.lnid}` },
  );
  /** Reads a switch again that couldn't be read. */
  const retrying = useWrite(async ({ device }: LoopSwitch) => rows.put(await readRow(device)), []);
  /**
   * Turns loop prevention on or off: at once, or later by the scene. `isAll`: the user has pressed the button for all
   * switches.
   */
  const set = (changedSwitches: LoopSwitch[], enable: boolean, isAll = false) => {
    if (!reportChoices) return change.run(changedSwitches, enable, isAll);
    const newChoices = { ...sceneChoices };
    for (const { serialNumber } of changedSwitches) newChoices[serialNumber] = enable;
    setSceneChoices(newChoices);
  };
  return {
    query,
    isRead,
    switches,
    eligible,
    set,
    retry: retrying.run,
    isBusy: change.isBusy || retrying.isBusy,
    /** Shown to users who may only read. */
    lookOnly: lookOnlyNote(network, fromNimbo),
  };
};
