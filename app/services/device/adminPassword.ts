import { I18n } from '#/core/text/I18n';
import { DeviceError } from './DeviceError';
import { deviceCommand } from './deviceCommand';
import { type DeviceNetwork, mainDevice } from './deviceNetwork';
import { stampFor } from './stamp';

type NewPassword = { networkId: string; type: 'noenc'; password: string };

/** Devices accept the new password only as plain text. `isTaken` checks their confirmation. */
export const passwordRow = (network: DeviceNetwork, password: string, isTaken: (result?: string) => boolean) =>
  ({
    path: 'quickset',
    method: 'acConfig.set',
    module: 'kestro_password',
    async: 'true',
    data: stampFor(network, { networkId: '0', type: 'noenc', password } satisfies NewPassword),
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
  ...passwordRow(network, password, (result) => result !== 'fail'),
  ...mainDevice(network),
}));
