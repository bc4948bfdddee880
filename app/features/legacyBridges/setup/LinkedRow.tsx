import type { ReactNode } from 'react';
import { Row } from '#/components/screen/Row';
import { nbDbGetDevice } from '../projects/nbDb';
import { bridgeName, endName, type Peer } from '../projects/oneBridge';

type Props = { peer: Peer; deviceType?: string; right?: ReactNode };

/** A linked bridge. It doesn't tell its model, which is that of the other one. */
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
