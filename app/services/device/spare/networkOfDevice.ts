import { hasSessionEnded, textOf } from '../DeviceError';
import { deviceCommand, type Sid } from '../deviceCommand';
import type { DeviceNetwork } from '../deviceNetwork';
import type { NetworkGroup } from '../networkGroup';
import { shellValue } from '../shellValue';
import type { Stamps } from '../stamp';
import { shellLine } from '../systemShell';

// Nobody uses these today.

const unbindLine = (lnid: unknown) =>
  [
    String.raw`sed -i "s/option networkId .*/option networkId \"0\"/g" /etc/config/mqtt`,
    ' ubus call mqtt.cfg reload',
    String.raw`dev_sta set --module group_change  "{\"networkId\":\"xxxxxxxxxx\",\"groupId\":\"0\"}"`,
    String.raw`dev_sta set --module deleteConfig "{\"networkId\":\"${shellValue('id', lnid)}\",\"sn\":[]}"`,
  ].join(';');

/** Makes the main device forget the network. */
export const kestroClearNetworkIdBand = deviceCommand((network: DeviceNetwork & { mainDeviceSn?: string }) => ({
  ...shellLine([network.mainDeviceSn ?? null], () => unbindLine(network.lnid)),
  async: undefined,
  sid: network.kestroUserToken,
  form: 'guarded',
  expired: false,
  fallback: (error) => (hasSessionEnded(error) ? 'utils.kestroLoginExpireTip' : 'utils.invalidOperateNowTip'),
  result: () => true,
}));

const toFailure = (error: unknown) => ({ code: 1005, msg: textOf(error) });

/** Lets a device be managed by the cloud. */
export const kestroOpenCwmpEnable = deviceCommand((sid: Sid, sn: string, slow?: boolean) => ({
  sid,
  slow,
  method: 'devConfig.set',
  module: 'cwmp',
  data: { sn, CWMPEnable: 'true' },
  form: 'record',
  failure: toFailure,
}));

/** Lets all devices of the network be managed by the cloud. */
export const kestroOpenCwmpEnableByAcConfig = deviceCommand((sid: Sid, slow?: boolean) => ({
  sid,
  slow,
  method: 'acConfig.set',
  module: 'cwmp',
  data: { CWMPEnable: 'true' },
  form: 'record',
  failure: toFailure,
}));

type NewNetworkGroup = Stamps & {
  networkId: string;
  networkName?: string;
  serialNumber: string;
  groupName?: string;
  groupId?: string;
  parentGroupId?: string;
};

/** Returns the settings that make a device the first member of a network. */
export const kestroNewNetworkGroup = (group: NewNetworkGroup): NetworkGroup => ({
  networkId: group.networkId,
  groupInfo: [
    {
      isDefault: 'true',
      deviceList: [{ devSN: group.serialNumber }],
      groupName: group.groupName,
      groupId: group.groupId,
    },
  ],
  version: '1.0.0',
  configId: group.configId,
  configTime: group.configTime,
  currentTime: group.currentTime,
  parentGroupId: group.parentGroupId || '',
  networkName: group.networkName,
});
