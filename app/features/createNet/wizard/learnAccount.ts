import { judgeNewVersion } from '#/core/helpers/version';
import { navigate } from '#/core/navigation';
import { renewGatewaySession, renewSession } from '#/model/create/steps';
import type { NetworkData } from '#/model/create/types';
import { egressOf } from '#/model/wan/gatewayLines';
import type { WanConfig } from '#/model/wan/WanConfig';
import { pppoeLearn } from '#/services/device/wanLines';
import type { Discovered } from '../routes';

const MIN_GENERATION = 11;

/** Whether the device at the exit can listen for the account that an old router sends. */
export const canLearn = ({ routeDevice }: Pick<NetworkData, 'routeDevice'>): boolean => {
  const { productClass = '', productType = '', softwareVersion } = routeDevice ?? {};
  return (
    (productClass.includes('VU') && judgeNewVersion(softwareVersion, MIN_GENERATION)) || productType.includes('WIM')
  );
};

type ExitDevice = Pick<Discovered, 'networkData' | 'mainDevice' | 'kestroSid'>;

/** Returns the account that the customer's old router sends, or undefined if it sends none. */
export const hearAccount = async ({ networkData, mainDevice, kestroSid }: ExitDevice) => {
  await renewGatewaySession({ networkData, mainDevice });
  const session = egressOf(networkData, networkData.kestroUserToken || kestroSid, mainDevice);
  const deviceSession = { host: `${session.host}`, sid: `${session.sid}`, networkData };
  if (networkData.routeDevice?.serialNumber === mainDevice.serialNumber) await renewSession(deviceSession);
  const { success, data } = await pppoeLearn(deviceSession.host, deviceSession.sid);
  const { username, password } = (data || {}) as { username?: string; password?: string };
  return success && username ? { user: username, password } : undefined;
};

/** Opens a page that gets the customer's account. Returns undefined if the user cancels. */
export const learnAccount = (exitDevice: ExitDevice): Promise<Pick<WanConfig, 'user' | 'password'> | undefined> =>
  new Promise((resolve) => {
    navigate('GetAccountAndPsw', { learn: () => hearAccount(exitDevice), onAccount: resolve });
  });
