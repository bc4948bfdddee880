import { I18n } from '#/core/text/I18n';
import { DeviceError } from './DeviceError';
import { deviceCommand, type Sid } from './deviceCommand';
import { type DeviceNetwork, mainDevice } from './deviceNetwork';
import { stampFor } from './stamp';

/** The devices take the new password only as plain text. `isTaken` reads their confirmation. */
const change = (network: DeviceNetwork, password: string, isTaken: (result?: string) => boolean) =>
  ({
    path: 'quickset',
    method: 'acConfig.set',
    module: 'kestro_password',
    async: 'true',
    data: stampFor(network, { networkId: '0', type: 'noenc', password }),
    log: false,
    once: true,
    form: 'guarded',
    result: (data?: { result?: string }) => {
      if (!isTaken(data?.result)) throw new DeviceError(I18n.t('utils.oldPasswordIncorrect'), 0);
      return true;
    },
  }) as const;

/** Gives all devices of the network a new administrator password. */
export const changeNetworkPassword = deviceCommand((network: DeviceNetwork, password: string) => ({
  ...change(network, password, (result) => result !== 'fail'),
  ...mainDevice(network),
}));

type NewPassword = { lnid?: string; lgid?: string; newPassword: string };

/** The same by way of a device at a default address. */
export const kestroSetDevPassword = deviceCommand(
  (sid: Sid, second: boolean | undefined, slow: boolean | undefined, { newPassword, ...network }: NewPassword) => ({
    ...change(network, newPassword, (result) => result === 'success'),
    sid,
    second,
    slow,
    expired: false,
  }),
);
