import { Unanswered } from '#/core/accepted';
import type { Step } from '#/core/goOn';
import { reasonOf } from '#/core/reasonOf';
import { I18n } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { isDefaultVlan } from '../config/cloudVlans';
import { addressSteps, type Silence } from './addressesAlong';
import { takeAll } from './asking';
import { type MovedWifi, readUsers, type Users, wifiChange, wifiLimitSteps } from './limits';
import { passingOn } from './memberPorts';
import { isolateAlong } from './reach';

/** `noGuestsIn`: VLANs that guests have left, or in which they don't get it after all. */
export type FollowedWifi = MovedWifi & { isGuests: boolean; noGuestsIn?: string[] };

/**
 * Switches on the way to the access points may not know the VLAN of a Wi-Fi: another tool may have moved it there, too. `isNew`: they
 * have to. Whoever only changes its password isn't kept from that by a switch that can't be read.
 */
export const lettingThrough = (network: NetworkRecord, ssid: string, vlan: string, isNew: boolean): Step => ({
  run: async () => {
    const refuse = (error: unknown) => {
      if (error instanceof Unanswered) throw error;
      console.log('the switches do not pass on', ssid, error);
      throw new Error(I18n.t('NetSceneSmart.notPassedOn', { ssid }));
    };
    const steps = await passingOn(network, { vlan: Number(vlan) }).catch((error) => (isNew ? refuse(error) : []));
    await takeAll(steps).catch(refuse);
  },
});

/**
 * What a Wi-Fi needs in its VLAN, when another tool than the project's page has saved or deleted it: guests stay out of the other
 * networks, switches let the VLAN through to the access points, and its speed limit and what else goes by its addresses go
 * along, or end. Whoever gets the VLAN next would have them. `users`: who was where before it was first written; the cloud forgets a
 * VLAN that nobody is in any more.
 */
export const takeWifiAlong = async (
  network: NetworkRecord,
  { isGuests, noGuestsIn = [], ...moved }: FollowedWifi,
  { users: before, silence }: { users?: Users; silence?: Silence } = {},
) => {
  const { names, former, vlan } = moved;
  /** The Wi-Fi itself is saved, unless nobody knows. */
  const orSay =
    (key: string) =>
    (error: Error): never => {
      if (!vlan || error instanceof Unanswered) throw error;
      throw new Error(sentences(I18n.t(key), reasonOf(error)));
    };
  const isMoved = !former.length || former.some((one) => one !== vlan);
  if (isGuests && vlan) await isolateAlong(network, vlan, vlan).catch(orSay('EditNetInfo.notApart'));
  for (const one of new Set(noGuestsIn)) await isolateAlong(network, one, '1');
  const follow = async () => {
    const users = await readUsers(network, before);
    await takeAll(wifiLimitSteps(network, users, moved));
    return addressSteps(network, wifiChange(users, moved), silence);
  };
  const hasToFollow = isMoved || new Set(names).size > 1;
  const following = hasToFollow ? follow().catch(orSay('EditNetInfo.limitStays')).then(takeAll) : undefined;
  const fault: unknown = await following?.catch((error) => error);
  // Whatever has become of that, its clients need the way.
  if (vlan && !isDefaultVlan(Number(vlan))) await lettingThrough(network, names.at(-1) ?? '', vlan, isMoved).run();
  if (fault) throw fault;
};
