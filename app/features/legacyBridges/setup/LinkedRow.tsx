import type { ReactNode } from 'react';
import { Row } from '#/components/screen/Row';
import { I18n } from '#/core/text/I18n';
import { nbDbGetDevice } from '../projects/nbDb';
import { bridgeName, type Peer } from '../projects/oneBridge';

const ends: Record<string, string> = { AP: 'videoSide', CPE: 'cameraEnd' };

type Props = { peer: Peer; deviceType?: string; right?: ReactNode };

/** A bridge that another one is linked with. They are of one model, which it doesn't tell itself. */
export function LinkedRow({ peer, deviceType, right }: Props) {
  const { mac, role } = peer;
  const end = ends[role.toUpperCase()];
  return (
    <Row
      icon="bridge"
      title={bridgeName(nbDbGetDevice(null, null, mac) ?? { ...peer, deviceType })}
      note={end ? `${I18n.t(`netBridgeMng.${end}`)} (${role})` : role}
      right={right}
    />
  );
}
