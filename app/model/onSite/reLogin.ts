import { Canceled } from '#/core/changes/Canceled';
import { commonDelay, type StopFlag } from '#/core/helpers/time';
import { I18n } from '#/core/text/I18n';
import { DeviceError, errorMessage, withMessage } from '#/services/device/DeviceError';
import { encipherDevicePassword, kestroSignIn } from '#/services/device/login';
import { readCurrentSsid } from '#/services/device/phoneWifi';
import { keepOnRecord, type OnSiteNetwork } from './keepOnRecord';
import {
  addressOfMainDevice,
  forgetRefusals,
  mainPasswordsOf,
  refusalsAt,
  withFormerPasswords,
  withReplacedPassword,
} from './knownPasswords';
import { demandOwnDevice } from './ownNetwork';
import { noteWifi } from './whyNotOnWifi';

type Prompt = { onInputPwdConfirm?: (password: string) => void; onInputPwdCancel?: () => void };

/** A screen that can ask for a device password: it shows its prompt while both callbacks are set. */
export type PasswordScreen = { setState(prompt: Prompt): void; onInputPwdCancel(): void };

const askPassword = (screen: PasswordScreen) =>
  new Promise<string>((resolve, reject) => {
    const close = () => screen.setState({ onInputPwdConfirm: undefined, onInputPwdCancel: undefined });
    screen.setState({
      onInputPwdConfirm: (password) => {
        close();
        resolve(password);
      },
      onInputPwdCancel: () => {
        close();
        screen.onInputPwdCancel();
        reject(new Canceled());
      },
    });
  });

/** Devices lock after about ten wrong passwords, and each start of the application tries these again. */
const MAX_UNASKED = 3;

/** Returns a session, or undefined if the device refuses the password. Throws if it belongs to another network. */
const signIn = async (network: OnSiteNetwork, password: string, enciphered: boolean): Promise<string | undefined> => {
  const answer = await kestroSignIn(password, enciphered);
  if (!('sid' in answer)) return undefined;
  await demandOwnDevice(network, undefined, answer.sid);
  noteWifi(network, await readCurrentSsid());
  return answer.sid;
};

/** Keeps the new session on the record, and the password if it is another than `before`. */
const keepLogin = async (network: OnSiteNetwork, before: OnSiteNetwork, kestroPassword: string, sid: string) => {
  const isSamePassword = kestroPassword === before.kestroPassword;
  const passwordFields: OnSiteNetwork = isSamePassword
    ? {}
    : {
        kestroPassword,
        triedPassword: undefined,
        ...withFormerPasswords(network, kestroPassword),
        ...withReplacedPassword(before),
      };
  await keepOnRecord(network, { ...passwordFields, kestroUserToken: sid }, true);
};

/**
 * Signs in to the network's main device and keeps the session on the record. If the device refuses the stored
 * passwords, the user is asked for another, unless `askForPassword` is false. A password that it accepts replaces the
 * stored one. `tryLimit`: how many failures are allowed before it throws. `enciphered`: passwords are sent enciphered.
 */
export const kestroReLogin = async (
  network: OnSiteNetwork,
  tryLimit: number,
  stopFlag: StopFlag,
  screen?: PasswordScreen,
  askForPassword = true,
  enciphered = false,
): Promise<string | undefined> => {
  // The record may get another password meanwhile.
  const before: OnSiteNetwork = { ...network };
  const address = await addressOfMainDevice();
  const refusals = refusalsAt(network, address);
  const passwords = mainPasswordsOf(before)
    .filter((password) => !refusals.has(password))
    .slice(0, MAX_UNASKED);
  let sid: string | undefined;
  let failures = 0;
  while (!sid && !stopFlag.stop) {
    try {
      const [password] = passwords;
      if (!password) {
        if (!askForPassword || !screen) return undefined;
        const typedPassword = await askPassword(screen);
        // An empty password would stay in front of the next one.
        if (typedPassword) passwords.push(enciphered ? encipherDevicePassword(typedPassword) : typedPassword);
        continue;
      }
      sid = await signIn(network, password, enciphered);
      if (!sid) {
        refusals.add(password);
        passwords.shift();
      }
    } catch (error) {
      console.log(`device login failed: ${errorMessage(error)}`);
      const isFinal = error instanceof DeviceError;
      if (!isFinal) await commonDelay(1000);
      failures += 1;
      if (isFinal || failures >= tryLimit) {
        stopFlag.stop = true;
        throw isFinal ? error : withMessage(I18n.t('utils.reLoginFail'), error);
      }
    }
  }
  if (!sid) return undefined;

  forgetRefusals(network, address);
  await keepLogin(network, before, passwords[0] as string, sid);
  return sid;
};
