import { tell } from '#/components/overlay/tell';
import { Constant } from '#/core/constants/Constant';
import { CompareTwoObj } from '#/core/helpers/data';
import { ipToLong, longToIp } from '#/core/helpers/ipv4';
import { reasonOf } from '#/core/reasonOf';
import { I18n } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
import type { StoredPolicy } from '#/model/clients/appPolicies';
import { besideScene } from '#/model/scene/config/untilSettled';
import type { NetworkAddresses } from '#/model/scene/needs/limits';
import { blockedAlong, readBlocked, routesAlong } from '#/model/scene/smart/addressesAlong';
import { takeAll } from '#/model/scene/smart/asking';
import { limitsAlong } from '#/model/scene/smart/limits';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { LanEntry } from '#/services/device/wanLan';
import { saveGateway } from './gatewayConfig';
import { type LanForm, withLan } from './lanForm';

type Place = { network: NetworkRecord; fromNimbo: boolean };

type Lan = NetworkAddresses;

const lanOf = ({ ipaddr = '', netmask = '', ipstart = '', limit }: LanEntry = {}): Lan => ({
  address: ipaddr,
  netMask: netmask,
  ipStart: ipstart,
  ipEnd: longToIp(ipToLong(ipstart) + Number(limit || 1) - 1),
});

/** What was set up by the LAN's addresses: the applications that are blocked, its speed limit, its way to the Internet. */
const follow = async ({ network, fromNimbo }: Place, policies: StoredPolicy[], from: Lan, to: Lan) => {
  await blockedAlong(network, fromNimbo, policies, from, to);
  if (!network.nimboGroupId) return;
  await besideScene(network, true, async () => {
    await takeAll(limitsAlong(network, from, to));
    await routesAlong(network, from, to);
  });
};

/** Where a form has found the LAN, for as long as it lasts. */
export type FormerLans = Lan[];

/** The new address of the gateway, if it gets one. */
export const newAddress = (form: LanForm, before: LanForm) =>
  form.ip === before.ip && form.mask === before.mask ? undefined : form.ip;

/** Changes the gateway's LAN, and what goes by its addresses follows. */
export const saveLan = async (place: Place, form: LanForm, before: LanForm, former: FormerLans): Promise<void> => {
  const { network, fromNimbo } = place;
  const movesTo = newAddress(form, before);
  const policies = movesTo ? await readBlocked(network, fromNimbo) : [];
  let now = lanOf();
  const edit = (ports: Parameters<typeof withLan>[0]) => {
    const found = lanOf(ports.lan?.[0]);
    if (!former.some((one) => CompareTwoObj(one, found))) former.push(found);
    withLan(ports, form, before);
    now = lanOf(ports.lan?.[0]);
  };
  await saveGateway(place, { network: edit }, movesTo);
  if (!Constant.isVanloApp()) return;
  try {
    for (const from of former) if (!CompareTwoObj(from, now)) await follow(place, policies, from, now);
  } catch (error) {
    const text = I18n.t('createNet.leftBehind');
    if (fromNimbo) throw new Error(sentences(text, reasonOf(error)));
    // On site the phone may have no Internet.
    tell('common.notice', text);
  }
};
