/*
 * Judges a network after a change, by comparing its settings with those before, with the user's
 * wishes so far and with what the forms show. In `rules`, each key says what has to hold, and its
 * function returns a text per fault, so an empty list means that the rule is kept. The functions
 * only read the situation and don't build on each other, so their order doesn't matter. The
 * action's fields work as exemptions: what `about`, `moves`, `resizes` and the others name may
 * differ.
 */
import type { Rates, UserAction } from './Change';
import { asCables, differencesOf, type NetworkState, type Vlan } from './networkState';

/** What the user has asked for so far. */
export type Wishes = {
  /** Speed limits, by the name of the Wi-Fi or wired network. */
  limits: Map<string, Rates>;
  /** Networks that have shared a VLAN with a limited one. They share its limit, and keep it when the other leaves. */
  sharing: Set<string>;
  /** False once the user has switched limits off. */
  isLimiting: boolean;
  /** Wi-Fis for which a page warned that switches may block their VLAN. */
  warned: Set<string>;
};

export type Situation = {
  /**
   * The devices' settings after the action.
   */
  current: NetworkState;
  /** The devices' settings before the last change. */
  before: NetworkState;
  /** The last change. */
  action: UserAction;
  /**
   * Unlike `before` and `action`, these cover all changes so far.
   */
  wishes: Wishes;
  /** What the forms show now. */
  shown: Shown[];
  /** The error message if the change failed. */
  message?: string;
};

/** A business as its form shows it: a Wi-Fi with its `limit`, or a wired network with its `ports`. */
export type Shown = { name: string; vlan: number; limit?: Rates | 'none'; ports?: string[] };

/** Returns the faults, one per line. */
type Rule = (situation: Situation) => string[];

const numberOf = (ip: string) => ip.split('.').reduce((sum, part) => sum * 256 + Number(part), 0);
/**
 * Both ends belong to the range.
 */
const isWithin = (ip: string, first: string, last: string) =>
  numberOf(ip) >= numberOf(first) && numberOf(ip) <= numberOf(last);
const netOf = ({ address, mask }: Vlan) => {
  const size = 2 ** 32 - numberOf(mask);
  return { from: Math.floor(numberOf(address) / size) * size, size };
};
const isIn = (ip: string, vlan: Vlan) => {
  const { from, size } = netOf(vlan);
  // The end is excluded, since `from + size` is the first address of the next network.
  return numberOf(ip) >= from && numberOf(ip) < from + size;
};
const overlap = (vlan: Vlan, otherVlan: Vlan) => {
  const [a, b] = [netOf(vlan), netOf(otherVlan)];
  return a.from < b.from + b.size && b.from < a.from + a.size;
};
/**
 * The rules also compare these texts to see whether a range has changed, not only to show them.
 */
const range = ({ first, last }: { first: string; last: string }) => `${first} to ${last}`;

/** Returns the VLAN of a Wi-Fi or wired network. */
export const vlanOf = ({ wifis, vlans }: NetworkState, name: string): Vlan | undefined => {
  // A Wi-Fi with this name comes first. Only if there is none is the name compared with those of
  // wired networks, and then a VLAN counts only if it has cables.
  const wifi = wifis.find((otherWifi) => otherWifi.name === name);
  return vlans.find((vlan) =>
    wifi ? vlan.vlan === wifi.vlan : asCables(vlan.name) === name && vlan.cables.length > 0,
  );
};

/** Returns the rules for a Wi-Fi that is alone in its VLAN. In a shared VLAN, it follows the rules of the others. */
const ruledAlone = ({ wifis, vlans, routed, blocked }: NetworkState, name: string): string | undefined => {
  const ownWifi = wifis.find((wifi) => wifi.name === name);
  const vlan = vlans.find((otherVlan) => otherVlan.vlan === ownWifi?.vlan);
  // Alone means that it is the VLAN's only Wi-Fi and that no cables are in it. Otherwise the
  // result is undefined, and the caller compares nothing.
  const isAlone = wifis.filter((wifi) => wifi.vlan === ownWifi?.vlan).length === 1 && !vlan?.cables.length;
  if (!vlan?.address || vlan.vlan === 1 || !isAlone) return undefined;
  const lines = routed.flatMap(({ ip, line }) => (isIn(ip, vlan) ? [line] : []));
  const count = blocked.filter(({ first }) => isIn(first, vlan)).length;
  // The text serves for comparison, too. One line `WAN1` and two blocking rules give 'the line
  // WAN1 and 2 rules for applications'; without a line of its own it is 'the line of all'.
  return `the line ${lines.join(' and ') || 'of all'} and ${count} rules for applications`;
};

