import { ask } from '#/components/overlay/ask';
import { tell } from '#/components/overlay/tell';
import { judgeNewVersion } from '#/core/helpers/version';
import { I18n } from '#/core/text/I18n';
import { egressOf } from '#/model/wan/gatewayLines';
import type { WanConfig } from '#/model/wan/WanConfig';
import { pppoeLearn } from '#/services/device/wanLines';
import { renewSession } from '../domain/steps';
import type { NetworkData } from '../domain/types';
import type { Discovered } from '../routes';

const SINCE = 11;

/** Whether the device at the exit can listen for the account that an old router sends. */
export const canLearn = ({ routeDevice }: Pick<NetworkData, 'routeDevice'>): boolean => {
  const { productClass = '', productType = '', softwareVersion } = routeDevice ?? {};
  return (productClass.includes('VU') && judgeNewVersion(softwareVersion, SINCE)) || productType.includes('WIM');
};

const isCabled = () =>
  new Promise<boolean>((resolve) => {
    ask({
      title: I18n.t('createNet.learnTitle'),
      message: I18n.t('createNet.learnHow'),
      cancelable: false,
      buttons: [
        { text: I18n.t('common.cancel'), style: 'cancel', onPress: () => resolve(false) },
        { text: I18n.t('createNet.learnBegin'), onPress: () => resolve(true) },
      ],
    });
  });

/** The customer's account, as his old router tells it. Nothing when the user changes his mind or none was heard. */
export const learnAccount = async ({
  networkData,
  mainDevice,
  kestroSid,
}: Pick<Discovered, 'networkData' | 'mainDevice' | 'kestroSid'>): Promise<
  Pick<WanConfig, 'user' | 'password'> | undefined
> => {
  if (!(await isCabled())) return undefined;
  const own = egressOf(networkData, networkData.kestroUserToken || kestroSid, mainDevice);
  const site = { host: `${own.host}`, sid: `${own.sid}`, networkData };
  if (networkData.routeDevice?.serialNumber === mainDevice.serialNumber) await renewSession(site);
  const { success, data } = await pppoeLearn(site.host, site.sid);
  const { username, password } = (data || {}) as { username?: string; password?: string };
  if (success && username) return { user: username, password };
  tell('createNet.learnTitle', I18n.t('utils.getTimeout'));
  return undefined;
};
