import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import type { ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import type { SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import { SetUpDone } from './SetUpDone';

const words = (key: string) => I18n.t(`sceneSetSuccess.${key}`);

const inUse = (items: SceneBusinessItem[] = []) => items.filter(({ enable, isOpen }) => enable && isOpen);

/** The end of the wizard for a network without a gateway, whose router has to be told of its VLANs. */
export default function NoneGwSetSuccess({ route: { params } }: ScreenProps<'NoneGwSetSuccess'>) {
  const { network, upLinkStatus } = params;
  const wireless = inUse(params.wirelessList);
  const wired = inUse(params.lineNetList);
  return (
    <SetUpDone network={network} text={words('isReady')}>
      {upLinkStatus ? (
        <Rows>
          <Row title={words('upLink')} value={upLinkStatus.status} />
        </Rows>
      ) : null}
      {wireless.length ? (
        <Rows title={words('wireless')}>
          {wireless.map(({ key, keyId, wireCfg, workName, vlan }) => (
            <Row
              key={`${key} ${keyId}`}
              icon="wifi"
              title={wireCfg.ssidName || workName}
              note={wireCfg.ssidPassword ? undefined : I18n.t('pageSceneWirelessItem.openWifi')}
              value={`VLAN ${vlan}`}
            />
          ))}
        </Rows>
      ) : null}
      {wired.length ? (
        <Rows title={words('wired')}>
          {wired.map(({ key, keyId, workName, vlan }) => (
            <Row key={`${key} ${keyId}`} icon="ethernet" title={workName} value={`VLAN ${vlan}`} />
          ))}
        </Rows>
      ) : null}
    </SetUpDone>
  );
}
