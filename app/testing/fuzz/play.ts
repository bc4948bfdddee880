import { I18n } from '#/core/text/I18n';
import { inUse, readPlan } from '#/features/smartScene/area/readPlan';
import { markedPortsOf } from '#/features/smartScene/editors/ownPorts';
import { readMemberPorts } from '#/features/smartScene/editors/readPorts';
import { withUnlisted } from '#/features/smartScene/editors/unlisted';
import { perpareCommonData } from '#/model/prepare/perpareCommonData';
import { markOf } from '#/model/scene/config/SceneSwitch';
import { networkOf } from '#/model/signIn.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { tenantOf } from '../faultInjection/places';
import { isReading, useStage } from '../faultInjection/stage';
import { begin } from './begin';
import type { Context, Rates, UserAction } from './Change';
import { asCables, type Held, heldBy } from './held';
import { places } from './places';
import { rules, type Shown, vlanOf, type Wishes } from './rules';

/** A failure of one write. */
export type Mishap = {
  /** Which write of the change fails, counted from 1. */
  write: number;
  /** `lost`: only the answer is lost. After `lost` and `cut`, the connection is down until the user has read the failure. */
  how: 'refused' | 'lost' | 'cut';
  /** Whether the user then saves the same again, or something else. */
  next: 'again' | 'else';
};

/** A change, and the seed for its random choices. */
export type Step = { name: string; seed: number; mishap?: Mishap };
export type Play = { place: string; steps: Step[] };

export type Result = {
  /** The changes that were made, in words. */
  told: string[];
  held: Held;
  /** After a failure, the user wanted something else, or had to finish the change himself. */
  hasOther: boolean;
  broken: { rule: string; what: string[] }[];
};

/** Returns a generator of numbers from 0 to 1, the same for the same seed. The seed 0 always gives 0, the simplest choice. */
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

/** Adds a change to the user's wishes. `isQuiet`: a request failed without failing the change, such as a look at the switches. */
const noteWishes = (wishes: Wishes, action: UserAction, current: Held, isQuiet: boolean) => {
  const { about, limits = {}, renamed = {}, isLimiting, isWarned, isThorough, isForAll, isPlan, cutsOff = [] } = action;
  const { limits: wanted, sharing, warned } = wishes;
  for (const [from, to] of Object.entries(renamed)) {
    const rates = wanted.get(from);
    if (rates) wanted.set(to, rates);
    if (sharing.has(from)) sharing.add(to);
  }
  if (isPlan && !wishes.isLimiting && Object.values(limits).some(Boolean)) wanted.clear();
  for (const [name, rates] of Object.entries(limits)) {
    if (rates) wanted.set(name, rates);
    else wanted.delete(name);
    // Setting a limit switches all limits on.
    if (rates) wishes.isLimiting = true;
  }
  const own = isForAll && vlanOf(current, about.at(-1) ?? '')?.vlan;
  for (const name of wanted.keys()) {
    if (own && vlanOf(current, name)?.vlan === own && !about.includes(name)) wanted.delete(name);
  }
  if (isLimiting !== undefined) wishes.isLimiting = isLimiting;
  const cables = current.vlans.filter((vlan) => vlan.cables.length).map(({ name }) => asCables(name));
  const names = [...current.wifis.map(({ name }) => name), ...cables];
  for (const name of about) {
    if (isWarned) warned.add(name);
    // Saving a Wi-Fi with its VLAN also configures the switches.
    else if (!isThorough && !isQuiet) warned.delete(name);
    if (names.includes(name)) continue;
    wanted.delete(name);
    sharing.delete(name);
  }
  for (const { name, vlan } of current.wifis) if (cutsOff.includes(vlan)) warned.add(name);
  const limited = [...wanted.keys()].map((name) => vlanOf(current, name)?.vlan);
  for (const name of names) if (limited.includes(vlanOf(current, name)?.vlan)) sharing.add(name);
};

const nothing: UserAction = { told: '', about: [], save: async () => {} };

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

