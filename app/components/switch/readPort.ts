import { plainModel } from '#/core/productTypes';
import { I18n } from '#/core/text/I18n';
import { getFepPortInfo } from '#/model/switch/fepPanel';
import { getLoqPortInfo } from '#/model/switch/loqPanel';
import { callInTenant } from '#/services/cloud/tenants';
import { portsConf } from '#/services/switch/cloud/ports';
import type { SwitchPort } from '#/services/switch/SwitchPort';
import { askSwitch } from './askSwitch';
import { demand } from './demand';
import type { SwitchScreenParams } from './switchPage';

type Switch = Pick<SwitchScreenParams, 'network' | 'item' | 'fromNimbo' | 'isLoq'>;

/** By which the layout of its panel is known. */
export const modelOf = ({ productClass, deviceType }: SwitchScreenParams['item']): string =>
  plainModel(productClass || `${deviceType ?? ''}`);

const unread = () => new Error(I18n.t('utils.getPortConfFail'));

/** A port with its settings as they are now. */
export const readPort = async (device: Switch, port: SwitchPort): Promise<SwitchPort> => {
  const { network, item, fromNimbo, isLoq } = device;
  if (fromNimbo) {
    const { data } = demand(await callInTenant(network, () => portsConf(item.serialNumber, port.port)));
    if (!data?.speed) throw unread();
    // What the answer lacks isn't taken from before.
    const { enable, poeAdminStatus, type, vlan, vlanList, duplexMode, speed: speedConf } = data;
    return { ...port, enable, poeAdminStatus, type, vlan, vlanList, duplexMode, speedConf } as SwitchPort;
  }
  const model = modelOf(item);
  const { data } = demand(
    await askSwitch<{ code: number; data?: unknown }>(device, (ip, login) =>
      isLoq ? getLoqPortInfo(ip, login, model, port.port) : getFepPortInfo(ip, login, model, port.order),
    ),
  );
  if (!data) throw unread();
  return data as SwitchPort;
};

/** The same port, unless its VLANs are told by half: it would pass for one that carries less. */
export const demandVlans = <P extends Partial<SwitchPort>>(port: P): P => {
  const { type, vlan, vlanList } = port;
  if (!type || !vlan || (type === 'Trunk' && !vlanList)) throw unread();
  return port;
};
