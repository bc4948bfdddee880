import { I18n } from '#/core/text/I18n';
import { inUse, readPlan } from '#/features/smartScene/area/readPlan';
import { markedPortsOf } from '#/features/smartScene/editors/ownPorts';
import { readMemberPorts } from '#/features/smartScene/editors/readPorts';
import { withUnlisted } from '#/features/smartScene/editors/unlisted';
import { perpareCommonData } from '#/model/prepare/perpareCommonData';
import { portMarkOf } from '#/model/scene/config/SceneSwitch';
import { networkOf } from '#/model/signIn.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { tenantOf } from '../faultInjection/places';
import { isReading, useStage } from '../faultInjection/stage';
import { setUpNetwork } from './begin';
import type { Context, Rates, UserAction } from './Change';
import { asCables, type NetworkState, networkStateOf } from './networkState';
import { places } from './places';
import { rules, type Shown, vlanOf, type Wishes } from './rules';

/** A failure of one write. */
export type Mishap = {
  /** Which write of the change fails, counted from 1. */
  write: number;
  /**
   * `lost`: only the answer is lost. After `lost` and `cut`, the connection is down until the user has read the
   * failure.
   */
  how: 'refused' | 'lost' | 'cut';
  /** Whether the user then saves the same again, or something else. */
  next: 'again' | 'else';
};

/** A change, and the seed for its random choices. */
export type Step = { name: string; seed: number; mishap?: Mishap };
export type Play = { place: string; steps: Step[] };

export type Result = {
  /** The changes that were made, in words. */
  descriptions: string[];
  state: NetworkState;
  /** After a failure, the user wanted something else, or had to finish the change himself. */
  hasOther: boolean;
  brokenRules: { rule: string; what: string[] }[];
};

/**
 * Returns a generator of numbers from 0 to 1, the same for the same seed. The seed 0 always gives 0, the simplest
 * choice.
 */
export const randomNumbers = (start: number) => {
  let state = start;
  return () => {
    if (!start) return 0;
    state = (state + 0x6d2b79f5) | 0;
    let t = Math.imul(state ^ (state >>> 15), 1 | state);
    t = (t + Math.imul(t ^ (t >>> 7), 61 | t)) ^ t;
    return ((t ^ (t >>> 14)) >>> 0) / 2 ** 32;
  };
};

/**
 * Adds a change to what the user wants to be true from now on: limits, and warnings that he has read. `isQuiet`: a
 * request failed without failing the change, such as a look at the switches.
 */
const noteWishes = (wishes: Wishes, action: UserAction, current: NetworkState, isQuiet: boolean) => {
  const { about, limits = {}, renamed = {}, isLimiting, isWarned, isThorough, isForAll, isPlan, cutsOff = [] } = action;
  const { limits: wantedLimits, sharing, warned } = wishes;
  for (const [from, to] of Object.entries(renamed)) {
    const rates = wantedLimits.get(from);
    if (rates) wantedLimits.set(to, rates);
    if (sharing.has(from)) sharing.add(to);
  }
  // While limits are off, the form for all networks shows none. Setting one there removes the earlier ones.
  if (isPlan && !wishes.isLimiting && Object.values(limits).some(Boolean)) wantedLimits.clear();
  for (const [name, rates] of Object.entries(limits)) {
    if (rates) wantedLimits.set(name, rates);
    else wantedLimits.delete(name);
    // Setting a limit switches all limits on.
    if (rates) wishes.isLimiting = true;
  }
  // The limit of a VLAN replaces those that its other networks had.
  const changedVlan = isForAll && vlanOf(current, about.at(-1) ?? '')?.vlan;
  for (const name of wantedLimits.keys()) {
    if (changedVlan && vlanOf(current, name)?.vlan === changedVlan && !about.includes(name)) wantedLimits.delete(name);
  }
  if (isLimiting !== undefined) wishes.isLimiting = isLimiting;
  const wiredNames = current.vlans.filter((vlan) => vlan.cables.length).map(({ name }) => asCables(name));
  const names = [...current.wifis.map(({ name }) => name), ...wiredNames];
  for (const name of about) {
    if (isWarned) warned.add(name);
    // Saving a Wi-Fi with its VLAN also configures the switches.
    else if (!isThorough && !isQuiet) warned.delete(name);
    if (names.includes(name)) continue;
    wantedLimits.delete(name);
    sharing.delete(name);
  }
  for (const { name, vlan } of current.wifis) if (cutsOff.includes(vlan)) warned.add(name);
  const limitedVlans = [...wantedLimits.keys()].map((name) => vlanOf(current, name)?.vlan);
  for (const name of names) if (limitedVlans.includes(vlanOf(current, name)?.vlan)) sharing.add(name);
};

