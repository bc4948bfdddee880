import { Unanswered } from '#/core/accepted';
import { reasonOf } from '#/core/reasonOf';
import { I18n } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { takeAll } from './asking';
import { wifiLimitSteps } from './limits';
import { isolateAlong } from './reach';

/** `former`: the VLANs that it may have had before. Without a `vlan` it is deleted. */
export type MovedWifi = { name: string; isGuests: boolean; former: string[]; vlan?: string };

/**
 * What holds for a Wi-Fi in its VLAN, when another tool than the project's page has moved or deleted it: its speed limit goes along, or
 * ends, and guests stay out of the other networks. Whoever gets the VLAN next would have both.
 */
export const takeWifiAlong = async (network: NetworkRecord, { name, isGuests, former, vlan }: MovedWifi) => {
  /** The Wi-Fi itself is saved, unless nobody knows. */
  const orSay = (key: string) => (error: Error) => {
    if (!vlan || error instanceof Unanswered) throw error;
    throw new Error(sentences(I18n.t(`EditNetInfo.${key}`), reasonOf(error)));
  };
  if (isGuests) {
    if (vlan) await isolateAlong(network, vlan, vlan).catch(orSay('notApart'));
    for (const one of former) if (one !== vlan) await isolateAlong(network, one, vlan ?? '1');
  }
  await takeAll(wifiLimitSteps(network, name, former, vlan)).catch(orSay('limitStays'));
};
