import { choiceOf, pressLanPort, pressSwitchPort } from '#/features/sceneConfig/editors/ports/portChoice';
import type { readMemberPorts } from '#/features/smartScene/editors/readPorts';
import { FREE_PORT, portMarkOf, portsOf } from '#/model/scene/config/SceneSwitch';
import type { SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import { markVirtualLinkedStatus } from '#/model/scene/smart/switchPanels';
import type { Context, Rates } from './Change';

// What users choose from in all forms.

export type Item = SceneBusinessItem;

export const PASSWORDS = ['Lantern-2026', 'Meadow-2026'];
export const WIFIS = ['Kitchen', 'Terrace', 'Lounge', 'Garage'];
export const CABLES = ['Tills', 'Cameras', 'Desks', 'Printers'];
export const VLANS = ['28', '45'];
export const RATES: Rates[] = [
  [20, 5],
  [8, 2],
];

export const GUARANTEED_RATES: Rates = [5, 2, true];

/** Another VLAN may have them. */
export const TAKEN_ADDRESSES = ['192.168.28.1', '192.168.30.1'];

export const unused = (names: string[], taken: string[]) => names.find((name) => !taken.includes(name));
export const mbps = ([down, up, isSure]: Rates) => `${down}/${up} Mbps${isSure ? ' for sure' : ''}`;
export const listOf = (parts: (string | false | undefined)[]) => parts.filter(Boolean).join(', ') || 'nothing new';

export const limited = (item: Item, rates: Rates | undefined): Item => {
  const [down = '', up = '', isSure] = rates ?? [];
  const none = { downRate: '', upRate: '', downRateG: '', upRateG: '' };
  const own = isSure ? { downRateG: `${down}`, upRateG: `${up}` } : rates && { downRate: `${down}`, upRate: `${up}` };
  const flowCfg = { ...item.flowCfg, ...none, ...own, isLimit: !!rates, mode: isSure ? 'per_ip' : 'share' };
  return { ...item, flowCfg };
};

type Situation = Awaited<ReturnType<typeof readMemberPorts>>;

/**
 * Picks a free port of a switch or the gateway, or an unmanaged device. Its `take` returns the form's ports with this
 * one chosen.
 */
export const pickFreePort = ({ pick }: Context, situation: Situation, keyId: number, allBusinesses: Item[]) => {
  const { loqDevList, vuPortSelected, lanPortIdList, virtualDevList = [], gateWayInfo } = situation;
  const marks = { loqDevList, vuPortSelected, lanPortIdList };
  const choice = choiceOf({ ...marks, itemKeyId: keyId });
  const deviceChoices = virtualDevList.map((device) => ({
    name: `the unmanaged device at ${device.parentPort ?? device.parentSn}`,
    take: () => {
      const { swDevList, vuPorts } = markVirtualLinkedStatus(loqDevList, vuPortSelected, [device], keyId);
      return { ...marks, loqDevList: swDevList, vuPortSelected: vuPorts };
    },
  }));
  const switchChoices = choice.loqDevList.flatMap((device) =>
    portsOf(device)
      .filter((port) => !port.hasLinkTolvarDev && !port.uplink && port.portSelectStatus !== portMarkOf({ keyId }))
      .slice(0, 3)
      .map((port) => ({
        name: `port ${port.order} of the switch`,
        take: () => pressSwitchPort(choice, device.serialNumber, port, allBusinesses).choice,
      })),
  );
  const isFree = (position: number) => vuPortSelected[position] === FREE_PORT && !situation.vuLinkTlDevPorts[position];
  const gatewayChoices = [...vuPortSelected.keys()].filter(isFree).map((position) => ({
    name: `LAN${position}`,
    take: () => pressLanPort(choice, position, gateWayInfo?.serialNumber)?.choice ?? marks,
  }));
  // With switches, the form doesn't offer the gateway's ports.
  return pick([...deviceChoices, ...switchChoices, ...(loqDevList.length ? [] : gatewayChoices)]);
};
