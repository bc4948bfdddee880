import { checkTolvarPorductByOui } from '#/core/helpers/mac';
import { I18n } from '#/core/text/I18n';
import { weakestFirst } from '#/services/weakestFirst';
import { deviceCommand, type Host, type ModuleFields, type Sid } from './deviceCommand';
import { parseData } from './parseData';

/** A client of a gateway, by cable or by Wi-Fi; more fields than these. */
type User = { mac: string; rssi?: string };

type Users = { list?: User[] };

const readUsers = deviceCommand({
  method: 'devSta.get',
  module: 'user_list',
  data: { devType: 'all', dataType: 'delayed', noParse: true } satisfies ModuleFields,
  form: 'record',
  result: (data: Users | string | undefined): Users => {
    const users = data === '' ? {} : parseData(data);
    if (!users || Number(users.code)) throw new Error(I18n.t('utils.deviceBusy'));
    return users;
  },
});

/** `code` is 401 when the session has ended. */
type UsersResult = { success: boolean; code?: number; msg: string; total?: number; list?: User[] };

/** Returns all clients of a gateway except the maker's own devices. `isSorted`: weakest signal first. */
export const kestroAllStaList = async (
  host: Host,
  sid: Sid,
  _unused?: unknown,
  isSorted = false,
): Promise<UsersResult> => {
  const { success, code, msg, data } = await readUsers(host, sid);
  if (!success) return { success, msg, code: code === 2 ? 401 : undefined };
  const users = data?.list;
  if (!Array.isArray(users)) return { success: true, msg: I18n.t('utils.noTerminal1'), total: 0, list: [] };
  const list = users.filter(({ mac }) => !checkTolvarPorductByOui(mac));
  if (isSorted) list.sort(weakestFirst);
  return { success: true, msg: '', total: list.length, list };
};
