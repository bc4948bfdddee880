import { useState } from 'react';
import { portsOf } from '#/components/switch/panel';
import type { ShownPort } from '#/model/switch/panelRows';
import { groupOf } from '#/model/switch/portGroup';
import { type SnoopSwitch, type TrustEdits, trustedPortsOf, wantedPortsOf } from './snooping';

/** Keeps the ports that the user has chosen to trust, until they are saved. */
export const useTrustEdits = (fromNimbo: boolean) => {
  /** By serial number. */
  const [edits, setEdits] = useState<Record<string, TrustEdits>>({});
  const portsToTrust = (snoopSwitch: SnoopSwitch) =>
    wantedPortsOf(snoopSwitch, fromNimbo, edits[snoopSwitch.serialNumber]);

  const isEdited = (snoopSwitch: SnoopSwitch) => {
    const before = trustedPortsOf(snoopSwitch, fromNimbo);
    const after = portsToTrust(snoopSwitch);
    return after.length !== before.length || after.some((port) => !before.includes(port));
  };

  /** Trusts a port or no longer does so. The ports of a group change together. */
  const toggle = (snoopSwitch: SnoopSwitch, pressedPort: ShownPort) => {
    const { serialNumber, panel } = snoopSwitch;
    const group = groupOf(pressedPort);
    const ports = group > 0 ? portsOf(panel).filter((port) => groupOf(port) === group) : [pressedPort];
    const before = trustedPortsOf(snoopSwitch, fromNimbo);
    const isTrusted = !portsToTrust(snoopSwitch).includes(pressedPort.port);
    const newEdits: TrustEdits = { ...edits[serialNumber] };
    for (const { port } of ports) {
      // A port that is back in its old state is no change.
      if (before.includes(port) === isTrusted) delete newEdits[port];
      else newEdits[port] = isTrusted;
    }
    setEdits({ ...edits, [serialNumber]: newEdits });
  };

  /** Forgets the edits of switches that are saved. */
  const forget = (serialNumbers: string[]) =>
    setEdits((current) =>
      Object.fromEntries(Object.entries(current).filter(([serialNumber]) => !serialNumbers.includes(serialNumber))),
    );

  return { portsToTrust, isEdited, toggle, forget };
};
