/*
 * Builds sample switches from the catalogue and lets the user choose ports on them. A model name
 * leads to rows of port names, each name becomes a port with an invented state, and the formatted
 * rows form the slots that a picker draws. Each picker keeps the aliases of its chosen ports; a
 * press toggles one, and the next render marks the slots anew from that list.
 */
import { useState } from 'react';
import { fepPanel } from '#/model/catalog/fepPanels';
import { loqPortListMap } from '#/model/catalog/models';
import { formateSwitchPortInfo, type ShownPort } from '#/model/switch/panelRows';
import type { PanelSocket, SwitchPort } from '#/services/switch/SwitchPort';
import { FunctionIntroBlock } from '../switch/FunctionIntroBlock';
import { type ShownSlot, SwitchPortPicker } from '../switch/PortPickers';
import { words } from './words';

/** Ports in all their states, one after another. */
const states: Partial<SwitchPort>[] = [
  { status: 'Up', speed: '1000M', uplink: true },
  { status: 'Up', speed: '1000M', poeStatus: 'On', deviceType: 'AP' },
  { status: 'Up', speed: '100M', poeStatus: 'On', deviceType: 'CAMERA' },
  { status: 'Down' },
  { enable: 'false' },
  { status: 'Up', speed: '1000M', loopState: true },
  { status: 'Up', speed: '1000M', aggregate_port: 2 },
];

const samplePort = (portName: string): SwitchPort => {
  // Takes the digits at the end of the name and drops one capital letter after them: a name ending
  // in "/12F" gives 12. A name without such an ending gives NaN.
  const order = Number(/\d+[A-Z]?$/.exec(portName)?.[0].replace(/\D/g, ''));
  // The states repeat after seven ports, so port 8 gets (8 - 1) % 7 = 0, the first one again.
  const state = states[(order - 1) % states.length];
  // The VLAN is 10, 20 or 1: port 4 gives 10 and port 5 gives 20, while port 6 gives 0, which `||
  // 1` replaces. The state is spread last, so its fields win over those before it.
  return { port: order - 1, order, alias: portName, portName, vlan: (order % 3) * 10 || 1, ...state };
};

/** One board of a switch with its rows of ports. Where a name is missing, the panel has a gap. */
const sampleSlot = (number: string, portNames: (string | undefined)[][], status = 'ON'): ShownSlot => {
  // A missing name becomes an empty socket instead of being dropped, so the ports after the gap
  // keep their places.
  const rows = portNames.map((row) => row.map((name): PanelSocket => (name ? samplePort(name) : {})));
  return { slot: number, status, data: formateSwitchPortInfo(rows, { slotStatus: status }).portArr };
};

/**
 * A model that the catalogue doesn't have gives a slot without rows instead of an error.
 */
const smartSwitch = (model: string) => [
  sampleSlot('1', loqPortListMap[model]?.ports.map((row) => row.map((port) => port?.name)) ?? []),
];
/**
 * When `status` is left out, `undefined` is passed on, and the default 'ON' of `sampleSlot`
 * applies.
 */
const sampleBoard = (model: string, number: string, status?: string) =>
  sampleSlot(
    number,
    fepPanel(model, { slot: number }).map((row) => row.map((socket) => socket?.ifname)),
    status,
  );

/** Sets a check mark at each chosen port. */
const markChosen = (slots: ShownSlot[], chosenPorts: string[]): ShownSlot[] =>
  slots.map((slot) => ({
    ...slot,
    data: slot.data.map((row) =>
      row.map((socket) => ({ ...socket, isCheck: chosenPorts.includes(`${socket.alias}`) })),
    ),
  })) as ShownSlot[];

/**
 * Returns a new array and leaves the given one alone, as React state needs. From a and b, toggling
 * a leaves b; toggling it again gives b, a, so a port chosen anew goes to the end.
 */
const toggle = (names: string[], name: string) =>
  names.includes(name) ? names.filter((other) => other !== name) : [...names, name];

/**
 * Shows the ports of one switch. A press chooses a port, another press takes it out again. With `vlans`, each port
 * shows its VLAN.
 */
function Picker({ title, slots, vlans }: { title: string; slots: ShownSlot[]; vlans?: boolean }) {
  // Holds aliases instead of port objects, so the marks survive when the parent builds new slots.
  const [chosenPorts, setChosenPorts] = useState<string[]>([]);
  const [lastPort, setLastPort] = useState<ShownPort>();
  const press = (port: ShownPort) => {
    setLastPort(port);
    setChosenPorts((current) => toggle(current, port.alias));
  };
  return (
    <SwitchPortPicker
      slots={markChosen(slots, chosenPorts)}
      titleText={title}
      selAlias={press}
      selNewPort={lastPort}
      isSetVlan={vlans}
      fromNimbo
    />
  );
}

/** Switches of all sizes, to choose ports on. */
export const SwitchSamples = () => (
  <>
    <FunctionIntroBlock
      extendText={{
        title: words('Join ports', '端口聚合'),
        valueArr: [
          words('Joined ports act as one with the bandwidth of all.', '聚合后的端口作为一个端口使用，带宽叠加。'),
          words('Up to eight ports of the same type can be joined.', '最多可聚合8个同类型端口。'),
        ],
      }}
    />
    <Picker title={words('5 ports', '5口')} slots={smartSwitch('LQ5-P')} />
    <Picker title={words('26 ports, by VLAN', '26口（VLAN）')} slots={smartSwitch('LQ26-P')} vlans />
    <Picker title={words('52 ports', '52口')} slots={[sampleBoard('FEP248-P', '')]} />
    <Picker
      title={words('A chassis', '机框式交换机')}
      slots={[sampleBoard('FEP224', '1'), sampleBoard('FEP208', '2', 'OFF'), sampleSlot('3', [], 'NEVER_ONLINE')]}
    />
  </>
);
