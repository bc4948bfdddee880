import { Empty } from '#/components/screen/Empty';
import { useWrite } from '#/core/changes/useWrite';
import { addNoAnswerHint } from '#/core/helpers/phoneWords';
import { I18n } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
import { phoneUpgradesOf } from '#/model/devices/phoneUpgrades';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { isBridgeWifi } from '#/services/device/bridges/bridgeRecords';
import { chooseWifi } from './joinBridgeWifi';

type Props = { network: NetworkRecord; onConnected: () => void };

/**
 * Asks the user to join the Wi-Fi of a wireless bridge, since the phone doesn't reach the project's bridges yet.
 * `onConnected` runs once he has chosen a Wi-Fi.
 */
export function ConnectGuide({ network, onConnected }: Props) {
  const join = useWrite(
    async () => {
      if (!(await chooseWifi())) throw new Error(I18n.t('netBridgeMng.managedOfBridge'));
    },
    [],
    onConnected,
  );
  const isInstalling = phoneUpgradesOf(network).length > 0;
  // In other projects the Wi-Fis belong to all devices.
  const sharedWifi = network.isBridgeProject
    ? network.ssidList?.find(({ ssidName }) => ssidName && !isBridgeWifi(ssidName))
    : undefined;
  const text = sentences(
    I18n.t('netBridgeMng.joinBridgeText'),
    sharedWifi && I18n.t('netBridgeMng.joinSharedText', { name: sharedWifi.ssidName }),
  );
  return (
    <Empty
      icon="wifi"
      title={I18n.t('netBridgeMng.joinBridgeTitle')}
      // Restarting a bridge while it installs firmware may damage it.
      text={isInstalling ? I18n.t('deviceUpdate.keepPower') : addNoAnswerHint(text)}
      action={I18n.t('createNet2.goForConnect')}
      onAction={() => join.run()}
    />
  );
}
