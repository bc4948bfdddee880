import type { PortState } from '#/components/picture/drawing';
import { type PortSign, portSigns } from '#/components/switch/portSigns';
import { isLinked } from '#/model/switch/portState';
import type { MapPort } from './portMapApi';

type ListedFace = { state: PortState; fibre: boolean; marks: PortSign[]; text: string };

const isSlow = ({ speed }: MapPort) => speed === '100M' || speed === '10M';

/**
 * Returns how a port that the cloud lists is drawn: its state, whether it is a fibre port, signs such as that of the
 * uplink, and the key of a text for its state.
 */
export const portFaceOf = (port: MapPort): ListedFace => {
  const { enable, isUplink, poeStatus, status } = port;
  // A port without this field counts as blocked, too.
  const isBlocked = port.isBlock !== 'FALSE';
  const fibre = port.mediumType === 'Fiber';
  // A fibre port counts as slow only if it is the uplink.
  const linkState = isSlow(port) && !fibre ? 'slow' : 'fast';
  const powerMarks = poeStatus === 'On' && !fibre ? [portSigns.normal] : [];
  const face = (state: PortState, text: string, marks: PortSign[] = []) => ({ state, fibre, marks, text });

  if (enable !== 'true') return face('off', 'switch.portOff', powerMarks);
  if (isUplink === 'true' && isLinked(port)) {
    return face(isSlow(port) ? 'slow' : 'fast', 'switch.portLinked', [portSigns.arrowtop]);
  }
  if (isBlocked) return face('fault', 'switch.block', [portSigns.prohibit]);
  if (status === 'Down') return face('free', 'switch.portFree');
  if (isLinked(port)) return face(linkState, 'switch.portLinked', powerMarks);
  return face('fault', 'devDetail.needsAttention');
};
