import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { plainModel } from '#/core/productTypes';
import { I18n } from '#/core/text/I18n';
import { atCloud } from '#/model/cloud/atCloud';
import { portsConf } from '#/services/switch/cloud/ports';
import type { SwitchPort } from '#/services/switch/SwitchPort';
import { askSwitch } from './askSwitch';
import { getFepPortInfo } from './fepPanel';
import { getLoqPortInfo } from './loqPanel';
import type { SwitchTarget } from './SwitchTarget';

/** Returns the model, which decides the layout of the panel. */
export const modelOf = ({ productClass, deviceType }: SwitchTarget['item']): string =>
  plainModel(productClass || `${deviceType ?? ''}`);

const createReadError = () => new Error(I18n.t('utils.getPortConfFail'));

/** Reads the current settings of a switch's port, on site or through the cloud, and returns the port with them. */
export const readPort = async (device: SwitchTarget, port: SwitchPort): Promise<SwitchPort> => {
  const { network, item, fromNimbo, isLoq } = device;
  if (fromNimbo) {
    const { data } = await atCloud(network, () => portsConf(item.serialNumber, port.port));
    if (!data?.speed) throw createReadError();
    // Fields that the answer lacks must not keep their old values.
    const { enable, poeAdminStatus, type, vlan, vlanList, duplexMode, speed: speedConf, description } = data;
    return { ...port, enable, poeAdminStatus, type, vlan, vlanList, duplexMode, speedConf, description } as SwitchPort;
  }
  const model = modelOf(item);
  const readAtSwitch = (ip: string, login: string): Promise<{ code: number; data?: unknown }> =>
    isLoq ? getLoqPortInfo(ip, login, model, port.port) : getFepPortInfo(ip, login, model, port.order);
  const { data } = await ensureSuccess(askSwitch(device, readAtSwitch));
  if (!data) throw createReadError();
  return data as SwitchPort;
};

/** Returns the port. Throws if its VLANs are incomplete: it would seem to carry fewer. */
export const demandVlans = <P extends Partial<SwitchPort>>(port: P): P => {
  const { type, vlan, vlanList } = port;
  if (!type || !vlan || (type === 'Trunk' && !vlanList)) throw createReadError();
  return port;
};
