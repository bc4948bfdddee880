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

const port = (portName: string): SwitchPort => {
  const order = Number(/\d+[A-Z]?$/.exec(portName)?.[0].replace(/\D/g, ''));
  const state = states[(order - 1) % states.length];
  return { port: order - 1, order, alias: portName, portName, vlan: (order % 3) * 10 || 1, ...state };
};

const slot = (number: string, names: (string | undefined)[][], status = 'ON'): ShownSlot => {
  const rows = names.map((row) => row.map((name): PanelSocket => (name ? port(name) : {})));
  return { slot: number, status, data: formateSwitchPortInfo(rows, { slotStatus: status }).portArr };
};

const smart = (model: string) => [
  slot('1', loqPortListMap[model]?.ports.map((row) => row.map((place) => place?.name)) ?? []),
];
const board = (model: string, number: string, status?: string) =>
  slot(
    number,
    fepPanel(model, { slot: number }).map((row) => row.map((socket) => socket?.ifname)),
    status,
  );

const marked = (slots: ShownSlot[], chosen: string[]): ShownSlot[] =>
  slots.map((otherSlot) => ({
    ...otherSlot,
    data: otherSlot.data.map((row) =>
      row.map((socket) => ({ ...socket, isCheck: chosen.includes(`${socket.alias}`) })),
    ),
  })) as ShownSlot[];

function Picker({ title, slots, vlans }: { title: string; slots: ShownSlot[]; vlans?: boolean }) {
  const [chosen, setChosen] = useState<string[]>([]);
  const [lastPort, setLast] = useState<ShownPort>();
  const press = (pressed: ShownPort) => {
    const { alias } = pressed;
    setLast(pressed);
    setChosen((current) => (current.includes(alias) ? current.filter((one) => one !== alias) : [...current, alias]));
  };
  return (
    <SwitchPortPicker
      slots={marked(slots, chosen)}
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
    <Picker title={words('5 ports', '5口')} slots={smart('LQ5-P')} />
    <Picker title={words('26 ports, by VLAN', '26口（VLAN）')} slots={smart('LQ26-P')} vlans />
    <Picker title={words('52 ports', '52口')} slots={[board('FEP248-P', '')]} />
    <Picker
      title={words('A chassis', '机框式交换机')}
      slots={[board('FEP224', '1'), board('FEP208', '2', 'OFF'), slot('3', [], 'NEVER_ONLINE')]}
    />
  </>
);
