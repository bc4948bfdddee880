import { useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { askName } from '#/components/overlay/askName';
import { Notice } from '#/components/screen/Notice';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { useWrite } from '#/core/changes/useWrite';
import { bytesText } from '#/core/helpers/data';
import { macText, sameMac } from '#/core/helpers/mac';
import { transformStaInfo } from '#/core/helpers/staInfo';
import { toast } from '#/core/helpers/toast';
import type { ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { isWireless, LinkStrip, signalOf } from '#/features/clients';
import type { AclStaInfo } from '#/model/clients/aclClients';
import { checkClientName } from '#/model/clients/renameClient';
import { clientsKey } from '#/model/readKeys';
import { renameGuarded } from '../../guard/changeGuard';
import { showName, useGuarded } from '../../guard/useGuarded';
import { isLookOnly, LookOnly } from '../../shared/LookOnly';
import { BlockSwitch } from './BlockSwitch';
import { GuardRow } from './GuardRow';

const connectionOf = ({ clientType, band }: AclStaInfo, isOnCable: boolean) =>
  clientType === 'wire' || isOnCable ? I18n.t('homeDeviceInfo.cable') : (band ?? '');

/**
 * Shows a client of the home: its connection and details. The user can rename it and limit it as a child's device.
 * While it is on the Wi-Fi, he can also block it.
 */
export default function HomeStaInfo({ route }: ScreenProps<'HomeStaInfo'>) {
  const t = I18n.t;
  const { item, network, fromNimbo = true } = route.params;
  const [openedClient, setOpenedClient] = useState(item);
  const { staList } = useGuarded(network).data ?? {};
  // Clients that are offline and not guarded are in no list.
  const absentClient = { isConfigAcl: false, guardInfo: undefined, onlineStatus: 'OFF' };
  const currentFields = staList && (staList.find(({ mac }) => sameMac(mac, item.mac)) ?? absentClient);
  const client: AclStaInfo = { ...openedClient, ...currentFields };
  const shownClient = transformStaInfo(client, fromNimbo);
  const name = client.alias || shownClient.aliasNameShow;

  const saveName = useWrite(
    async (alias: string) => {
      await renameGuarded(network, client, alias);
      showName(network, client.mac, alias);
      setOpenedClient({ ...openedClient, alias });
    },
    clientsKey(network),
    () => toast.success(t('netInfo.updateTerminalNameSuccess')),
  );
  useHeader({
    title: name,
    subtitle: network.networkName,
    right: {
      label: t('homeDeviceInfo.editName'),
      icon: 'pencil',
      disabled: saveName.isBusy || isLookOnly(network),
      onPress: () =>
        askName({
          title: t('homeDeviceInfo.editName'),
          id: client.mac,
          name,
          check: checkClientName,
          onConfirm: saveName.run,
        }),
    },
  });

  const isOffline = client.onlineStatus === 'OFF';
  const isOnAir = isWireless(shownClient);
  const traffic = Number(client.flowDown);
  const facts: (readonly [key: string, value: string | undefined])[] = [
    ['homeDeviceInfo.logo', client.manufacture || client.manufactureEn],
    ['netInfo.connType', connectionOf(client, shownClient.staType === 'wire')],
    ['Wi-Fi', client.ssid],
    ['homeDeviceInfo.traffic', traffic ? bytesText(traffic) : undefined],
    ['homeDeviceInfo.ipMsg', shownClient.ipT],
    ['netInfo.macAddr', macText(shownClient.mac)],
  ];
  return (
    <Screen>
      <LookOnly network={network} />
      {isOffline || !client.sn ? (
        <Notice tone="primary" text={t('homeDeviceInfo.offline')} />
      ) : (
        <LinkStrip
          {...{ client, name, network, fromNimbo }}
          signal={isOnAir ? signalOf(shownClient.rssi) : undefined}
          namesSignal
        />
      )}
      <GuardRow {...{ network, fromNimbo, client }} />
      {isOnAir ? <BlockSwitch network={network} client={client} name={name} /> : null}
      <Rows title={t('homeDeviceInfo.styeleMsg')}>
        {facts.map(([key, value]) => (value ? <Row key={key} title={t(key)} value={value} /> : null))}
      </Rows>
    </Screen>
  );
}
