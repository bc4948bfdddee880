import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Colors } from '#/core/constants/Colors';
import { cacuNetMaskNum } from '#/core/helpers/ipv4';
import { I18n } from '#/core/text/I18n';
import type { SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import { sceneObstacles } from '#/model/scene/sceneObstacles';
import { mayWrite } from '#/model/share/isShared';
import { addBusiness, editBusiness, type PlanContext } from './openBusiness';
import { inUse, whyFull } from './readPlan';

/** Returns the addresses and the VLAN of a Wi-Fi or wired network, and whether anything uses it. */
const noteOf = ({ ipRange: { ipaddr, netMask }, vlan, networkType }: SceneBusinessItem): string =>
  [
    ...(ipaddr ? [`${ipaddr}/${cacuNetMaskNum(netMask)}`] : []),
    ...(vlan ? [`VLAN ${vlan}`] : []),
    ...(networkType === 'NO_USED' ? [I18n.t('NetSceneSmart.unUsed')] : []),
  ].join(' · ');

const kinds = {
  wireless: { icon: 'wifi', title: 'wirelessPlan', add: 'addWireless', cannot: 'cannotTip1', list: 'wirelessList' },
  lineNet: { icon: 'ethernet', title: 'lineNetPlan', add: 'addLineNet', cannot: 'cannotTip2', list: 'lineNetList' },
} as const;

/**
 * Lists a network's Wi-Fis or its wired networks. A press edits a network, the last row adds one. Says why if they
 * can't be changed, or if there is no room for another one.
 */
export function BusinessRows({ context, kind }: { context: PlanContext; kind: SceneBusinessItem['workType'] }) {
  const t = I18n.t;
  const { network, plan } = context;
  const { icon, title, add, cannot, list } = kinds[kind];
  const items = inUse(plan[list]);
  // If a device is unknown, the rows can be pressed, too: the user then reads what to do about it first.
  const mayChange = plan.canAdd || plan.obstacle?.code === sceneObstacles.unknownDevice;
  const fullReason = whyFull(network, plan, kind);
  const isReadOnly = mayWrite(network) === false;
  const mayAdd = mayChange && !fullReason && !isReadOnly;
  const noteBelow = mayChange ? fullReason : t(`pageSceneConfig.${cannot}`);
  if (!items.length && !mayAdd && !noteBelow) return null;
  return (
    <Rows title={t(`NetSceneSmart.${title}`)} note={noteBelow}>
      {items.map((item) => (
        <Row
          key={item.key}
          icon={icon}
          title={kind === 'wireless' ? item.wireCfg.ssidName : item.workName}
          note={noteOf(item)}
          onPress={mayChange ? () => void editBusiness(context, item) : undefined}
        />
      ))}
      {mayAdd ? (
        <Row
          icon="jia"
          iconColor={Colors.primary5}
          title={t(`NetSceneSmart.${add}`)}
          onPress={() => void addBusiness(context, kind)}
        />
      ) : null}
    </Rows>
  );
}
