import { Empty } from '#/components/screen/Empty';
import { I18n } from '#/core/text/I18n';
import { useWrite } from '#/core/useWrite';
import { chooseWifi } from './joinBridgeWifi';

/** In place of a page whose bridges can't be reached until the phone is on their Wi-Fi. */
export function ConnectGuide({ onConnected }: { onConnected: () => void }) {
  const join = useWrite(
    async () => {
      if (!(await chooseWifi())) throw new Error(I18n.t('netBridgeMng.managedOfBridge'));
    },
    [],
    onConnected,
  );
  return (
    <Empty
      icon="wifi"
      title={I18n.t('netBridgeMng.joinBridgeTitle')}
      text={I18n.t('netBridgeMng.joinBridgeText')}
      action={I18n.t('createNet2.goForConnect')}
      onAction={() => join.run()}
    />
  );
}
