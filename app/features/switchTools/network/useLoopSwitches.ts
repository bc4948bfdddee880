import { useEffect, useRef, useState } from 'react';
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
import { changeEachSwitch } from './listedSwitch';
import { findLoopSwitches, isEligible, type LoopSwitch, readSwitch, setLoop } from './loops';
import { switchRows } from './switchRows';

export type LoopParams = {
  network: NetworkRecord;
  /** The switches of a scene that is being set up, and whether they are to prevent loops. */
  loqList?: { serialNumber: string; isOpenLoop?: boolean; isChosen?: boolean }[];
  /** If given, nothing is sent: it gets the user's choice, which the scene applies later. */
  checkLoopState?: (isOn: boolean, switches: (LoopSwitch['device'] & { enable: boolean })[]) => void;
  /** Called after each change. */
  updateDataFunc?: () => void;
};

/** Reads which switches of a network prevent loops, and turns that on and off. */
export const useLoopSwitches = (params: LoopParams, fromNimbo: boolean, onChanged: (isOn: boolean) => void) => {
  const t = I18n.t;
  const { network, loqList, checkLoopState, updateDataFunc } = params;
  const networkTarget = { network, fromNimbo };
  const key = ['loopSwitches', network.lnid, `${fromNimbo}`];
  const rows = switchRows<LoopSwitch>(key);
  const query = useRead(key, async (signal) =>
    rows.readAll(
      networkTarget,
      await findLoopSwitches(networkTarget),
      (device) => readSwitch(networkTarget, device),
      signal,
    ),
  );

  /** What was chosen for the scene. */
  const [chosen, setChosen] = useState<Record<string, boolean>>({});
  const planned = (device: LoopSwitch): LoopSwitch => {
    const before = loqList?.find(({ serialNumber }) => serialNumber === device.serialNumber);
    const isOn = !!before?.isOpenLoop || (!before?.isChosen && device.enable);
    return { ...device, enable: chosen[device.serialNumber] ?? isOn };
  };
  const switches = (query.data ?? []).map(planned);
  const eligible = switches.filter(isEligible);

  const isRead = !!query.data && !query.isFetching && !query.isError;
  const report = useRef(() => {});
  report.current = () =>
    checkLoopState?.(
      eligible.some(({ enable }) => enable),
      eligible.map(({ device, enable }) => ({ ...device, enable })),
    );
  const state = eligible.map(({ serialNumber, enable }) => `${serialNumber}${enable}`).join();
  // biome-ignore lint/correctness/useExhaustiveDependencies: the opener hears of what has changed, and of nothing unread
  useEffect(() => {
    if (isRead) report.current();
  }, [isRead, state]);

  const change = useWrite(
    async (targets: LoopSwitch[], enable: boolean, isAll: boolean) => {
      const motion = t(isAll ? 'NetDevLoopSwitch.loopOneClickOpen' : 'NetDevLoopSwitch.loopSingleOperate');
      trackEvent(eventRecords.evSetLoqLoopState, { motion }, { network, fromNimbo });
      const { toolBox } = userLogData;
      userLogConfig(toolBox, toolBox.loopPreventFinish, network.nimboGroupId, network.lnid);
      const done: LoopSwitch[] = [];
      await changeEachSwitch(networkTarget, targets, async (target) => {
        const nextDevice = await setLoop(networkTarget, target, enable);
        rows.put(nextDevice);
        done.push(nextDevice);
      });
      updateDataFunc?.();
      // If no switch accepted it, the list stays open and says why.
      if (done.some(({ errorMsg }) => !errorMsg)) onChanged(rows.all().some((device) => device.enable));
      return done;
    },
    switchGuardsKey(network),
    (done) => {
      const failed = done.filter(({ errorMsg }) => errorMsg);
      toast.showCenterTips(failed.length ? t('NetDevLoopSwitch.someFailed') : t('NetDevLoopSwitch.finished'));
    },
    { name: `loops ${network.lnid}` },
  );
  const retrying = useWrite(async (device: LoopSwitch) => rows.put(await readSwitch(networkTarget, device.device)), []);
  const set = (targets: LoopSwitch[], enable: boolean, isAll = false) => {
    if (!checkLoopState) return change.run(targets, enable, isAll);
    setChosen({ ...chosen, ...Object.fromEntries(targets.map(({ serialNumber }) => [serialNumber, enable])) });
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
