import { Empty } from '#/components/screen/Empty';
import { noAnswer } from '#/core/helpers/phoneWords';
import { I18n } from '#/core/text/I18n';
import { useWrite } from '#/core/useWrite';
import { installingHere } from '#/model/devices/brought';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { chooseWifi } from './joinBridgeWifi';

type Props = { network: NetworkRecord; onConnected: () => void };

/** In place of a page whose bridges can't be reached until the phone is on their Wi-Fi. */
export function ConnectGuide({ network, onConnected }: Props) {
  const join = useWrite(
    async () => {
      if (!(await chooseWifi())) throw new Error(I18n.t('netBridgeMng.managedOfBridge'));
    },
    [],
    onConnected,
  );
  const isInstalling = installingHere(network).length > 0;
  return (
    <Empty
      icon="wifi"
      title={I18n.t('netBridgeMng.joinBridgeTitle')}
      // Who restarts a bridge while it installs firmware may damage it.
      text={isInstalling ? I18n.t('deviceUpdate.keepPower') : noAnswer(I18n.t('netBridgeMng.joinBridgeText'))}
      action={I18n.t('createNet2.goForConnect')}
      onAction={() => join.run()}
    />
  );
}
