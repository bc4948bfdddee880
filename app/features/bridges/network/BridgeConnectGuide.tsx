import { useHeader } from '#/components/header/useHeader';
import { Screen } from '#/components/screen/Screen';
import { I18n } from '#/core/text/I18n';
import { BridgeWifi } from './BridgeWifi';

/** How a phone gets onto the Wi-Fi of a bridge. */
export default function BridgeConnectGuide() {
  useHeader({ title: I18n.t('netBridgeMng.joinBridgeTitle') });
  return (
    <Screen>
      <BridgeWifi />
    </Screen>
  );
}
