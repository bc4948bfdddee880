import { useState } from 'react';
import { Tabs } from '#/components/screen/Tabs';
import { clientName } from '#/core/helpers/staInfo';
import type { AclStaInfo } from '#/model/clients/aclClients';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { ChildCard } from '../guard/ChildCard';

type Props = { network: NetworkRecord; guarded: AclStaInfo[] };

/** Takes the children's devices off the Internet, or lets them on again. */
export function ChildGuard({ network, guarded }: Props) {
  const [staChoiceMac, choose] = useState(guarded[0]?.mac);
  const client = guarded.find(({ mac }) => mac === staChoiceMac) ?? guarded[0];
  if (!client) return null;
  return (
    <>
      {guarded.length > 1 ? (
        <Tabs
          tabs={guarded.map((otherClient) => ({ value: otherClient.mac, label: clientName(otherClient) }))}
          value={client.mac}
          onChange={choose}
        />
      ) : null}
      <ChildCard key={client.mac} network={network} client={{ ...client, onlineInfo: undefined }} />
    </>
  );
}
