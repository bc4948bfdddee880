import { I18n } from '#/core/text/I18n';
import type { PortMarks } from '#/features/sceneConfig';
import { FREE, markOf, portsOf, type ScenePort, type SceneSwitch, withPorts } from '#/model/scene/config/SceneSwitch';

// Which ports a business has. Its form shows them as they were when it was opened; a colleague may have changed others since.

const atSwitch = (sn: string, port: number) => `${sn} ${port}`;
const atGateway = (place: number) => `LAN ${place}`;

/** The ports that carry the mark. */
export const portsWith = (
  { loqDevList, vuPortSelected }: Omit<PortMarks, 'lanPortIdList'>,
  mark: number,
): Set<string> =>
  new Set([
    ...loqDevList.flatMap((one) =>
      portsOf(one).flatMap(({ port, portSelectStatus }) =>
        portSelectStatus === mark ? [atSwitch(one.serialNumber, port)] : [],
      ),
    ),
    ...vuPortSelected.flatMap((one, place) => (one === mark ? [atGateway(place)] : [])),
  ]);

/**
 * `shown`: the ports that the business had when its form began; without it the business gets exactly those of `wanted`.
 * `vlans`: the VLANs of the switches' ports then.
 */
export type PortWish = { shown?: Set<string>; wanted: Set<string>; vlans: Map<string, number> };

/** `before`: who had which port when the form was opened. `mayLack`: the business may have lost its own since, and gets them anew. */
export type PortChange = { before: PortMarks; now: PortMarks; mayLack?: boolean };

export const wishOf = ({ before, now, mayLack }: PortChange, mark: number): PortWish => {
  const [shown, wanted] = [portsWith(before, mark), portsWith(now, mark)];
  return {
    shown: mayLack ? new Set([...shown].filter((port) => !wanted.has(port))) : shown,
    wanted,
    vlans: new Map(
      before.loqDevList.flatMap((one) =>
        portsOf(one).map(({ port, vlan }) => [atSwitch(one.serialNumber, port), Number(vlan)] as const),
      ),
    ),
  };
};

/** A port that was to be had may be a colleague's by now. */
const demandUntaken = ({ vlans }: PortWish, id: string, { order, vlan }: ScenePort) => {
  const isTaken = Number(vlan) !== 1 && Number(vlan) !== vlans.get(id);
  if (isTaken) throw new Error(I18n.t('NetSceneSmart.portTaken', { port: order, vlan }));
};

/** What nobody has touched stays as it is. */
const settle =
  ({ shown, wanted }: PortWish) =>
  (id: string, isNow: boolean) =>
    shown?.has(id) === wanted.has(id) ? isNow : wanted.has(id);

/** The switches as they are now, with the ports marked that the business gets or keeps. `vlan`: where it is now. */
export const markSwitchPorts = <S extends SceneSwitch>(
  switches: S[],
  wish: PortWish,
  keyId: number,
  vlan?: string,
): S[] => {
  const isOwn = settle(wish);
  return switches.map((one) =>
    withPorts(one, (port) => {
      const id = atSwitch(one.serialNumber, port.port);
      const isNow = `${port.vlan}` === vlan;
      if (!isOwn(id, isNow)) return { ...port, portSelectStatus: FREE };
      if (!isNow) demandUntaken(wish, id, port);
      return { ...port, portSelectStatus: markOf({ keyId }) };
    }),
  );
};

/** The same for the gateway's LAN ports. `isIn`: whether the business has one now. */
export const markLanPorts = (isIn: boolean[], wish: PortWish, mark: number): number[] => {
  const isOwn = settle(wish);
  return isIn.map((isNow, place) => (isOwn(atGateway(place), isNow) ? mark : FREE));
};
