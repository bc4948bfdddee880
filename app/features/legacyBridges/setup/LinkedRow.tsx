import type { ReactNode } from 'react';
import { Row } from '#/components/screen/Row';
import { nbDbGetDevice } from '../projects/nbDb';
import { bridgeName, endName, type Peer } from '../projects/oneBridge';

type Props = { peer: Peer; deviceType?: string; right?: ReactNode };

/** A bridge that another one is linked with. They are of one model, which it doesn't tell itself. */
export function LinkedRow({ peer, deviceType, right }: Props) {
  const { mac, role } = peer;
  return (
    <Row
      icon="bridge"
      title={bridgeName(nbDbGetDevice(null, null, mac) ?? { ...peer, deviceType })}
      note={endName(role)}
      right={right}
    />
  );
}