/** Makes a missing field equal to one that is off: some writers leave it out. */
const orNo = (value: unknown) => (value === undefined || value === '' || `${value}` === 'false' ? 'no' : value);

export const rules: Record<string, Rule> = {
  'Each LAN port of the gateway is without a tag in exactly one VLAN': ({ current }) =>
    current.lanPorts
      .filter(({ vlans }) => vlans.length !== 1)
      .map(({ name, vlans }) => `${name} is in ${vlans.length ? `VLANs ${vlans.join(' and ')}` : 'none'}`),

  "Each Wi-Fi's VLAN gives out addresses": ({ current }) =>
    current.wifis
      .filter(
        ({ vlan }) =>
          current.vlans.length && !current.vlans.some((otherVlan) => otherVlan.vlan === vlan && otherVlan.first),
      )
      .map(({ name, vlan }) => `VLAN ${vlan} of ${name} gives none`),

  "Switches let each Wi-Fi's VLAN through to the access points": ({ current, wishes }) =>
    current.wifis.flatMap(({ name, vlan }) => {
      // VLAN 1 isn't checked, nor is a Wi-Fi whose page has warned the user.
      if (vlan === 1 || wishes.warned.has(name)) return [];
      const shut = current.ways.flatMap(({ passages }) => passages.filter(({ passes }) => !passes(vlan)));
      // Several ways can lead through the same port, so the set removes repeated messages.
      return [...new Set(shut.map(({ port }) => `${port} keeps back VLAN ${vlan} of ${name}`))];
    }),

  'No two VLANs share addresses': ({ current }) => {
    // A VLAN without an address has no network to compare.
    const allVlans = current.vlans.filter(({ address }) => address);
    // Each VLAN is compared only with those after it, so a pair is reported once and not twice.
    return allVlans.flatMap((vlan, index) =>
      allVlans
        .slice(index + 1)
        .filter((otherVlan) => otherVlan.vlan !== vlan.vlan && overlap(vlan, otherVlan))
        .map((otherVlan) => `VLANs ${vlan.vlan} and ${otherVlan.vlan} both have ${vlan.address}`),
    );
  },

  'A limit that the user has set holds': ({ current, wishes }) =>
    [...wishes.limits].flatMap(([name, [down, up, isSure]]) => {
      const ownVlan = vlanOf(current, name);
      // There is nothing to judge if the network is gone, if its VLAN gives out no addresses, or
      // once the user has switched limits off.
      if (!ownVlan?.first || !wishes.isLimiting) return [];
      if (!current.isLimiting) return [`${name} has a limit, but limits are off`];
      // The settings count in thousandths of the user's unit, so 50 Mbps has to appear as 50000.
      // The limit has to cover the VLAN's range from its first to its last address, and has to be
      // shared exactly if the user didn't ask for a guaranteed one.
      const holds = current.limits.some(
        (limit) =>
          limit.isShare === !isSure &&
          limit.down === down * 1000 &&
          limit.up === up * 1000 &&
          isWithin(ownVlan.first, limit.first, limit.last) &&
          isWithin(ownVlan.last, limit.first, limit.last),
      );
      const found = current.limits.map((limit) => `${limit.down / 1000}/${limit.up / 1000} for ${range(limit)}`);
      return holds
        ? []
        : [`${name} (${range(ownVlan)}) should have ${down}/${up} Mbps; there is ${found.join(', ') || 'none'}`];
    }),

  'Limits stay off until he sets one, or switches them on': ({ current, wishes }) =>
    current.isLimiting && !wishes.isLimiting ? ['limits are on'] : [],

  'Nobody has a limit that was not meant for him': ({ current, wishes }) =>
    current.limits.flatMap((limit) => {
      // A limit is meant for the VLANs of all networks that have one, and of those that have
      // shared a VLAN with them.
      const meant = [...wishes.limits.keys(), ...wishes.sharing].map((name) => vlanOf(current, name)?.vlan);
      const limitedVlans = current.vlans.filter(({ first, last, vlan }) => {
        // The two tests together find every overlap. A limit for .50 to .60 within a VLAN from .2
        // to .100 fails the first, as .2 is outside the limit, but passes the second.
        const isHit = first && (isWithin(first, limit.first, limit.last) || isWithin(limit.first, first, last));
        return isHit && !meant.includes(vlan);
      });
      return limitedVlans.map(
        ({ vlan, name }) => `VLAN ${vlan} (${name}) has ${limit.down / 1000}/${limit.up / 1000} Mbps`,
      );
    }),

  'Guests reach no other network': ({ current }) =>
    current.wifis
      .filter(({ isGuests, vlan }) => isGuests && vlan !== 1 && !current.closed.includes(vlan))
      .map(({ name, vlan }) => `VLAN ${vlan} of ${name} is open`),

  'Whoever is not with guests reaches the other networks': ({ current }) => {
    const guestVlans = current.wifis.filter(({ isGuests }) => isGuests).map(({ vlan }) => vlan);
    return current.closed.flatMap((vlan) => {
      const shutIn = current.wifis.filter((wifi) => wifi.vlan === vlan).map(({ name }) => name);
      const cables = current.vlans
        .filter((otherVlan) => otherVlan.vlan === vlan)
        .flatMap((otherVlan) => otherVlan.cables);
      // A closed VLAN is in order if a guests' Wi-Fi is in it, even along with others, or if
      // nobody is in it.
      return guestVlans.includes(vlan) || !(shutIn.length + cables.length)
        ? []
        : [`VLAN ${vlan} is closed, with ${[...shutIn, ...cables].join(', ')}`];
    });
  },

  'Access points pass on no VLAN that is gone': ({ current }) =>
    current.passedOn
      .filter((passedVlan) => !current.vlans.some(({ vlan }) => vlan === passedVlan))
      .map((vlan) => `there is no VLAN ${vlan}`),

  'What nobody has touched stays': ({ current, before, action }) => {
    // The name is the one from before the change, so a renaming has to list the old name, too.
    const isChosen = (name: string) => action.about.includes(name);
    // What has changed in Wi-Fis, their VLANs and the switches, though the user hasn't asked for it.
    const wifis = before.wifis.flatMap((oldWifi) => {
      const isEdited = isChosen(oldWifi.name);
      const name = action.renamed?.[oldWifi.name] ?? oldWifi.name;
      const newWifi = current.wifis.find((wifi) => wifi.name === name);
      // A Wi-Fi that the action names may be gone, as it is after a deletion.
      if (!newWifi) return isEdited ? [] : [`the Wi-Fi ${oldWifi.name} is gone`];
      // The other settings of an edited Wi-Fi have to stay, too.
      const [oldFields, newFields] = [oldWifi, newWifi].map(({ settings, ...rest }) => ({
        ...(!action.isRemade && settings),
        ...(!isEdited && rest),
      }));
      // Only fields that the Wi-Fi had before are compared, so an additional one is no fault. With
      // `isThorough` nothing is compared, but the Wi-Fi still has to be there.
      return Object.entries((!action.isThorough && oldFields) || {}).flatMap(([field, value]) => {
        const newValue = (newFields as Record<string, unknown>)[field];
        // JSON compares lists and objects by their content, and `orNo` makes a missing field equal
        // to false.
        const isSame = JSON.stringify(orNo(newValue)) === JSON.stringify(orNo(value));
        return isSame ? [] : [`the Wi-Fi ${oldWifi.name} has the ${field} ${newValue} instead of ${value}`];
      });
    });
    const vlans = before.vlans.flatMap((oldVlan) => {
      const wifiNames = before.wifis.filter(({ vlan }) => vlan === oldVlan.vlan).map(({ name }) => name);
      const hasCables = oldVlan.cables.length > 0 && !isChosen(asCables(oldVlan.name));
      const otherNetworks = [
        ...wifiNames.filter((name) => !isChosen(name)),
        ...(hasCables ? [asCables(oldVlan.name)] : []),
      ].join(', ');
      // The VLAN may change freely if the action names everybody who was in it.
      if (!otherNetworks) return [];
      const newVlan = current.vlans.find(({ vlan }) => vlan === oldVlan.vlan);
      if (!newVlan) return [`VLAN ${oldVlan.vlan} of ${otherNetworks} is gone`];
      // A different number of addresses counts as well, because the text of the range contains the
      // last one.
      const isMoved = newVlan.address !== oldVlan.address || range(newVlan) !== range(oldVlan);
      const isIntended = [...(action.moves ?? []), ...(action.resizes ?? [])].includes(oldVlan.vlan);
      // A port may leave its network if the action names it, or if the action takes ports and this
      // one isn't free now. A port that is lost and left free remains a fault.
      const isGivenAway = (port: string) => isChosen(port) || (action.takesPorts && !current.free.includes(port));
      const lostPorts = hasCables
        ? oldVlan.cables.filter((port) => !newVlan.cables.includes(port) && !isGivenAway(port))
        : [];
      return [
        ...(isMoved && !isIntended
          ? [`VLAN ${oldVlan.vlan} of ${otherNetworks} has ${range(newVlan)} instead of ${range(oldVlan)}`]
          : []),
        ...(lostPorts.length ? [`VLAN ${oldVlan.vlan} of ${otherNetworks} has lost ${lostPorts.join(', ')}`] : []),
      ];
    });
    // An entry that has disappeared counts as changed.
    const guards = Object.entries(before.guards).flatMap(([name, oldGuards]) =>
      isChosen(name) || current.guards[name] === oldGuards
        ? []
        : [`${name} watches over ${current.guards[name]} instead of ${oldGuards}`],
    );
    // Without a new purpose in the action, the old one has to stay.
    const hasPurpose = current.purpose === (action.purpose ?? before.purpose);
    return [
      ...wifis,
      ...vlans,
      ...guards,
      ...(hasPurpose ? [] : [`the project is for ${current.purpose}, not ${before.purpose}`]),
    ];
  },

  'Who has the old again has all of it': ({ current, before, action }) => {
    // Blanks out what may differ even after a successful return. Both states go through it, so the
    // blanked parts can't count as differences.
    const comparable = (state: NetworkState): NetworkState => ({
      ...state,
      // Once a switch has had ports for a wired network, it goes on managing its VLANs.
      free: [],
      // A VLAN without cables takes the name of its Wi-Fi each time that is saved.
      vlans: state.vlans.map((vlan) => (vlan.cables.length ? vlan : { ...vlan, name: '' })),
      wifis: state.wifis.map((wifi) => (action.isRemade ? { ...wifi, settings: {} } : wifi)),
    });
    return action.isBack ? differencesOf(comparable(before), comparable(current)) : [];
  },

  'Who gets more addresses keeps those that he has': ({ current, before, action }) =>
    (action.resizes ?? []).flatMap((vlan) => {
      const [oldVlan, newVlan] = [before, current].map(({ vlans }) =>
        vlans.find((otherVlan) => otherVlan.vlan === vlan),
      );
      // Only the first address is compared. The last one has to change, since the size does.
      return oldVlan?.first === newVlan?.first
        ? []
        : [`VLAN ${vlan} begins at ${newVlan?.first} instead of ${oldVlan?.first}`];
    }),

  'A new Wi-Fi is for everybody': ({ current, before, action }) => {
    // The new names of renamed Wi-Fis count as known, or else a renamed one would be taken for a
    // new one.
    const knownNames = [...before.wifis.map(({ name }) => name), ...Object.values(action.renamed ?? {})];
    return current.wifis.flatMap(({ name, listed }) =>
      listed && !knownNames.includes(name) ? [`${name}: ${listed}`] : [],
    );
  },

  'A new Wi-Fi has no login page and no poster': ({ current, before, action }) => {
    const knownNames = [...before.wifis.map(({ name }) => name), ...Object.values(action.renamed ?? {})];
    // The guests' Wi-Fi keeps its page and poster.
    return current.wifis.flatMap(({ name, page, hasPoster, isGuests }) =>
      (page || hasPoster) && !isGuests && !knownNames.includes(name)
        ? [`${name} has ${page ? `the page of ${page}` : 'a poster'}`]
        : [],
    );
  },

  'A login page knows its Wi-Fi by its name': ({ current }) =>
    current.wifis.flatMap(({ name, page }) => (page && page !== name ? [`${name} has the page of ${page}`] : [])),

  'What goes by the addresses of a network follows them': ({ current, before }) => {
    const moved = before.vlans.flatMap((oldVlan) => {
      const newVlan = current.vlans.find(({ vlan }) => vlan === oldVlan.vlan);
      // Only networks that have left their old addresses entirely count as moved. One that still
      // overlaps them isn't looked at, nor is a VLAN that was deleted.
      return newVlan && !overlap(oldVlan, newVlan) ? [oldVlan] : [];
    });
    // An address is left behind if it lies in an old network of a moved VLAN and no current VLAN
    // has it. If another VLAN has taken those addresses over, nothing is reported.
    const isLeft = (ip: string) =>
      moved.some((oldVlan) => isIn(ip, oldVlan)) && !current.vlans.some((vlan) => isIn(ip, vlan)) ? [ip] : [];
    return [
      ...current.routed.flatMap(({ ip }) => isLeft(ip)).map((ip) => `the Internet line of ${ip}`),
      ...current.blocked.flatMap(({ first }) => isLeft(first)).map((ip) => `blocked applications of ${ip}`),
    ];
  },

  'A Wi-Fi keeps its Internet line and what is blocked for it': ({ current, before, action }) =>
    before.wifis.flatMap(({ name: oldName }) => {
      const name = action.renamed?.[oldName] ?? oldName;
      const [oldRules, newRules] = [ruledAlone(before, oldName), ruledAlone(current, name)];
      // There is nothing to compare if the Wi-Fi shares its VLAN before or after the change, or if
      // the action itself sets the line.
      const isSame = !oldRules || !newRules || action.isRuling || oldRules === newRules;
      return isSame ? [] : [`${name} has ${newRules}, and had ${oldRules}`];
    }),

  'Whoever has an Internet line of his own has one that is there': ({ current }) =>
    current.routed
      .filter(({ line }) => Number(line.replace(/\D/g, '')) >= current.lines)
      .map(({ ip, line }) => `${ip} goes out by ${line}`),

  'Whoever is kept off the Internet can be let in again': ({ current }) =>
    current.isStrict && !current.ranges
      ? ['only bound clients are let in, and no page says so without a range of addresses']
      : [],

  'What a form has taken is done': ({ message }) => (message ? [`he reads: ${message}`] : []),

  'Forms show what the devices do': ({ current, shown }) =>
    shown.flatMap(({ name, vlan, limit, ports }) => {
      // An entry with a `limit` is a Wi-Fi and is looked up by name. A wired network is looked up
      // by the VLAN that its form shows, so it is reported here only if that VLAN is missing.
      const ownVlan = limit ? vlanOf(current, name) : current.vlans.find((otherVlan) => otherVlan.vlan === vlan);
      if (ownVlan?.vlan !== vlan) return [`${name} shows VLAN ${vlan}, and has ${ownVlan?.vlan ?? 'none'}`];
      if (!limit) {
        // Both lists are copied and sorted, so the order of the ports doesn't matter.
        const [listed, real] = [ports ?? [], ownVlan.cables].map((all) => [...all].sort().join(', ') || 'no port');
        return listed === real ? [] : [`${name} shows ${listed}, and has ${real}`];
      }
      // The form's value is compared with the first shared limit that covers the VLAN's first
      // address. Guaranteed rates don't count, nor does any limit while limits are off.
      const real = ownVlan?.first
        ? current.limits.find(
            (otherLimit) =>
              current.isLimiting && otherLimit.isShare && isWithin(ownVlan.first, otherLimit.first, otherLimit.last),
          )
        : undefined;
      const says = limit === 'none' ? 'no limit' : limit.join('/');
      // A limit of 50000 and 20000 becomes '50/20', which is also how the form's pair 50 and 20 is
      // joined.
      const does = real ? `${real.down / 1000}/${real.up / 1000}` : 'no limit';
      return says === does ? [] : [`${name} shows ${says}, and has ${does}`];
    }),
};
