/*
 * Checks how speed limits, stored as rules for address ranges, keep up with the networks they
 * belong to. The first tests find, move and remove rules directly in a list. The later ones
 * describe a change by the subnets before and after it and by pairs of old and new businesses,
 * then compare the rules that `limitsAfter` leaves and the address moves that `movesOf` reports.
 * Their cases name only what differs from a common default change.
 */
import type { IpFlowPolicy } from '#/services/cloud/smartSceneFlow';
import { defaultWireItem } from '../config/sceneDefaults';
import { limitOf, withLimitMoved, withoutLimits } from './limitRules';
import { type LimitChange, limitsAfter, movesOf } from './limitsAfter';

const range = (ipStart: string, ipEnd: string) => ({ ipStart, ipEnd });
const within = (first: number, last: number, net = '192.168.30') => ({
  ...range(`${net}.${first}`, `${net}.${last}`),
  netMask: '255.255.255.0',
});

/**
 * Spans many subnets, so it must never count as the limit of one network, although it covers the
 * network's addresses.
 */
const all = range('192.168.0.1', '192.168.255.254');
/**
 * Lies inside the range of `own` but covers a single address, so it isn't the network's limit
 * either.
 */
const client = range('192.168.30.110', '192.168.30.110');
const own = range('192.168.30.100', '192.168.30.149');
const other = range('192.168.40.100', '192.168.40.149');
const rules = [all, client, own, other];

test.each([
  ['the same addresses', within(100, 149), own],
  ['more addresses', within(100, 254), own],
  ['another first address', within(90, 140), own],
  ['addresses that no rule covers', within(1, 80), undefined],
  ['no addresses', { ...range('', ''), netMask: '255.255.255.0' }, undefined],
])('the rule that limits a network with %s', (_, network, rule) => {
  // `toBe` asks for the very rule from the list, not for an equal copy.
  expect(limitOf(rules, network)).toBe(rule);
});

test('a limit follows its network and ends with it; the limits of other networks stay', () => {
  const [moved, toEnd] = [range('172.16.5.1', '172.16.5.80'), range('172.16.5.1', '172.16.5.254')];
  const to = { ...moved, netMask: '255.255.255.0' };
  // The moved rule keeps its place in the list, and the rule for the single client stays at its
  // old address.
  expect(withLimitMoved(rules, within(100, 149), to)).toEqual([all, client, moved, other]);
  // This rule ends at .254, beyond the network's .251. It therefore gets the new subnet up to .254
  // instead of ending with the new pool at .80.
  expect(withLimitMoved([range('192.168.30.2', '192.168.30.254')], within(2, 251), to)).toEqual([toEnd]);
  // Removal goes by subnet, not by overlap: 1 to 80 touches neither `client` nor `own`, yet both
  // go.
  expect(withoutLimits(rules, within(1, 80))).toEqual([all, other]);
  expect(limitOf([all, client], within(100, 149))).toBeUndefined();
});

