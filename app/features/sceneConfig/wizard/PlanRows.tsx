import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { cacuNetMaskNum } from '#/core/helpers/ipv4';
import { I18n } from '#/core/text/I18n';
import type { SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import type { ScenePlan } from './routes';

const inUse = (items: SceneBusinessItem[] = []) => items.filter(({ enable, isOpen }) => enable && isOpen);

const addressOf = ({ ipRange: { ipaddr, netMask } }: SceneBusinessItem) =>
  ipaddr ? `${ipaddr}/${cacuNetMaskNum(netMask)}` : '';

const isOpenToAll = ({ workType, wireCfg }: SceneBusinessItem) => workType === 'wireless' && !wireCfg.ssidPassword;

type Props = Partial<ScenePlan> & {
  /** The network has a gateway, which gives out the addresses. */
  hasAddresses?: boolean;
};

/** Lists the networks that were set up, with their addresses and VLANs. */
export const PlanRows = ({ wirelessList, lineNetList, hasAddresses }: Props) =>
  [inUse(wirelessList), inUse(lineNetList)].map((items, index) =>
    items.length ? (
      <Rows key={index ? 'wired' : 'wireless'} title={I18n.t(`sceneSetSuccess.${index ? 'wired' : 'wireless'}`)}>
        {items.map((item) => (
          <Row
            key={`${item.key} ${item.keyId}`}
            icon={index ? 'ethernet' : 'wifi'}
            title={(!index && item.wireCfg.ssidName) || item.workName}
            note={[hasAddresses && addressOf(item), isOpenToAll(item) && I18n.t('pageSceneWirelessItem.openWifi')]
              .filter(Boolean)
              .join('\n')}
            value={`VLAN ${item.vlan}`}
          />
        ))}
      </Rows>
    ) : null,
  );
