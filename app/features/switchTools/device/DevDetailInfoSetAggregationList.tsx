import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { ask } from '#/components/overlay/ask';
import { Card } from '#/components/screen/Card';
import { Empty } from '#/components/screen/Empty';
import { Reading } from '#/components/screen/Reading';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { StatusBadge } from '#/components/screen/StatusBadge';
import { processError, reportSwitchChange } from '#/components/switch/switchPage';
import { toast } from '#/core/helpers/toast';
import type { ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { useWrite } from '#/core/useWrite';
import { readShownGroups, removeGroup, type ShownGroup, Unreached } from './groups';
import { ordersOf, panelOf, portsOf } from './panel';

/** A switch's aggregate ports with their members. */
export default function DevDetailInfoSetAggregationList({ route }: ScreenProps<'DevDetailInfoSetAggregationList'>) {
  const t = I18n.t;
  const { network, item, isEnableLoop, antiLoop } = route.params;
  useHeader({ title: t('switch.aggrPorts'), subtitle: item.aliasName });
  const key = ['switchGroups', item.serialNumber] as const;
  const read = useRead(key, () => readShownGroups(route.params));
  const ports = portsOf(panelOf(route.params));
  const membersOf = ({ lpid }: ShownGroup) => ports.filter(({ port }) => lpid.includes(port));

  const remove = useWrite(
    async ({ aggregateport }: ShownGroup) => {
      try {
        await removeGroup(route.params, aggregateport);
      } catch (error) {
        if (!(error instanceof Unreached)) throw error;
        await processError(network);
        return undefined;
      }
      const isShown = await reportSwitchChange('aggregationDel');
      if (isEnableLoop) antiLoop?.(false, false);
      return isShown;
    },
    key,
    (isShown) => {
      if (isShown !== undefined) toast.showCenterTips(t(isShown ? 'switch.aggrDelSus' : 'switch.aggrPortSusTip'));
    },
  );
  const confirm = (group: ShownGroup) => {
    const linked = membersOf(group).filter(({ linkDevMacArray }) => linkDevMacArray?.length);
    const { aggregateport: vlanValueEn } = group;
    ask({
      title: t('switch.sureDelAggr', { vlanValueEn }),
      message: linked.length ? t('switch.hasConnYi', { portstrEn: ordersOf(linked) }) : t('switch.aggrDelText'),
      buttons: [{ text: t('common.cancel') }, { text: t('common.delete'), onPress: () => remove.run(group) }],
    });
  };
  return (
    <Screen refreshing={read.isRefetching} onRefresh={() => void read.refetch()}>
      <Reading
        read={read}
        failure={t('switch.aggrUnread')}
        isEmpty={(groups) => !groups.length}
        empty={<Empty icon="lan" title={t('switch.aggrNone')} text={t('switch.aggrNoneText')} />}
      >
        {(groups) =>
          groups.map((group) => (
            <Card
              key={group.aggregateport}
              title={t('switch.aggrNumber', { number: group.aggregateport })}
              badge={group.isL3Ag ? <StatusBadge text={t('switch.l3Port')} tone="primary" /> : undefined}
            >
              <Rows>
                <Row
                  title={t('switch.portIs', {
                    lpidEn: membersOf(group)
                      .map(({ portName, order }) => portName ?? order)
                      .join(', '),
                  })}
                  note={group.isL3Ag ? t('switch.aggrRoutes') : undefined}
                />
              </Rows>
              {group.isL3Ag ? null : (
                <Button type="danger" size="middle" disabled={remove.isBusy} onPress={() => confirm(group)}>
                  {t('common.delete')}
                </Button>
              )}
            </Card>
          ))
        }
      </Reading>
    </Screen>
  );
}
