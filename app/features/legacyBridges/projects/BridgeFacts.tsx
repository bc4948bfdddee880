import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { I18n } from '#/core/text/I18n';
import { versionLabel } from '#/features/upgrade';
import type { BridgeDevice } from './BridgeProject';
import { endName, shownAddress } from './oneBridge';

/** What this phone knows of a bridge. */
export function BridgeFacts({ bridge }: { bridge: BridgeDevice }) {
  const { role, deviceType, softVersion, channel, lock, sn, mac } = bridge;
  const facts = [
    ['standsAt', endName(role)],
    ['model', deviceType],
    ['address', shownAddress(bridge)],
    ['currentChannel', channel === 'auto' ? I18n.t('netInfo.auto') : channel],
    ['pairing', lock],
    ['softwareVersion', softVersion && versionLabel(softVersion)],
    ['serial', sn],
    ['mac', mac],
  ];
  return (
    <Rows>
      {facts.map(([name, value]) =>
        value ? <Row key={name} title={I18n.t(`netBridgeMng.${name}`)} value={value} /> : null,
      )}
    </Rows>
  );
}
