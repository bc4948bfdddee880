import { networkStore } from '#/model/store/networkStore';
import { readBegun } from './begun';
import { loginNewDevice } from './newDevice';
import type { Failed } from './types';

const MOST = 4;

/** Passwords that devices on this Wi-Fi may have got from us, after the one that was typed. */
const passwordsFor = async (typed: string, ssidName: string) => {
  const begun = (await readBegun()).filter(({ foundOn }) => foundOn === ssidName);
  const here = networkStore.queryNetwork({
    filter: ({ mainSsid, ssidList }) => mainSsid === ssidName || ssidList?.some((ssid) => ssid.ssidName === ssidName),
  });
  const known = [
    ...begun.flatMap(({ networkMgrPwd, kestroPassword }) => [networkMgrPwd, kestroPassword]),
    ...here.map(({ kestroPassword }) => kestroPassword),
  ];
  return [...new Set([typed, ...known.flatMap((password) => password || [])])].slice(0, MOST);
};

/** Signs in with the password that was typed or, where a creation has broken off, with the one of that time. */
export const openDevice = async (
  kestroAddress: string,
  typed: string,
  ssidName: string,
): Promise<{ code: 0; kestroSid: string; kestroPassword: string } | Failed> => {
  let refusal: Failed | undefined;
  for (const kestroPassword of await passwordsFor(typed, ssidName)) {
    const login = await loginNewDevice(kestroAddress, kestroPassword, ssidName);
    if (!('error' in login)) return { ...login, kestroPassword };
    refusal = login;
    if (login.error !== 'kestroPasswordError') break;
  }
  return refusal as Failed;
};
