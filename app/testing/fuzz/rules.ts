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
  now: NetworkState;
  /** The devices' settings before the last change. */
  before: NetworkState;
  /** The last change. */
  action: UserAction;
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
const isWithin = (ip: string, first: string, last: string) =>
  numberOf(ip) >= numberOf(first) && numberOf(ip) <= numberOf(last);
const netOf = ({ address, mask }: Vlan) => {
  const size = 2 ** 32 - numberOf(mask);
  return { from: Math.floor(numberOf(address) / size) * size, size };
};
const isIn = (ip: string, vlan: Vlan) => {
  const { from, size } = netOf(vlan);
  return numberOf(ip) >= from && numberOf(ip) < from + size;
};
const overlap = (vlan: Vlan, otherVlan: Vlan) => {
  const [a, b] = [netOf(vlan), netOf(otherVlan)];
  return a.from < b.from + b.size && b.from < a.from + a.size;
};
const range = ({ first, last }: { first: string; last: string }) => `${first} to ${last}`;

/** Returns the VLAN of a Wi-Fi or wired network. */
export const vlanOf = ({ wifis, vlans }: NetworkState, name: string): Vlan | undefined => {
  const wifi = wifis.find((otherWifi) => otherWifi.name === name);
  return vlans.find((vlan) =>
    wifi ? vlan.vlan === wifi.vlan : asCables(vlan.name) === name && vlan.cables.length > 0,
  );
};

/** Returns the rules for a Wi-Fi that is alone in its VLAN. In a shared VLAN, it follows the rules of the others. */
const ruledAlone = ({ wifis, vlans, routed, blocked }: NetworkState, name: string): string | undefined => {
  const ownWifi = wifis.find((wifi) => wifi.name === name);
  const vlan = vlans.find((otherVlan) => otherVlan.vlan === ownWifi?.vlan);
  const isAlone = wifis.filter((wifi) => wifi.vlan === ownWifi?.vlan).length === 1 && !vlan?.cables.length;
  if (!vlan?.address || vlan.vlan === 1 || !isAlone) return undefined;
  const lines = routed.flatMap(({ ip, line }) => (isIn(ip, vlan) ? [line] : []));
  const count = blocked.filter(({ first }) => isIn(first, vlan)).length;
  return `the line ${lines.join(' and ') || 'of all'} and ${count} rules for applications`;
};

/** Makes a missing field equal to one that is off: some writers leave it out. */
const orNo = (value: unknown) => (value === undefined || value === '' || `${value}` === 'false' ? 'no' : value);

