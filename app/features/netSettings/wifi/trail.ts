import { commonDelay } from '#/core/helpers/time';
import type { Silence } from '#/model/scene/smart/addressesAlong';
import { readUsers, type Users } from '#/model/scene/smart/limits';
import { takeWifiAlong } from '#/model/scene/smart/wifiAlong';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { Ssid } from '#/services/device/wireless';

/**
 * What a form edits, unless it is a new SSID; how that was before each write, which tells whether an earlier try has arrived; and who was
 * where then: the cloud forgets a VLAN that nobody is in any more.
 */
export type Trail = { ssid?: Ssid; been?: Ssid[]; users?: Users; silence?: Silence };

export const beenOf = ({ ssid, been = ssid ? [ssid] : [] }: Trail): Ssid[] => been;

/** On site there may be no Internet, in milliseconds. */
const PATIENCE = 5000;

export const vlanOf = ({ vlanId }: Partial<Ssid>): string => `${vlanId || 1}`;

/** Before a write. `next`: what is written over the SSID; nothing when it is deleted. */
export const leaveTrail = async (
  network: NetworkRecord,
  fromNimbo: boolean,
  trail: Trail,
  now: Ssid,
  next?: Partial<Ssid>,
) => {
  trail.been = [...(trail.been ?? []), now];
  trail.silence ??= {};
  const [vlan, to] = [vlanOf(now), next && vlanOf({ ...now, ...next })];
  const isLeaving = vlan !== '1' && (vlan !== to || !!trail.users);
  if (!network.nimboGroupId || !isLeaving) return;
  const reading = readUsers(network).catch(() => undefined);
  const users = await (fromNimbo ? reading : Promise.race([reading, commonDelay(PATIENCE)]));
  if (!users) return;
  trail.users = { ...users, addresses: new Map([...(trail.users?.addresses ?? []), ...users.addresses]) };
};

/** What holds in its VLAN follows an SSID; without `now` it is deleted. */
export const followTrail = async (
  network: NetworkRecord,
  trail: Trail,
  areGuests: (ssid: Ssid) => boolean,
  now?: Ssid,
) => {
  const been = beenOf(trail);
  const vlan = now && vlanOf(now);
  const isGuests = !!now && areGuests(now);
  const all = now ? [...been, now] : been;
  const followed = {
    names: all.map(({ ssidName }) => ssidName),
    isGuests,
    noGuestsIn: been.filter(areGuests).flatMap((one) => (isGuests && vlanOf(one) === vlan ? [] : vlanOf(one))),
    former: been.map(vlanOf).filter((one) => trail.ssid || one !== vlan),
    vlan,
    wlanId: Number(all.at(-1)?.wlanId) || undefined,
  };
  await takeWifiAlong(network, followed, trail);
};
