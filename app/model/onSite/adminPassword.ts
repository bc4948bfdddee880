import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { writeAndVerify } from '#/core/changes/writeAndVerify';
import { inTurn } from '#/core/helpers/inTurn';
import { settings } from '#/core/settings';
import { changeNetworkPassword } from '#/services/device/adminPassword';
import { isRefusal } from '#/services/device/DeviceError';
import { mainDevice } from '#/services/device/deviceNetwork';
import { kestroSysinfoUrl } from '#/services/device/systemInfo';
import { deviceAt, WrongPassword } from './deviceAccess';
import { keepOnRecord, type OnSiteNetwork } from './keepOnRecord';
import { hasSeveralPlaces, withAcceptedPassword, withFormerPasswords, withReplacedPassword } from './knownPasswords';

/**
 * Runs one change of a network's administrator passwords at a time: its record keeps them together, those of the
 * wireless bridges, too.
 */
export const inPasswordTurn = <T>({ lnid }: OnSiteNetwork, change: () => Promise<T>): Promise<T> =>
  inTurn(`password ${lnid}`, change);

/**
 * Changes the password of a network's devices with `change`, and keeps the new one on the network's record. The record
 * notes it before that, too, because the application may end before the devices answer. `savesRecord`: also saves the
 * record on the phone.
 */
export const changeAndKeepPassword = async (
  network: OnSiteNetwork,
  newPassword: string,
  savesRecord: boolean,
  change: () => Promise<unknown>,
): Promise<void> => {
  const { triedPassword } = network;
  const formerPasswords = withFormerPasswords(network, newPassword);
  await keepOnRecord(network, { triedPassword: newPassword }, savesRecord);
  try {
    await change();
  } catch (error) {
    if (isRefusal(error)) await keepOnRecord(network, { triedPassword }, savesRecord);
    throw error;
  }
  await keepOnRecord(
    network,
    { kestroPassword: newPassword, triedPassword: undefined, ...formerPasswords },
    savesRecord,
  );
};

/**
 * Returns a check whether the main device accepts the password. A refused one isn't sent again, because the device
 * counts them.
 */
const passwordCheck = ({ mainDeviceUrl }: OnSiteNetwork, password: string) => {
  const { open } = deviceAt(mainDeviceUrl || settings.endpoints.kestro);
  let isRefused = false;
  return async () => {
    if (isRefused) return false;
    isRefused = await open(password).then(
      () => false,
      (error) => error instanceof WrongPassword || Promise.reject(error),
    );
    return !isRefused;
  };
};

/** Returns the serial number of the main device that answers here, or undefined if it doesn't tell. */
const readMainSn = async (network: OnSiteNetwork) => {
  const { host, sid } = mainDevice(network);
  return (await kestroSysinfoUrl(host, sid).catch(() => undefined))?.serial_num;
};

/** Gives all devices of the network a new administrator password, and keeps it on the record. */
export const kestroSetKestroPassword = async (
  network: OnSiteNetwork,
  { newPassword }: { oldPassword?: string; newPassword: string },
  savesRecord = true,
) => {
  const before = { ...network, ...withReplacedPassword(network) };
  // The change may end the session.
  const serialNumber = savesRecord && hasSeveralPlaces(network) ? await readMainSn(network) : undefined;
  const change = () => ensureSuccess(changeNetworkPassword(network, newPassword));
  await changeAndKeepPassword(network, newPassword, savesRecord, () =>
    writeAndVerify(change, passwordCheck(network, newPassword)),
  );
  if (serialNumber) await keepOnRecord(network, withAcceptedPassword(before, newPassword, serialNumber), true);
  return true;
};
