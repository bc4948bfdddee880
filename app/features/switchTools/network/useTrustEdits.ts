import { useState } from 'react';
import { portsOf } from '#/components/switch/panel';
import type { ShownPort } from '#/model/switch/panelRows';
import { groupOf } from '#/model/switch/portGroup';
import { type SnoopSwitch, type TrustEdits, trustedPortsOf, wantedPortsOf } from './snooping';

/** Keeps which ports the user wants to trust or no longer trust, for each switch, until that is saved. */
export const useTrustEdits = (fromNimbo: boolean) => {
  /** By serial number. */
  const [edits, setEdits] = useState<Record<string, TrustEdits>>({});
  /** Returns the numbers of the ports to trust at a switch, with the user's changes. */
  const portsToTrust = (snoopSwitch: SnoopSwitch) =>
    wantedPortsOf(snoopSwitch, fromNimbo, edits[snoopSwitch.serialNumber]);

  /** Returns whether saving would change the trusted ports of a switch. */
  const isEdited = (snoopSwitch: SnoopSwitch) => {
    const before = trustedPortsOf(snoopSwitch, fromNimbo);
    const after = portsToTrust(snoopSwitch);
    return after.length !== before.length || after.some((port) => !before.includes(port));
  };

  /** Trusts the pressed port, or no longer does so if it was trusted. The ports of a group change together. */
  const toggle = (snoopSwitch: SnoopSwitch, pressedPort: ShownPort) => {
    const { serialNumber, panel } = snoopSwitch;
    const group = groupOf(pressedPort);
    const ports = group > 0 ? portsOf(panel).filter((port) => groupOf(port) === group) : [pressedPort];
    const before = trustedPortsOf(snoopSwitch, fromNimbo);
    const shouldTrust = !portsToTrust(snoopSwitch).includes(pressedPort.port);
    const newEdits: TrustEdits = { ...edits[serialNumber] };
    for (const { port } of ports) {
      // A port that is back in its old state is no change.
      if (before.includes(port) === shouldTrust) delete newEdits[port];
      else newEdits[port] = shouldTrust;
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
