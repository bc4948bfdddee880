/*
 * Edits one entry in a copy of the LAN's Wi-Fi list, then gives the whole wireless configuration
 * to `setWireless`.
 */
import { demandWriting, lanOfNetwork, networkOf } from '../cloudWorld';
import { setWireless } from '../device/config';
import { Refusal, route } from '../routes';
import type { SsidEntry } from '../world';
import { SSID_ID_OFFSET } from './networks';

/** Changes a single Wi-Fi of a network. */
route('POST', '/networks/:groupId/wifi/:ssidId', (request) => {
  const network = demandWriting(request, networkOf(request, request.params.groupId));
  const lan = lanOfNetwork(request.world, network.lnid);
  // A deep copy keeps the stored list unchanged until `setWireless` gets the new one.
  const ssidList: SsidEntry[] = structuredClone(lan?.documents.wireless?.ssidList ?? []);
  // The path holds the `wlanId` plus an offset, as text.
  const ssid = ssidList.find(({ wlanId }) => `${SSID_ID_OFFSET + Number(wlanId)}` === request.params.ssidId);
  if (!lan || !ssid) throw new Refusal(4004, 'The Wi-Fi does not exist');
  const { ssidName, password, encryptionMode, isHidden, bansSelectEnable } = request.body;
  Object.assign(ssid, { ssidName, password, encryptionMode });
  // The configuration keeps these flags as the texts 'true' and 'false'.
  Object.assign(ssid, { ishidden: `${isHidden}`, bandSelectEnable: `${bansSelectEnable}` });
  setWireless(request.world, lan, { ...lan.documents.wireless, ssidList });
  return {};
});
