import { I18n } from '#/core/text/I18n';
import type { PortMarks } from '#/features/sceneConfig';
import {
  FREE_PORT,
  markOf,
  portsOf,
  type ScenePort,
  type SceneSwitch,
  withPorts,
} from '#/model/scene/config/SceneSwitch';

// Works out the ports of a business. Its form shows them as they were when it opened. A colleague may have changed others since.

const atSwitch = (sn: string, port: number) => `${sn} ${port}`;
const atGateway = (position: number) => `LAN ${position}`;

/** Returns the ports with this mark. */
export const portsWith = (
  { loqDevList, vuPortSelected }: Omit<PortMarks, 'lanPortIdList'>,
  mark: number,
): Set<string> =>
  new Set([
    ...loqDevList.flatMap((device) =>
      portsOf(device).flatMap(({ port, portSelectStatus }) =>
        portSelectStatus === mark ? [atSwitch(device.serialNumber, port)] : [],
      ),
    ),
    ...vuPortSelected.flatMap((one, position) => (one === mark ? [atGateway(position)] : [])),
  ]);

export type PortWish = {
  /** The ports of the business when its form opened. Without it, the business gets exactly the wanted ports. */
  shown?: Set<string>;
  wanted: Set<string>;
  /** The VLANs of the switches' ports when the form opened. */
  vlans: Map<string, number>;
};

export type PortChange = {
  /** Which business had which port when the form opened. */
  before: PortMarks;
  current: PortMarks;
  /** The business may have lost its ports since, and gets them again. */
  mayLack?: boolean;
};

export const wishOf = ({ before, current, mayLack }: PortChange, mark: number): PortWish => {
  const [shown, wanted] = [portsWith(before, mark), portsWith(current, mark)];
  return {
    shown: mayLack ? new Set([...shown].filter((port) => !wanted.has(port))) : shown,
    wanted,
    vlans: new Map(
      before.loqDevList.flatMap((device) =>
        portsOf(device).map(({ port, vlan }) => [atSwitch(device.serialNumber, port), Number(vlan)] as const),
      ),
    ),
  };
};

/** Throws if a colleague has taken the port since the form opened. */
const demandUntaken = ({ vlans }: PortWish, id: string, { order, vlan }: ScenePort) => {
  const isTaken = Number(vlan) !== 1 && Number(vlan) !== vlans.get(id);
  if (isTaken) throw new Error(I18n.t('NetSceneSmart.portTaken', { port: order, vlan }));
};

/** Returns whether the business has a port afterwards. Ports that the user hasn't changed stay as they are now. */
const settle =
  ({ shown, wanted }: PortWish) =>
  (id: string, isNow: boolean) =>
    shown?.has(id) === wanted.has(id) ? isNow : wanted.has(id);

/** Marks the ports of the switches that the business gets or keeps. `vlan`: its present VLAN. */
export const markSwitchPorts = <S extends SceneSwitch>(
  switches: S[],
  wish: PortWish,
  keyId: number,
  vlan?: string,
): S[] => {
  const isOwn = settle(wish);
  return switches.map((item) =>
    withPorts(item, (port) => {
      const id = atSwitch(item.serialNumber, port.port);
      const isNow = `${port.vlan}` === vlan;
      if (!isOwn(id, isNow)) return { ...port, portSelectStatus: FREE_PORT };
      if (!isNow) demandUntaken(wish, id, port);
      return { ...port, portSelectStatus: markOf({ keyId }) };
    }),
  );
};

/** Does the same for the gateway's LAN ports. `isIn`: for each port, whether the business has it now. */
export const markLanPorts = (isIn: boolean[], wish: PortWish, mark: number): number[] => {
  const isOwn = settle(wish);
  return isIn.map((isNow, position) => (isOwn(atGateway(position), isNow) ? mark : FREE_PORT));
};
