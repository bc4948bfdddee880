import { useState } from 'react';
import { Text, View } from 'react-native';
import { whenVisible } from '#/components/kit/whenVisible';
import { Card } from '#/components/screen/Card';
import { Tabs } from '#/components/screen/Tabs';
import { type } from '#/components/theme';
import { clientName } from '#/core/helpers/staInfo';
import { I18n } from '#/core/text/I18n';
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
  const [height, setHeight] = useState(0);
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
      <View onLayout={whenVisible((layout) => setHeight(layout.height))}>
        {client.isConfigAcl ? (
          <ChildCard key={client.mac} network={network} client={client} onOpen={() => onOpen(client)} />
        ) : (
          // As high as the card before, so that nothing below moves.
          <Card title={clientName(client)} style={{ minHeight: height }}>
            <Text style={type.note}>{I18n.t('guardKid.notGuarded')}</Text>
          </Card>
        )}
      </View>
    </>
  );
}
