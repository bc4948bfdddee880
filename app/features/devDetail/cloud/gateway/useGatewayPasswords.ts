import { useEffect } from 'react';
import { tell } from '#/components/overlay/tell';
import { useWrite } from '#/core/changes/useWrite';
import { refreshNetInfoDetail } from '#/core/helpers/refreshScreens';
import { navigate } from '#/core/navigation';
import { rememberScreen } from '#/core/rememberScreen';
import { I18n } from '#/core/text/I18n';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { mayOnlyLook } from '#/model/share/isShared';
import type { DevicePage } from '../../common/devicePage';
import { mayChange } from '../../common/mayChange';
import { anyDeviceKey } from '../../common/useDevice';
import { askGatewayPassword, changePassword, tellPassword } from './passwords';

/** Whether the cloud can't sign in to the gateway because it has a wrong password. */
export const isLockedOut = ({ onlineStatus, statusVU }: DeviceRecord) =>
  onlineStatus === 'Unauthorized' && statusVU?.trim() === 'VERIFIED_PWD_ERR';

/**
 * Returns two functions. `change` asks the user for a new password, and gives it to the gateway. `verify` asks him for
 * the gateway's present password, and tells it to the cloud. If the cloud has a wrong one, he is also asked for it as
 * soon as the page opens, unless he may only look.
 */
export const useGatewayPasswords = ({ network, item }: DevicePage) => {
  const t = I18n.t;
  const sn = item.serialNumber;
  /** Gives the gateway another password. */
  const changing = useWrite(
    (password: string) => changePassword(network, sn, password),
    [],
    () => void tell('Common.Notice', t('devDetailIntl.vuPassSuccessTip')),
  );
  /** Tells the cloud the gateway's password. If it is right, opens the network's page. */
  const verifying = useWrite(
    async (password: string) => {
      const reply = await tellPassword(network, sn, password);
      if (reply.success) refreshNetInfoDetail(true);
      return reply;
    },
    anyDeviceKey(item),
    () => navigate('NetInfoDetailTabs', { network, localOnly: false, fromNimbo: true }),
  );
  const change = async () => {
    if (!(await mayChange(network))) return;
    const password = await askGatewayPassword(t('devDetailIntl.changeDevicePass'));
    if (password !== undefined) changing.run(password);
  };
  const askForRightPassword = async () => {
    const password = await askGatewayPassword(t('devDetailIntl.vuPassErrorTip'));
    if (password !== undefined) verifying.run(password);
  };

  const verify = async () => {
    if (await mayChange(network)) await askForRightPassword();
  };

  const askAtOnce = async () => {
    const isHere = rememberScreen();
    if (!(await mayOnlyLook(network)) && isHere()) await askForRightPassword();
  };
  // biome-ignore lint/correctness/useExhaustiveDependencies: once, when the page opens
  useEffect(() => {
    if (isLockedOut(item)) void askAtOnce();
  }, []);
  return { change, verify, isBusy: changing.isBusy || verifying.isBusy };
};
