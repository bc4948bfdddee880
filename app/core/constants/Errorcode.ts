/*
 * Turns a compact table of rows into failure objects that are looked up by name. Each object has a
 * fixed code and operation, while its message is computed from the row's text key. The table is
 * built once, when the module loads, and the closing cast gives back the exact names that
 * `Object.fromEntries` loses, so a misspelt name fails to compile.
 */
import { I18n } from '#/core/text/I18n';

/**
 * The shape callers see: codes and operations are plain `number` and `string` here, not the
 * literal values of the rows.
 */
type Failure = { code: number; showmsg: string; method: string };

/** Errors while finding, configuring or logging in to a device: number, text key, failed operation. */
const rows = {
  netinfo_authNetFailed: [1001, 'errorCode.authNetFailed', 'auth'],
  netinfo_authNoIp: [1002, 'errorCode.authNoIp', 'auth'],
  netinfo_authNoSsid: [1003, 'errorCode.authNoSsid', 'auth'],
  netinfo_authTimeout: [1004, 'errorCode.authTimeout', 'auth'],
  netinfo_authUnknown: [1005, 'errorCode.authUnknown', 'auth'],
  netinfo_authWrongLnid: [1006, 'errorCode.authWrongLnid', 'auth'],
  netinfo_authNewDevice: [1007, 'netInfo.resetDevice', 'auth'],
  pzxa_kestroPasswordSendTimeout: [1101, 'errorCode.passwordTimeout', 'setPassword'],
  pzxa_kestroTokenExpired: [1102, 'errorCode.tokenExpired', 'setPassword'],
  pzxa_setNetworkGroupTimeout: [1103, 'errorCode.networkGroupTimeout', 'setNetworkGroup'],
  pzxa_setNetworkTimeout: [1104, 'errorCode.networkTimeout', 'setNetwork'],
  fxsb_LinkWifiError: [1201, 'errorCode.linkWifi', 'joinWifi'],
  fxsb_hasVuAcConflict: [1202, 'errorCode.gatewayConflict', 'discover'],
  fxsb_loginPostError: [1203, 'errorCode.deviceLogin', 'login'],
  fxsb_loginTimeout: [1204, 'errorCode.deviceLoginTimeout', 'login'],
  fxsb_loginTimeoutS: [1205, 'errorCode.deviceLoginTimeout', 'login'],
  fxsb_neighborPostError: [1206, 'errorCode.neighbours', 'neighbor'],
  fxsb_networkId2PostError: [1207, 'errorCode.factoryState', 'networkId'],
  fxsb_networkId2PostResultError: [1208, 'errorCode.factoryState', 'networkId'],
  fxsb_noDeviceError: [1209, 'errorCode.noDevice', 'discover'],
  fxsb_noMasterError: [1210, 'errorCode.noMaster', 'discover'],
  fxsb_oldDevice: [1211, 'errorCode.oldDevice', 'discover'],
  fxsb_sysinfoPostError: [1212, 'errorCode.deviceInfo', 'sysinfo'],
  fxsb_sysinfoPostResultError: [1213, 'errorCode.deviceInfo', 'sysinfo'],
  fxsb_unkownError: [1214, 'common.unknownError', 'discover'],
  fxsb_wirelessPostError: [1215, 'errorCode.wifiSettings', 'wireless'],
  fxsb_wirelessPostResultError: [1216, 'errorCode.wifiSettings', 'wireless'],
} as const satisfies Record<string, readonly [number, string, string]>;

/** `showmsg` is looked up at each read, in the current language. */
export const Errorcode = Object.fromEntries(
  Object.entries(rows).map(([name, [code, key, method]]) => [
    name,
    {
      code,
      method,
      // A plain property would keep the language in use when the module loaded. Spreading or
      // serialising the object has the same effect, as it reads the getter once and stores the
      // text.
      get showmsg() {
        // Rows may share a key: codes 1204 and 1205 both give the text of
        // `errorCode.deviceLoginTimeout`, so only the code or the name tells them apart.
        return I18n.t(key);
      },
    },
  ]),
) as Record<keyof typeof rows, Failure>;
