import { useState } from 'react';
import { lookOnlyNote } from '#/components/network/lookOnlyNote';
import { useWrite } from '#/core/changes/useWrite';
import { toast } from '#/core/helpers/toast';
import type { Routes } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { userLogMaint } from '#/core/telemetry/userLog';
import { userLogData } from '#/core/telemetry/userLogData';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { switchGuardsKey } from '#/model/readKeys';
import { changeEachSwitch, type ListedSwitch } from './listedSwitch';
import { findSnoopSwitches, markFailed, readSnoopSwitch, type SnoopSwitch, withPorts, writeSnooping } from './snooping';
import { switchRows } from './switchRows';
import { useReport } from './useReport';
import { useTrustEdits } from './useTrustEdits';

/**
 * Reads which switches of a network have DHCP snooping on, and which ports they trust: only there may DHCP servers
 * answer. Returns both, and functions that change them. `checkDhcpOpenStatus`: gets the result once all switches are
 * read, and after each change.
 */
export const useSnoopSwitches = (params: Routes['DhcpSnooping']) => {
  const t = I18n.t;
  const { network, fromNimbo, isNewSwitchSnList, isShowPort = true, checkDhcpOpenStatus } = params;
  const target = { network, fromNimbo, isNewSwitchSnList };
  // `lnid`: the network's id on the phone.
  const key = ['snooping', network.lnid, `${fromNimbo}`];
  const rows = switchRows<SnoopSwitch>(key);
  const readSwitch = (device: ListedSwitch) => readSnoopSwitch(target, device, isShowPort);
  const query = useRead(key, async (signal) =>
    rows.readAll(target, await findSnoopSwitches(target), readSwitch, signal),
  );
  const switches = query.data ?? [];
  const readySwitches = switches.filter(({ state }) => state);
  const isAnyOn = readySwitches.some(({ state }) => state?.enable);
  const isRead = !!query.data && !query.isFetching && !query.isError;

  const reportedState = readySwitches.map(({ serialNumber, state }) => `${serialNumber}${state?.enable}`).join();
  useReport(isRead, reportedState, () =>
    checkDhcpOpenStatus?.(
      isAnyOn,
      readySwitches.map(({ device, state }) => ({ ...device, isEnableDhcp: !!state?.enable })),
    ),
  );

  const { portsToTrust, isEdited, toggle, forget } = useTrustEdits(fromNimbo);
  /** Switches to turn on as soon as a port is chosen, because their uplink isn't known. By serial number. */
  const [waitingSerials, setWaitingSerials] = useState<string[]>([]);
  /** Returns whether the list shows the switch as turned on: DHCP snooping is on there, or waits for a port. */
  const isShownOn = ({ serialNumber, state }: SnoopSwitch) => !!state?.enable || waitingSerials.includes(serialNumber);
  /** The switches of the present write, or of the last one. */
  const [writtenSerials, setWrittenSerials] = useState<string[]>([]);
  const isWritingTo = ({ serialNumber }: SnoopSwitch) => write.isBusy && writtenSerials.includes(serialNumber);
  /**
   * Returns whether a switch that is shown as on trusts no port, or would trust none with the user's changes: nothing
   * behind it would get an address.
   */
  const lacksTrustedPort = (snoopSwitch: SnoopSwitch) => {
    if (!isShownOn(snoopSwitch)) return false;
    return !snoopSwitch.state?.trustPorts.length || (isEdited(snoopSwitch) && !portsToTrust(snoopSwitch).length);
  };

  /**
   * Turns DHCP snooping on or off at one switch, with the chosen ports, and shows the result in the list. Returns
   * "waiting" if nothing was sent because no port would be trusted: the user has to choose one first.
   */
  const writeSwitch = async (snoopSwitch: SnoopSwitch, enable: boolean): Promise<'done' | 'waiting' | 'failed'> => {
    try {
      const shownSwitch = enable ? await withPorts(target, snoopSwitch) : snoopSwitch;
      rows.put(shownSwitch);
      const ports = portsToTrust(shownSwitch);
      if (enable && !ports.length) return 'waiting';
      rows.put(await writeSnooping(target, shownSwitch, enable, ports));
      return 'done';
    } catch (error) {
      rows.put(markFailed(snoopSwitch, error as Error));
      return 'failed';
    }
  };

  /**
   * Turns DHCP snooping on or off at these switches, with the ports that the user has chosen, and says how that went.
   */
  const write = useWrite(
    async (changedSwitches: SnoopSwitch[], enable: boolean) => {
      trackEvent(eventRecords.evClickSaveDhcpSnooping, {}, { network, fromNimbo });
      const { toolBox } = userLogData;
      userLogMaint(toolBox, toolBox.DHCPSnoopingFinish, network.nimboGroupId, network.lnid);
      const serialNumbers = { done: [] as string[], waiting: [] as string[], failed: [] as string[] };
      await changeEachSwitch(target, changedSwitches, async (snoopSwitch) => {
        const outcome = await writeSwitch(snoopSwitch, enable);
        serialNumbers[outcome].push(snoopSwitch.serialNumber);
      });
      const isAllDone = serialNumbers.done.length === changedSwitches.length;
      if (isAllDone) trackEvent(eventRecords.evSavedDhcpSnoopingSucc, {}, { network, fromNimbo });
      return serialNumbers;
    },
    switchGuardsKey(network),
    ({ done, waiting, failed }) => {
      forget(done);
      setWaitingSerials((current) => [...current.filter((serialNumber) => !done.includes(serialNumber)), ...waiting]);
      // Nothing was sent: a notice says that no port is trusted.
      if (!done.length && !failed.length) return;
      let outcome = done.length ? 'partConfigSuccess' : 'configFailed';
      if (!waiting.length && !failed.length) outcome = 'allConfigSuccess';
      toast.showCenterTips(t(`NetDevDhcpSnooping.${outcome}`));
    },
    { name: `snooping ${network.lnid}` },
  );
  /** Reads a switch again that couldn't be read. Keeps its last known state if that fails again. */
  const retrying = useWrite(async (snoopSwitch: SnoopSwitch) => {
    const newRow = await readSwitch(snoopSwitch.device);
    rows.put(newRow.state ? newRow : markFailed(snoopSwitch, new Error(newRow.errorMsg)));
  }, []);

  const start = (snoopSwitches: SnoopSwitch[], enable: boolean) => {
    setWrittenSerials(snoopSwitches.map(({ serialNumber }) => serialNumber));
    write.run(snoopSwitches, enable);
  };

  /** Turns DHCP snooping on or off at those of the switches where it isn't so yet. */
  const turn = (snoopSwitches: SnoopSwitch[], enable: boolean) => {
    if (!enable) {
      const serialNumbers = snoopSwitches.map(({ serialNumber }) => serialNumber);
      setWaitingSerials(waitingSerials.filter((serialNumber) => !serialNumbers.includes(serialNumber)));
    }
    const changedSwitches = snoopSwitches.filter(({ state }) => state?.enable !== enable);
    if (changedSwitches.length) start(changedSwitches, enable);
  };
  const editedSwitches = readySwitches.filter((snoopSwitch) => isShownOn(snoopSwitch) && isEdited(snoopSwitch));
  return {
    query,
    isRead,
    switches,
    /** The switches whose state is known. */
    readySwitches,
    isAnyOn,
    isWritingTo,
    isShownOn,
    lacksTrustedPort,
    portsToTrust,
    toggle,
    turn,
    /** Whether ports are chosen that aren't saved. */
    isEdited: editedSwitches.length > 0,
    save: () => start(editedSwitches, true),
    isWriting: write.isBusy,
    retry: retrying.run,
    isBusy: write.isBusy || retrying.isBusy,
    /** Shown to users who may only read. */
    lookOnly: lookOnlyNote(network, fromNimbo),
  };
};