export const rules: Record<string, Rule> = {
  'Each LAN port of the gateway is without a tag in exactly one VLAN': ({ now }) =>
    now.lanPorts
      .filter(({ vlans }) => vlans.length !== 1)
      .map(({ name, vlans }) => `${name} is in ${vlans.length ? `VLANs ${vlans.join(' and ')}` : 'none'}`),

  "Each Wi-Fi's VLAN gives out addresses": ({ now }) =>
    now.wifis
      .filter(
        ({ vlan }) => now.vlans.length && !now.vlans.some((otherVlan) => otherVlan.vlan === vlan && otherVlan.first),
      )
      .map(({ name, vlan }) => `VLAN ${vlan} of ${name} gives none`),

  "Switches let each Wi-Fi's VLAN through to the access points": ({ now, wishes }) =>
    now.wifis.flatMap(({ name, vlan }) => {
      if (vlan === 1 || wishes.warned.has(name)) return [];
      const shut = now.ways.flatMap(({ passages }) => passages.filter(({ passes }) => !passes(vlan)));
      return [...new Set(shut.map(({ port }) => `${port} keeps back VLAN ${vlan} of ${name}`))];
    }),

  'No two VLANs share addresses': ({ now }) => {
    const allVlans = now.vlans.filter(({ address }) => address);
    return allVlans.flatMap((vlan, index) =>
      allVlans
        .slice(index + 1)
        .filter((otherVlan) => otherVlan.vlan !== vlan.vlan && overlap(vlan, otherVlan))
        .map((otherVlan) => `VLANs ${vlan.vlan} and ${otherVlan.vlan} both have ${vlan.address}`),
    );
  },

  'A limit that the user has set holds': ({ now, wishes }) =>
    [...wishes.limits].flatMap(([name, [down, up, isSure]]) => {
      const ownVlan = vlanOf(now, name);
      if (!ownVlan?.first || !wishes.isLimiting) return [];
      if (!now.isLimiting) return [`${name} has a limit, but limits are off`];
      const holds = now.limits.some(
        (limit) =>
          limit.isShare === !isSure &&
          limit.down === down * 1000 &&
          limit.up === up * 1000 &&
          isWithin(ownVlan.first, limit.first, limit.last) &&
          isWithin(ownVlan.last, limit.first, limit.last),
      );
      const found = now.limits.map((limit) => `${limit.down / 1000}/${limit.up / 1000} for ${range(limit)}`);
      return holds
        ? []
        : [`${name} (${range(ownVlan)}) should have ${down}/${up} Mbps; there is ${found.join(', ') || 'none'}`];
    }),

  'Limits stay off until he sets one, or switches them on': ({ now, wishes }) =>
    now.isLimiting && !wishes.isLimiting ? ['limits are on'] : [],

  'Nobody has a limit that was not meant for him': ({ now, wishes }) =>
    now.limits.flatMap((limit) => {
      const meant = [...wishes.limits.keys(), ...wishes.sharing].map((name) => vlanOf(now, name)?.vlan);
      const hit = now.vlans.filter(({ first, last, vlan }) => {
        const isHit = first && (isWithin(first, limit.first, limit.last) || isWithin(limit.first, first, last));
        return isHit && !meant.includes(vlan);
      });
      return hit.map(({ vlan, name }) => `VLAN ${vlan} (${name}) has ${limit.down / 1000}/${limit.up / 1000} Mbps`);
    }),

  'Guests reach no other network': ({ now }) =>
    now.wifis
      .filter(({ isGuests, vlan }) => isGuests && vlan !== 1 && !now.closed.includes(vlan))
      .map(({ name, vlan }) => `VLAN ${vlan} of ${name} is open`),

  'Whoever is not with guests reaches the other networks': ({ now }) => {
    const theirs = now.wifis.filter(({ isGuests }) => isGuests).map(({ vlan }) => vlan);
    return now.closed.flatMap((vlan) => {
      const shutIn = now.wifis.filter((wifi) => wifi.vlan === vlan).map(({ name }) => name);
      const cables = now.vlans.filter((otherVlan) => otherVlan.vlan === vlan).flatMap((otherVlan) => otherVlan.cables);
      return theirs.includes(vlan) || !(shutIn.length + cables.length)
        ? []
        : [`VLAN ${vlan} is closed, with ${[...shutIn, ...cables].join(', ')}`];
    });
  },

  'Access points pass on no VLAN that is gone': ({ now }) =>
    now.passedOn.filter((one) => !now.vlans.some(({ vlan }) => vlan === one)).map((vlan) => `there is no VLAN ${vlan}`),

  'What nobody has touched stays': ({ now, before, action }) => {
    const isMeant = (name: string) => action.about.includes(name);
    const wifis = before.wifis.flatMap((oldWifi) => {
      const isTouched = isMeant(oldWifi.name);
      const name = action.renamed?.[oldWifi.name] ?? oldWifi.name;
      const newWifi = now.wifis.find((wifi) => wifi.name === name);
      if (!newWifi) return isTouched ? [] : [`the Wi-Fi ${oldWifi.name} is gone`];
      // The other settings of an edited Wi-Fi have to stay, too.
      const [oldFields, newFields] = [oldWifi, newWifi].map(({ settings, ...rest }) => ({
        ...(!action.isRemade && settings),
        ...(!isTouched && rest),
      }));
      return Object.entries((!action.isThorough && oldFields) || {}).flatMap(([field, value]) => {
        const newValue = (newFields as Record<string, unknown>)[field];
        const isSame = JSON.stringify(orNo(newValue)) === JSON.stringify(orNo(value));
        return isSame ? [] : [`the Wi-Fi ${oldWifi.name} has the ${field} ${newValue} instead of ${value}`];
      });
    });
    const vlans = before.vlans.flatMap((oldVlan) => {
      const wifiNames = before.wifis.filter(({ vlan }) => vlan === oldVlan.vlan).map(({ name }) => name);
      const hasCables = oldVlan.cables.length > 0 && !isMeant(asCables(oldVlan.name));
      const otherNetworks = [
        ...wifiNames.filter((name) => !isMeant(name)),
        ...(hasCables ? [asCables(oldVlan.name)] : []),
      ].join(', ');
      if (!otherNetworks) return [];
      const newVlan = now.vlans.find(({ vlan }) => vlan === oldVlan.vlan);
      if (!newVlan) return [`VLAN ${oldVlan.vlan} of ${otherNetworks} is gone`];
      const isMoved = newVlan.address !== oldVlan.address || range(newVlan) !== range(oldVlan);
      const isTold = [...(action.moves ?? []), ...(action.resizes ?? [])].includes(oldVlan.vlan);
      const isGiven = (port: string) => isMeant(port) || (action.takesPorts && !now.free.includes(port));
      const lostPorts = hasCables
        ? oldVlan.cables.filter((port) => !newVlan.cables.includes(port) && !isGiven(port))
        : [];
      return [
        ...(isMoved && !isTold
          ? [`VLAN ${oldVlan.vlan} of ${otherNetworks} has ${range(newVlan)} instead of ${range(oldVlan)}`]
          : []),
        ...(lostPorts.length ? [`VLAN ${oldVlan.vlan} of ${otherNetworks} has lost ${lostPorts.join(', ')}`] : []),
      ];
    });
    const guards = Object.entries(before.guards).flatMap(([name, oldVlan]) =>
      isMeant(name) || now.guards[name] === oldVlan
        ? []
        : [`${name} watches over ${now.guards[name]} instead of ${oldVlan}`],
    );
    const isMade = now.purpose === (action.purpose ?? before.purpose);
    return [
      ...wifis,
      ...vlans,
      ...guards,
      ...(isMade ? [] : [`the project is for ${now.purpose}, not ${before.purpose}`]),
    ];
  },

  'Who has the old again has all of it': ({ now, before, action }) => {
    const comparable = (state: NetworkState): NetworkState => ({
      ...state,
      // Once a switch has had ports for a wired network, it goes on managing its VLANs.
      free: [],
      // A VLAN without cables takes the name of its Wi-Fi each time that is saved.
      vlans: state.vlans.map((vlan) => (vlan.cables.length ? vlan : { ...vlan, name: '' })),
      wifis: state.wifis.map((wifi) => (action.isRemade ? { ...wifi, settings: {} } : wifi)),
    });
    return action.isBack ? differencesOf(comparable(before), comparable(now)) : [];
  },

  'Who gets more addresses keeps those that he has': ({ now, before, action }) =>
    (action.resizes ?? []).flatMap((vlan) => {
      const [was, is] = [before, now].map(({ vlans }) => vlans.find((otherVlan) => otherVlan.vlan === vlan));
      return was?.first === is?.first ? [] : [`VLAN ${vlan} begins at ${is?.first} instead of ${was?.first}`];
    }),

  'A new Wi-Fi is for everybody': ({ now, before, action }) => {
    const known = [...before.wifis.map(({ name }) => name), ...Object.values(action.renamed ?? {})];
    return now.wifis.flatMap(({ name, listed }) => (listed && !known.includes(name) ? [`${name}: ${listed}`] : []));
  },

  'A new Wi-Fi has no login page and no poster': ({ now, before, action }) => {
    const known = [...before.wifis.map(({ name }) => name), ...Object.values(action.renamed ?? {})];
    // The guests' Wi-Fi keeps its page and poster.
    return now.wifis.flatMap(({ name, page, hasPoster, isGuests }) =>
      (page || hasPoster) && !isGuests && !known.includes(name)
        ? [`${name} has ${page ? `the page of ${page}` : 'a poster'}`]
        : [],
    );
  },

  'A login page knows its Wi-Fi by its name': ({ now }) =>
    now.wifis.flatMap(({ name, page }) => (page && page !== name ? [`${name} has the page of ${page}`] : [])),

  'What goes by the addresses of a network follows them': ({ now, before }) => {
    const moved = before.vlans.flatMap((was) => {
      const is = now.vlans.find(({ vlan }) => vlan === was.vlan);
      return is && !overlap(was, is) ? [was] : [];
    });
    const isLeft = (ip: string) =>
      moved.some((was) => isIn(ip, was)) && !now.vlans.some((vlan) => isIn(ip, vlan)) ? [ip] : [];
    return [
      ...now.routed.flatMap(({ ip }) => isLeft(ip)).map((ip) => `the Internet line of ${ip}`),
      ...now.blocked.flatMap(({ first }) => isLeft(first)).map((ip) => `blocked applications of ${ip}`),
    ];
  },

  'A Wi-Fi keeps its Internet line and what is blocked for it': ({ now, before, action }) =>
    before.wifis.flatMap(({ name: oldVlan }) => {
      const name = action.renamed?.[oldVlan] ?? oldVlan;
      const [old, own] = [ruledAlone(before, oldVlan), ruledAlone(now, name)];
      const isSame = !old || !own || action.isRuling || old === own;
      return isSame ? [] : [`${name} has ${own}, and had ${old}`];
    }),

  'Whoever has an Internet line of his own has one that is there': ({ now }) =>
    now.routed
      .filter(({ line }) => Number(line.replace(/\D/g, '')) >= now.lines)
      .map(({ ip, line }) => `${ip} goes out by ${line}`),

  'Whoever is kept off the Internet can be let in again': ({ now }) =>
    now.isStrict && !now.ranges
      ? ['only bound clients are let in, and no page says so without a range of addresses']
      : [],

  'What a form has taken is done': ({ message }) => (message ? [`he reads: ${message}`] : []),

  'Forms show what the devices do': ({ now, shown }) =>
    shown.flatMap(({ name, vlan, limit, ports }) => {
      const ownVlan = limit ? vlanOf(now, name) : now.vlans.find((otherVlan) => otherVlan.vlan === vlan);
      if (ownVlan?.vlan !== vlan) return [`${name} shows VLAN ${vlan}, and has ${ownVlan?.vlan ?? 'none'}`];
      if (!limit) {
        const [listed, real] = [ports ?? [], ownVlan.cables].map((all) => [...all].sort().join(', ') || 'no port');
        return listed === real ? [] : [`${name} shows ${listed}, and has ${real}`];
      }
      const real = ownVlan?.first
        ? now.limits.find(
            (otherLimit) =>
              now.isLimiting && otherLimit.isShare && isWithin(ownVlan.first, otherLimit.first, otherLimit.last),
          )
        : undefined;
      const says = limit === 'none' ? 'no limit' : limit.join('/');
      const does = real ? `${real.down / 1000}/${real.up / 1000}` : 'no limit';
      return says === does ? [] : [`${name} shows ${says}, and has ${does}`];
    }),
};
