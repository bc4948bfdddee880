import { DeviceCard } from '#/components/device/DeviceCard';
import { StatusBadge } from '#/components/screen/StatusBadge';
import { macText } from '#/core/helpers/mac';
import { I18n } from '#/core/text/I18n';
import { versionLabel } from '#/features/upgrade';
import type { BridgeDevice } from './BridgeProject';
import { endName, shownAddress } from './oneBridge';

/** Shows what the phone has stored about an older wireless bridge, such as its address and channel. */
export function BridgeFacts({ bridge }: { bridge: BridgeDevice }) {
  const { role, deviceType, softVersion, channel, lock, sn, mac } = bridge;
  const t = I18n.t;
  const end = endName(role);
  return (
    <DeviceCard
      model={deviceType}
      title={t('netBridgeMng.brige_', { model: deviceType })}
      badge={end ? <StatusBadge tone="primary" text={end} /> : null}
      facts={[
        [t('netBridgeMng.address'), shownAddress(bridge)],
        [t('netBridgeMng.mac'), macText(mac)],
        [t('netBridgeMng.currentChannel'), channel === 'auto' ? t('netInfo.auto') : `${channel ?? ''}`],
        [t('netBridgeMng.serial'), sn],
        [t('netBridgeMng.pairing'), lock],
        [t('netBridgeMng.softwareVersion'), softVersion && versionLabel(softVersion)],
      ]}
    />
  );
}
