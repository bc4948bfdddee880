/*
 * Reads a bridge's role and its links in one session, and drops entries whose MAC or role is empty
 * or 'NA'.
 */
import { nbGetWdsList } from '#/services/device/bridges/bridgeLists';
import { getNetBrideRole } from '../projects/olderBridge';
import type { Peer } from '../projects/oneBridge';

const isKnown = (text: string | undefined) => !!text && text !== 'NA';

/** Reads a bridge's role and the bridges that it is linked with. */
export const readLinks = async (weburl: string, sid: string): Promise<{ role: string; peers: Peer[] }> => {
  const role = await getNetBrideRole(weburl, sid);
  const { list = [] }: { list?: Peer[] } = (await nbGetWdsList(weburl, sid, null, true)) ?? {};
  const peers = list.filter((peer) => isKnown(peer.mac) && isKnown(peer.role));
  // Records are looked up by MAC, and readLabel writes those in capitals too.
  return { role, peers: peers.map((peer) => ({ ...peer, mac: peer.mac.toUpperCase() })) };
};
