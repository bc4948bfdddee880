import { Unanswered } from '#/core/accepted';
import { reasonOf } from '#/core/reasonOf';
import { I18n } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { isDefaultVlan } from '../config/cloudVlans';
import { takeAll } from './asking';
import { wifiLimitSteps } from './limits';
import { passingOn } from './memberPorts';
import { isolateAlong } from './reach';

/**
 * `names` and `former`: the names and the VLANs that it may have had, the last name now; a new one had no VLAN. Without a
 * `vlan` it is deleted.
 */
export type MovedWifi = { names: string[]; isGuests: boolean; former: string[]; vlan?: string };

/**
 * What a Wi-Fi needs in its VLAN, when another tool than the project's page has moved, renamed or deleted it: guests stay out of the
 * other networks, switches let the VLAN through to the access points, and its speed limit goes along, or ends. Whoever gets the VLAN
 * next would have it.
 */
export const takeWifiAlong = async (network: NetworkRecord, { names, isGuests, former, vlan }: MovedWifi) => {
  /** The Wi-Fi itself is saved, unless nobody knows. */
  const orSay = (key: string) => (error: Error) => {
    if (!vlan || error instanceof Unanswered) throw error;
    throw new Error(sentences(I18n.t(key, { ssid: names.at(-1) }), reasonOf(error)));
  };
  if (isGuests) {
    if (vlan) await isolateAlong(network, vlan, vlan).catch(orSay('EditNetInfo.notApart'));
    for (const one of former) if (one !== vlan) await isolateAlong(network, one, vlan ?? '1');
  }
  await takeAll(wifiLimitSteps(network, names, former, vlan)).catch(orSay('EditNetInfo.limitStays'));
  const isMoved = !former.length || former.some((one) => one !== vlan);
  if (vlan && isMoved && !isDefaultVlan(Number(vlan))) {
    await takeAll(passingOn(network, { vlan: Number(vlan) })).catch(orSay('NetSceneSmart.notPassedOn'));
  }
};
