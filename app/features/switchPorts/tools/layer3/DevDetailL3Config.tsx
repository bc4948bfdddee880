import { View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { askToConfirm } from '#/components/overlay/askToConfirm';
import { LoadingModal } from '#/components/overlay/LoadingModal';
import { tell } from '#/components/overlay/tell';
import { Card } from '#/components/screen/Card';
import { Empty } from '#/components/screen/Empty';
import { Reading } from '#/components/screen/Reading';
import { Screen } from '#/components/screen/Screen';
import { StatusBadge } from '#/components/screen/StatusBadge';
import { backToSwitchPage, refreshSwitch } from '#/components/switch/switchPage';
import { useWrite } from '#/core/changes/useWrite';
import { getDeviceName } from '#/core/helpers/deviceInfo';
import { navigate, type ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { useLostRoutes } from '../staticRoutes/useLostRoutes';
import { CardActions, Line } from './CardParts';
import { removeInterface } from './changeInterface';
import { isWayIn } from './interfaceForm';
import { type Layer3, layer3Key, poolOf, readLayer3, type ShownInterface } from './interfaces';

const kinds: Record<string, string> = { route: 'switch.l3Route', ap: 'switch.l3AP', manage: 'switch.l3MVlan' };
const modes: Record<string, string> = { static: 'switch.l3StaticIp', dhcp: 'switch.l3DhcpIp' };

const isInGroup = ({ iftype, aggregate }: ShownInterface) => iftype === 'route' && aggregate !== '-1';

/**
 * Returns whether the user can change and delete an interface. Those of groups and of the switch's own management stay.
 */
const mayChange = (entry: ShownInterface) => !['ap', 'manage'].includes(entry.iftype) && !isInGroup(entry);

type CardProps = { entry: ShownInterface; onEdit: () => void; onDelete: () => void };

/** A card for a layer-3 interface with its addresses, and buttons to change and delete it if that is allowed. */
function InterfaceCard({ entry, onEdit, onDelete }: CardProps) {
  const t = I18n.t;
  const { l3Name, iftype, aggregate, proto = '', ipaddr, netmask, ignore } = entry;
  return (
    <Card
      title={l3Name}
      badge={<StatusBadge text={kinds[iftype] ? t(kinds[iftype]) : 'SVI'} tone="primary" />}
      more={mayChange(entry) ? <CardActions name={l3Name} onEdit={onEdit} onDelete={onDelete} /> : undefined}
    >
      {isInGroup(entry) ? (
        <Line name={t('switch.l3AggportTips', { agport: t('switch.aggrNumber', { number: aggregate }) })} />
      ) : (
        <View>
          <Line name={t('switch.l3NetworkType')} value={modes[proto] ? t(modes[proto]) : '-'} />
          {ipaddr ? <Line name={t('createNet.ipAddr')} value={`${ipaddr} / ${netmask}`} /> : null}
          <Line
            name={t('switch.l3DhcpServer')}
            value={t(`${ignore}` === '0' ? 'switch.l3DhcpServerEnable' : 'switch.l3DhcpServerDisable')}
          />
        </View>
      )}
    </Card>
  );
}

/**
 * Lists the layer-3 interfaces of a switch: VLANs and ports at which the switch has an address and routes. The user can
 * add, change and delete them.
 */
export default function DevDetailL3Config({ route }: ScreenProps<'DevDetailL3Config'>) {
  const t = I18n.t;
  const { title, network, item, fromNimbo, portListArr, productType, routeAbility } = route.params;
  useHeader({ title: title || t('devDetail.routeConfig'), subtitle: getDeviceName(item) });
  const key = layer3Key(item, `${fromNimbo}`);
  const query = useRead(key, () => readLayer3(route.params, portListArr));
  const warnOfLostRoutes = useLostRoutes(route.params);
  const context = { network, item, productType };

  /**
   * Deletes an interface. If the switch was reached on site at its address (`leavesAddress`), its page looks for it
   * anew, and comes to the front.
   */
  const remove = useWrite(
    async (entry: ShownInterface) => {
      trackEvent(eventRecords.evSwitchClickL3Delete, { fromNimbo }, context);
      const result = await removeInterface(route.params, entry);
      if (result.leavesAddress) void refreshSwitch();
      return result;
    },
    key,
    ({ leavesAddress }) => leavesAddress && backToSwitchPage(),
  );

  /** Opens the form for a new interface, or says that the switch can't have more interfaces or DHCP addresses. */
  const add = (layer3: Layer3) => {
    const { intfNum = Number.POSITIVE_INFINITY, staticDhcpNum = Number.POSITIVE_INFINITY } = routeAbility ?? {};
    const gotIt = [{ text: t('common.gotit') }];
    if (layer3.l3ConfigList.length >= intfNum)
      return tell('common.notice', t('switch.l3NumberLimitTips', { total: intfNum }), gotIt);
    if (layer3.totalIpNum >= staticDhcpNum)
      return tell('common.notice', t('switch.ipNumLimitTips', { total: staticDhcpNum, remian: 0 }), gotIt);
    trackEvent(eventRecords.evSwitchClickL3ConfigAdd, { fromNimbo }, context);
    navigate('DevDetailL3ConfigAdd', { ...route.params, ...layer3, title: undefined, l3Config: undefined });
  };
  /** Opens the form with an interface. */
  const edit = (layer3: Layer3, l3Config: ShownInterface) => {
    trackEvent(eventRecords.evSwitchClickL3ConfigEdit, { fromNimbo }, context);
    const totalIpNum = layer3.totalIpNum - poolOf(l3Config);
    navigate('DevDetailL3ConfigAdd', { ...route.params, ...layer3, title: undefined, totalIpNum, l3Config });
  };
  /**
   * Asks before an interface is deleted. Warns if the switch is managed at its address, or if static routes need it.
   */
  const confirmRemoval = (entry: ShownInterface) => {
    const losesWayIn = isWayIn(entry, item.ip) ? t('switch.l3WayIn', { ip: item.ip }) : '';
    const warnings = [t('switch.l3DeleteTips'), losesWayIn, warnOfLostRoutes(entry)].filter(Boolean);
    askToConfirm(warnings.join('\n'), () => remove.run(entry));
  };

  const { data } = query;
  return (
    <Screen
      refreshing={query.isRefetching}
      onRefresh={() => void query.refetch()}
      foot={
        data ? (
          <Button type="primary" onPress={() => add(data)}>
            {t('switch.addL3')}
          </Button>
        ) : undefined
      }
    >
      <Reading
        query={query}
        isEmpty={({ l3ConfigList }) => !l3ConfigList.length}
        empty={<Empty icon="switch_new" title={t('switch.l3None')} text={t('switch.l3NoneTip')} />}
      >
        {(layer3) =>
          layer3.l3ConfigList.map((entry) => (
            <InterfaceCard
              key={`${entry.id ?? ''}${entry.iftype}${entry.l3Name}`}
              entry={entry}
              onEdit={() => edit(layer3, entry)}
              onDelete={() => confirmRemoval(entry)}
            />
          ))
        }
      </Reading>
      <LoadingModal visible={remove.isBusy} txt={t('switch.deleteLoading')} />
    </Screen>
  );
}