describe('after a change', () => {
  const limit = (net: number, comment: string, maxAllDownRate = 512) =>
    ({ ...range(`192.168.${net}.100`, `192.168.${net}.149`), isEnable: true, comment, maxAllDownRate }) as IpFlowPolicy;
  // `isLimit` decides whether the form shows a limit; the rate beside it doesn't count as one.
  const none = { ...defaultWireItem.flowCfg, enable: true, isLimit: false, mode: 'share', upRate: '5' };
  // The stored rule has 512 while the form says 0. An unchanged form must leave the 512 alone, so
  // a rate is written only if it was edited.
  const slow = { ...none, isLimit: true, downRate: '0' };
  // 20 in the form becomes 20000 in the rule.
  const fast = { ...none, isLimit: true, downRate: '20' };
  const at = (...nets: number[]) => new Map(nets.map((net) => [net, within(100, 149, `192.168.${net}`)]));
  const guests = { name: 'Guests', vlan: 30, flowCfg: slow };
  const bar = { name: 'Bar', vlan: 40, flowCfg: none };

  type Case = [what: string, change: Partial<LimitChange>, left: string[]];
  const cases: Case[] = [
    ['a new password changes nothing', { pairs: [{ oldBusiness: guests, newBusiness: guests }] }, ['30 Guests 512']],
    [
      'the limit follows its Wi-Fi to another VLAN',
      { nextSubnets: at(1, 40, 45), pairs: [{ oldBusiness: guests, newBusiness: { ...guests, vlan: 45 } }] },
      ['45 Guests 512'],
    ],
    [
      'the limit follows its VLAN to the addresses that another Wi-Fi brings',
      {
        nextSubnets: at(1, 40).set(30, within(100, 149, '172.16.5')),
        pairs: [{ oldBusiness: bar, newBusiness: { ...bar, vlan: 30 } }],
      },
      ['5 Guests 512'],
    ],
    [
      'a Wi-Fi that stays in the VLAN keeps a copy',
      {
        nextSubnets: at(1, 30, 40, 45),
        pairs: [{ oldBusiness: guests, newBusiness: { ...guests, vlan: 45 } }],
        others: [{ ...bar, vlan: 30 }],
      },
      ['30 Bar 512', '45 Guests 512'],
    ],
    [
      'a wired network that stays keeps no copy, since its form shows no limit',
      {
        nextSubnets: at(1, 30, 40, 45),
        pairs: [{ oldBusiness: guests, newBusiness: { ...guests, vlan: 45 } }],
        others: [{ name: 'Tills', vlan: 30, isWired: true }],
      },
      ['45 Guests 512'],
    ],
    [
      'a limit with the name of a business belongs to the first Wi-Fi of the VLAN',
      {
        currentSubnets: at(1, 30, 40, 45),
        nextSubnets: at(1, 30, 40, 45),
        pairs: [
          {
            oldBusiness: { name: 'Harbor-Visitors', vlan: 30, wlanId: 2 },
            newBusiness: { name: 'Harbor-Visitors', vlan: 45 },
          },
        ],
        others: [{ name: 'Lounge', vlan: 30, wlanId: 3 }],
      },
      ['30 Lounge 512', '45 Harbor-Visitors 512'],
    ],
    [
      'a new rate',
      { pairs: [{ oldBusiness: guests, newBusiness: { ...guests, flowCfg: fast } }] },
      ['30 Guests 20000'],
    ],
    ['the limit is switched off', { pairs: [{ oldBusiness: guests, newBusiness: { ...guests, flowCfg: none } }] }, []],
    ['the Wi-Fi is deleted', { pairs: [{ oldBusiness: guests }] }, []],
    ['the VLAN is deleted', { nextSubnets: at(1, 40), pairs: [] }, []],
    [
      'while all limits are switched off, the form shows none, but the rule is kept',
      {
        pairs: [
          { oldBusiness: { ...guests, flowCfg: none }, newBusiness: { ...guests, name: 'Visitors', flowCfg: none } },
        ],
      },
      ['30 Visitors 512'],
    ],
  ];
  test.each(cases)('%s', (_, change, left) => {
    // `change` comes last so that a case can replace any default.
    const wanted = { currentSubnets: at(1, 30, 40), nextSubnets: at(1, 30, 40), pairs: [], others: [], ...change };
    // Before each change there is one rule, for the pool of VLAN 30. A second entry in a result is
    // therefore a copy made for a business that stays behind.
    const found = limitsAfter([limit(30, 'Guests')], wanted).map(
      ({ ipStart, comment, maxAllDownRate }) => `${ipStart.split('.')[2]} ${comment} ${maxAllDownRate}`,
    );
    expect(found).toEqual(left);
  });

  // Without `to` the business has no successor, which stands for its deletion.
  const from = (vlan: number, to?: number) => ({
    oldBusiness: { name: `${vlan}`, vlan },
    newBusiness: to ? { name: `${vlan}`, vlan: to } : undefined,
  });
  // An entry reads old subnet, new subnet. If VLANs 30 and 40 swap their subnets as well, the
  // business going from 30 to 40 still has 192.168.30, so nothing moves. "nobody" means that the
  // old addresses have no successor: a business that joins another doesn't hand its settings over
  // to it.
  const moves: [what: string, change: Partial<LimitChange>, left: string[]][] = [
    [
      'two businesses swap their VLANs and keep their addresses',
      {
        nextSubnets: at(1)
          .set(30, within(100, 149, '192.168.40'))
          .set(40, within(100, 149)),
        pairs: [from(30, 40), from(40, 30)],
      },
      [],
    ],
    [
      'two businesses swap their VLANs and their addresses',
      { pairs: [from(30, 40), from(40, 30)] },
      ['30 40', '40 30'],
    ],
    ['a business joins another one', { pairs: [from(30, 40)], others: [{ name: 'Bar', vlan: 40 }] }, ['30 nobody']],
    ['a business leaves another one', { pairs: [from(30, 40)], others: [{ name: 'Bar', vlan: 30 }] }, []],
    ['a business is deleted', { pairs: [from(30)] }, ['30 nobody']],
  ];
  test.each(moves)('settings by address follow: %s', (_, change, left) => {
    const wanted = { currentSubnets: at(1, 30, 40), nextSubnets: at(1, 30, 40), pairs: [], others: [], ...change };
    const netOf = (one?: { ipStart: string }) => one?.ipStart.split('.')[2] ?? 'nobody';
    expect(movesOf(wanted).map((move) => [move[0], move[1]].map(netOf).join(' '))).toEqual(left);
  });
});
