import { useState } from 'react';
import { Tabs } from '#/components/screen/Tabs';
import { clientName } from '#/core/helpers/staInfo';
import type { AclStaInfo } from '#/model/clients/aclClients';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { ChildCard } from '../guard/ChildCard';

type Props = { network: NetworkRecord; clients: AclStaInfo[]; onOpen: (client: AclStaInfo) => void };

/**
 * Shows what a child's device may do now, and lets the user pause its Internet. A press on its name calls `onOpen`. Tabs
 * lead to the other children's devices.
 */
export function ChildGuard({ network, clients, onOpen }: Props) {
  const [chosenMac, chooseMac] = useState(clients[0]?.mac);
  const client = clients.find(({ mac }) => mac === chosenMac) ?? clients[0];
  if (!client) return null;
  return (
    <>
      {clients.length > 1 ? (
        <Tabs
          tabs={clients.map((otherClient) => ({ value: otherClient.mac, label: clientName(otherClient) }))}
          value={client.mac}
          onChange={chooseMac}
        />
      ) : null}
      <ChildCard key={client.mac} network={network} client={client} onOpen={() => onOpen(client)} />
    </>
  );
}
