import { settings } from '#/core/settings';
import { I18n } from '#/core/text/I18n';
import { toNumberedFailure } from './DeviceError';
import { as, type DeviceResult, deviceCommand, type Host, type ModuleFields, type Sid } from './deviceCommand';
import { shellValue } from './shellValue';
import { asShell, shellLine } from './systemShell';

/** The network that a device belongs to; `networkId` is "0" as long as there is none. */
export type NetworkIdentity = {
  networkId: string;
  networkName?: string;
  groupId?: string;
  groupName?: string;
  parentGroupId?: string | number;
};

const readNetworkId = deviceCommand({
  method: 'devSta.get',
  module: 'networkId',
  form: 'record',
  result: as<NetworkIdentity | undefined>,
  failure: toNumberedFailure,
});

/** `code` is 1002 when the session has ended and 1005 when no valid answer came. */
export const kestroGetNetworkId = async (
  host: Host,
  sid: Sid,
  slow = false,
): Promise<Pick<DeviceResult<NetworkIdentity>, 'code' | 'msg' | 'data' | 'isUnanswered' | 'isSessionOver'>> => {
  const { code, msg, data, isUnanswered, isSessionOver } = await readNetworkId(host, sid, slow);
  if (code === 0 && data) return { code, msg: '', data };
  if (isSessionOver) return { code: 1002, msg: I18n.t('utils.kestroLoginExpire'), isSessionOver };
  return { code, msg, ...(isUnanswered && { isUnanswered }) };
};

export const kestroSetNetworkId = deviceCommand((host: Host, sid: Sid, identity: NetworkIdentity, slow?: boolean) => ({
  host,
  sid,
  slow,
  method: 'devSta.set',
  module: 'networkId',
  async: 'false',
  data: identity,
  form: 'record',
  failure: toNumberedFailure,
}));

/** Whether the main device reaches the internet: `data.connnected` is "true" or "false". */
export const kestroNetworkConnect = deviceCommand((sid: Sid, slow?: boolean, host?: Host) => ({
  host,
  sid,
  slow: slow !== false,
  method: 'devSta.get',
  module: 'networkConnect',
  form: 'record',
  result: as<{ connnected: string } | undefined>,
}));

/** Tells the devices to report to the cloud at once. */
export const kestroTriggerCwmpInform = deviceCommand((host: Host, sid: Sid, sn: string[] = []) => ({
  host,
  sid,
  method: 'devSta.set',
  module: 'cwmp_inform',
  async: 'true',
  data: { sn, user: 'mobile', event: 'connection_request' } satisfies ModuleFields,
  form: 'record',
}));

const onDevices = (line: () => string) =>
  asShell(
    deviceCommand((sid: Sid, sn: string[], atSecondAddress?: boolean, slow?: boolean) => ({
      ...shellLine(sn, line),
      sid,
      atSecondAddress,
      slow,
      form: 'record',
      needsNumber: true,
      result: as<string>,
    })),
  );

export const kestroRestartCwmp = onDevices(() => '/etc/init.d/easycwmp restart');

const toDemo = onDevices(() => {
  const url = shellValue('url', settings.demoCwmpUrl && new URL('/service/acs', settings.demoCwmpUrl).href);
  return `uci set cwmp.@cwmp[0].ACSURL=${url};uci set cwmp.@cwmp[0].SimpleDataMode=0;uci commit cwmp;`;
});

/**
 * Hands a device over to the demonstration cloud. From then on that cloud manages it, so ask the user first. Offered
 * only where `settings.demoCwmpUrl` names one.
 */
export const kestroChangeCwmpToDemo = (sid: Sid, sn: string, atSecondAddress?: boolean, slow?: boolean) =>
  toDemo(sid, [sn], atSecondAddress, slow);

/** Ends the first set-up of a home router, which until then leads every client to its portal. */
export const kestroPeqClearPortal = deviceCommand({
  ...shellLine([], () => "uci set init.global.stage='done';uci commit init;/etc/init.d/portal stop"),
  form: 'record',
});