/** Returns a function that makes the changes of a play in a new world, until a rule is broken. */
export const usePlays = () => {
  const { sim, open, press, disturb } = useStage();

  const openProject = async (lnid: string): Promise<NetworkRecord> => {
    const network = { ...networkOf(sim, lnid), tenantName: tenantOf(sim, lnid) };
    await perpareCommonData(network, true, false);
    return network;
  };

  /** Returns a port's name on its device. `id` is "LAN 0", or a serial number and a port's number from 0. */
  const portNamed = (id: string) => {
    const [sn, at] = id.split(' ');
    if (sn === 'LAN') return `gateway LAN${at}`;
    const device = sim.world.devices.find(({ serialNumber }) => serialNumber === sn);
    return `${device?.hostName} ${device?.ports[Number(at)]?.name}`;
  };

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
        const ports = situation ? [...markedPortsOf(situation, markOf(item))].map(portNamed) : [];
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

  /** Saves, and after a mishap saves the same again or something else. Returns the last change and its error message. */
  const saveWithMishap = async (action: UserAction, mishap?: Mishap) => {
    const said = await pressOn(action, mishap);
    if (!said || !mishap) return { action, said, isOther: false, isQuiet: !!mishap };
    let next: UserAction | undefined;
    for (let wish = 0; wish < MAX_OTHER_TRIES && !next && mishap.next === 'else'; wish++) {
      await press(async () => {
        next = await action.otherwise?.();
      });
    }
    const told = `${action.told}; write ${mishap.write} is ${mishap.how}, and he ${next ? `wants instead: ${next.told}` : 'tries again'}`;
    return {
      action: { ...(next ?? action), told },
      said: await press((next ?? action).save),
      isOther: !!next,
      isQuiet: false,
    };
  };

  return async ({ place, steps }: Play): Promise<Result> => {
    const { lnid, changes, begin: prepare, ...where } = places[place] ?? {};
    if (!lnid || !changes) throw new Error(`There is no place ${place}.`);
    const wishes: Wishes = { limits: new Map(), sharing: new Set(), isLimiting: true, warned: new Set() };
    let hasToWork = false;
    await open({
      ...where,
      onRead: (message) => {
        hasToWork ||= leavesWork(message);
      },
      isSure: true,
      password: 'Network-2026',
      open: async () => {
        prepare?.(sim.world);
        await begin(sim, lnid);
        return async () => {};
      },
    });
    let before = heldBy(sim.world, lnid);
    const look = async (action: UserAction, said?: string) => {
      let shown: Shown[] = [];
      const unread = await press(async () => {
        const network = await openProject(lnid);
        if (before.vlans.length) shown = await readForms(network);
      });
      const current = heldBy(sim.world, lnid);
      if (unread) return { now: current, broken: [{ rule: 'The project can be read', what: [unread] }] };
      const situation = { now: current, before, action, wishes, shown, said };
      const all = Object.entries(rules).map(([rule, find]) => ({ rule, what: find(situation) }));
      return { now: current, broken: all.filter(({ what }) => what.length) };
    };
    const { broken: wrong } = await look(nothing);
    if (wrong.length) throw new Error(`${place} begins with ${JSON.stringify(wrong)}`);
    const told: string[] = [];
    let hasOther = false;
    for (const { name, seed, mishap } of steps) {
      const change = changes[name];
      if (!change) throw new Error(`Nobody knows ${name} at ${place}.`);
      const random = randomNumbers(seed);
      const pick: Context['pick'] = (options) =>
        options[Math.floor(random() * options.length)] as (typeof options)[number];
      let action: UserAction | undefined;
      const unread = await press(async () => {
        action = await change({ sim, network: await openProject(lnid), pick });
      });
      if (!action && !unread) continue;
      const tried = await saveWithMishap(action ?? nothing, mishap);
      if (!tried.said) await press(async () => tried.action.afterwards?.());
      hasOther ||= tried.isOther;
      told.push(`${name}: ${tried.action.told || 'open it'}`);
      // The rules may not hold until the user has finished the change himself.
      if (mishap && hasToWork) return { told, held: heldBy(sim.world, lnid), hasOther: true, broken: [] };
      const said = unread || tried.said;
      const made = said ? nothing : tried.action;
      noteWishes(wishes, made, heldBy(sim.world, lnid), tried.isQuiet);
      const { now, broken } = await look(made, action?.isDoubtful ? '' : said);
      if (broken.length) return { told, held: now, hasOther, broken };
      before = now;
    }
    return { told, held: heldBy(sim.world, lnid), hasOther, broken: [] };
  };
};