const nothing: UserAction = { description: '', about: [], save: async () => {} };

const busy = { code: 1, msg: 'busy', error: 'busy', result: 'busy' };

const UNFINISHED_WORK_TEXTS = [
  'EditNetInfo.guestsUnseen',
  'EditNetInfo.limitUnseen',
  'EditNetInfo.leftUnseen',
  'createNet.leftBehind',
];
const leavesWork = (message: string) =>
  UNFINISHED_WORK_TEXTS.some((key) => message.includes(I18n.t(key, { vlan: '|' }).split('|', 1).join()));

const MAX_OTHER_TRIES = 4;

/**
 * Returns a function that makes the changes of a play, one after the other, in a new world. It ends at the first change
 * after which a rule is broken.
 */
export const usePlays = () => {
  const { sim, open, press, disturb } = useStage();

  const openProject = async (lnid: string): Promise<NetworkRecord> => {
    const network = { ...networkOf(sim, lnid), tenantName: tenantOf(sim, lnid) };
    await perpareCommonData(network, true, false);
    return network;
  };

  /** Returns a port's name on its device. `id` is "LAN 0", or a serial number and a port's number from 0. */
  const portNamed = (id: string) => {
    const [sn, position] = id.split(' ');
    if (sn === 'LAN') return `gateway LAN${position}`;
    const device = sim.world.devices.find(({ serialNumber }) => serialNumber === sn);
    return `${device?.hostName} ${device?.ports[Number(position)]?.name}`;
  };

  /** Returns the Wi-Fis and wired networks as the project's page shows them. */
  const readForms = async (network: NetworkRecord): Promise<Shown[]> => {
    const { vlans, wirelessList, lineNetList } = await readPlan(network);
    const cables = inUse(lineNetList);
    const allBusinesses = withUnlisted(vlans, [...inUse(wirelessList), ...cables]);
    const situation = cables.length ? await readMemberPorts(network, allBusinesses) : undefined;
    return [
      ...inUse(wirelessList).map(({ wireCfg, vlan, flowCfg }): Shown => {
        const isLimited = flowCfg.isLimit && flowCfg.mode !== 'per_ip';
        const limit = isLimited ? ([Number(flowCfg.downRate), Number(flowCfg.upRate)] as Rates) : 'none';
        return { name: wireCfg.ssidName, vlan: Number(vlan), limit };
      }),
      ...cables.map((item): Shown => {
        const ports = situation ? [...markedPortsOf(situation, portMarkOf(item))].map(portNamed) : [];
        return { name: asCables(item.workName), vlan: Number(item.vlan), ports };
      }),
    ];
  };

  /** Presses the button while one of its writes fails. Returns the error message, or '' after a success. */
  const pressOn = ({ save }: UserAction, { write, how }: Partial<Mishap> = {}) => {
    let count = 0;
    disturb((request) => {
      if (write && count >= write && how !== 'refused') return 'cut';
      if (isReading(request) || ++count !== write) return undefined;
      return how === 'refused' ? busy : how;
    });
    return press(save);
  };

  /**
   * Saves, and after a mishap saves the same again or something else. Returns the last change and its error message.
   */
  const saveWithMishap = async (action: UserAction, mishap?: Mishap) => {
    const message = await pressOn(action, mishap);
    if (!message || !mishap) return { action, message, isOther: false, isQuiet: !!mishap };
    let otherAction: UserAction | undefined;
    for (let tries = 0; tries < MAX_OTHER_TRIES && !otherAction && mishap.next === 'else'; tries++) {
      await press(async () => {
        otherAction = await action.otherwise?.();
      });
    }
    const description = `${action.description}; write ${mishap.write} is ${mishap.how}, and he ${otherAction ? `wants instead: ${otherAction.description}` : 'tries again'}`;
    return {
      action: { ...(otherAction ?? action), description },
      message: await press((otherAction ?? action).save),
      isOther: !!otherAction,
      isQuiet: false,
    };
  };

  return async ({ place, steps }: Play): Promise<Result> => {
    const { lnid, changes, begin: prepare, ...surroundings } = places[place] ?? {};
    if (!lnid || !changes) throw new Error(`There is no place ${place}.`);
    const wishes: Wishes = { limits: new Map(), sharing: new Set(), isLimiting: true, warned: new Set() };
    let hasToWork = false;
    await open({
      ...surroundings,
      onRead: (message) => {
        hasToWork ||= leavesWork(message);
      },
      isSure: true,
      password: 'Network-2026',
      open: async () => {
        prepare?.(sim.world);
        await setUpNetwork(sim, lnid);
        return async () => {};
      },
    });
    let before = networkStateOf(sim.world, lnid);
    /**
     * Returns the network's present state, and the rules that are broken after a change of the user. `message` is the
     * error that he has read.
     */
    const checkRules = async (action: UserAction, message?: string) => {
      let shown: Shown[] = [];
      const readingFault = await press(async () => {
        const network = await openProject(lnid);
        if (before.vlans.length) shown = await readForms(network);
      });
      const current = networkStateOf(sim.world, lnid);
      if (readingFault) return { current, brokenRules: [{ rule: 'The project can be read', what: [readingFault] }] };
      const situation = { current, before, action, wishes, shown, message };
      const results = Object.entries(rules).map(([rule, find]) => ({ rule, what: find(situation) }));
      return { current, brokenRules: results.filter(({ what }) => what.length) };
    };
    const { brokenRules: brokenAtStart } = await checkRules(nothing);
    if (brokenAtStart.length) throw new Error(`${place} begins with ${JSON.stringify(brokenAtStart)}`);
    const descriptions: string[] = [];
    let hasOther = false;
    for (const { name, seed, mishap } of steps) {
      const change = changes[name];
      if (!change) throw new Error(`Nobody knows ${name} at ${place}.`);
      const random = randomNumbers(seed);
      const pick: Context['pick'] = (options) =>
        options[Math.floor(random() * options.length)] as (typeof options)[number];
      let action: UserAction | undefined;
      const readingFault = await press(async () => {
        action = await change({ sim, network: await openProject(lnid), pick });
      });
      if (!action && !readingFault) continue;
      const attempt = await saveWithMishap(action ?? nothing, mishap);
      if (!attempt.message) await press(async () => attempt.action.afterwards?.());
      hasOther ||= attempt.isOther;
      descriptions.push(`${name}: ${attempt.action.description || 'open it'}`);
      // The rules may not hold until the user has finished the change himself.
      if (mishap && hasToWork)
        return { descriptions, state: networkStateOf(sim.world, lnid), hasOther: true, brokenRules: [] };
      const message = readingFault || attempt.message;
      const madeChange = message ? nothing : attempt.action;
      noteWishes(wishes, madeChange, networkStateOf(sim.world, lnid), attempt.isQuiet);
      const { current, brokenRules } = await checkRules(madeChange, action?.isDoubtful ? '' : message);
      if (brokenRules.length) return { descriptions, state: current, hasOther, brokenRules };
      before = current;
    }
    return { descriptions, state: networkStateOf(sim.world, lnid), hasOther, brokenRules: [] };
  };
};
