import { QueryClientProvider } from '@tanstack/react-query';
import { fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { type ReactElement, useEffect, useState } from 'react';
import { askName } from '#/components/overlay/askName';
import { OverlayHost } from '#/components/overlay/OverlayHost';
import { queryClient } from '#/core/useRead';
import BridgeBatchHostName from '#/features/bridges/device/BridgeBatchHostName';
import { NetworkBlock } from '#/features/conflict/NetworkBlock';
import type { ConflictNetworkEntry } from '#/features/conflict/useConflicts';
import { DiscoveryFailure } from '#/features/createNet/wizard/DiscoveryFailure';
import EditNetName from '#/features/netSettings/wifi/EditNetName';
import DevDetailL3ConfigSecondIp from '#/features/switchPorts/tools/layer3/DevDetailL3ConfigSecondIp';
import NetWorkEdit from '#/home/account/me/NetWorkEdit';
import AddWebsite from '#/home/guard/websites/AddWebsite';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { WdsPairEntry } from '#/services/device/bridges/bridgeRecords';

const mockMac = '00:11:22:33:44:55';
const mockRefuse = () => Promise.reject(new Error('Refused'));
jest.mock('#/components/header/useHeader', () => ({ useHeader: () => {} }));
jest.mock('#/components/screen/useWayBack', () => ({ useWayBack: () => {} }));
jest.mock('#/features/bridges/access/useBridge', () => ({ useBridge: () => () => {}, bridgesKey: () => [] }));
jest.mock('#/home/guard/useGuarded', () => ({
  useGuarded: () => ({ data: { staList: [{ mac: mockMac }] } }),
  guardKey: () => [],
}));
jest.mock('#/home/guard/changeGuard', () => ({ blockWebsite: () => mockRefuse() }));
jest.mock('#/model/settings/inGroup', () => ({ inGroup: async () => ({ groupId: 1 }) }));
jest.mock('#/model/settings/setNetworkName', () => ({ isNameUnsure: () => false, setNetworkName: () => mockRefuse() }));

const network: NetworkRecord = { lnid: 'quarry', networkName: 'Quarry' };
const bridge = { sn: 'QK1', mac: mockMac, dev_type: 'PYK', role: 'ap', hostname: 'Crane' };
const target = { network, fromNimbo: true, deviceInfo: { weburl: '' } };
const wdsList = [{ list_pair: { deviceList: [bridge] } }] as WdsPairEntry[];

function NameQuestion() {
  useEffect(() => askName({ title: 'Name', name: '', check: () => 'Refused', onConfirm: () => {} }), []);
  return null;
}

function OtherNetwork() {
  const [entry, setEntry] = useState<ConflictNetworkEntry>({
    networkId: 'pier',
    networkName: 'Pier',
    conflictList: [],
    state: 'fail',
    failString: 'Refused',
    wrongPassword: true,
    failDevices: '',
    joined: [],
    onInput: 'Pier-2026',
    tabsIndex: 0,
  });
  return <NetworkBlock entry={entry} onChange={(change) => setEntry({ ...entry, ...change })} onAdd={() => {}} />;
}

const forms: [string, string, string, ReactElement][] = [
  [
    'the names of bridges',
    'a<b',
    'Save',
    <BridgeBatchHostName
      key="form"
      route={{ key: 'a', name: 'BridgeBatchHostName', params: { ...target, wdsList, wdsListIdx: ['0'] } }}
    />,
  ],
  [
    'a project’s name',
    'a<b',
    'Save',
    <EditNetName key="form" route={{ key: 'b', name: 'EditNetName', params: target }} />,
  ],
  [
    'an interface’s address',
    '192.168.1.300',
    'Add',
    <DevDetailL3ConfigSecondIp
      key="form"
      route={{
        key: 'c',
        name: 'DevDetailL3ConfigSecondIp',
        params: { network, name: 'VLAN 1', secondaryIps: [], l3ConfigList: [], getFinalData: () => {} },
      }}
    />,
  ],
  [
    'a home’s name',
    'Lodge',
    'Save',
    <NetWorkEdit key="form" route={{ key: 'd', name: 'NetWorkEdit', params: { network } }} />,
  ],
  [
    'a blocked website',
    'example.com',
    'Block it',
    <AddWebsite key="form" route={{ key: 'e', name: 'AddWebsite', params: { network, mac: mockMac } }} />,
  ],
  [
    'the password of found devices',
    '',
    '',
    <DiscoveryFailure
      key="form"
      error="kestroPasswordError"
      reason="Refused"
      isPasswordTyped
      onRetry={() => {}}
      onPassword={() => {}}
    />,
  ],
  ['the password of another network’s devices', '', '', <OtherNetwork key="form" />],
  ['a new name', 'a<b', 'OK', <NameQuestion key="form" />],
];

/** Counts the errors below fields and those of the form. */
const countErrors = () => screen.UNSAFE_queryAllByProps({ role: 'alert' }).length;

test.each(forms)('the error at %s goes once the user types on', async (_, wrongText, button, form) => {
  render(
    <QueryClientProvider client={queryClient}>
      <OverlayHost>{form}</OverlayHost>
    </QueryClientProvider>,
  );
  const [field] = await screen.findAllByDisplayValue(/^/);
  if (wrongText) fireEvent.changeText(field, wrongText);
  if (button) fireEvent.press(screen.getByText(button));
  await waitFor(() => expect(countErrors()).toBeGreaterThan(0));
  fireEvent.changeText(field, 'harbour.example');
  expect(countErrors()).toBe(0);
  screen.unmount();
  queryClient.clear();
});
