/*
 * Shows the groups that `readShownGroups` returns, one card for each, and fills in their ports by
 * matching numbers with the switch's panel. A deletion runs from the card's button through
 * `confirm` and its question to `remove`, which calls `removeGroup` inside `changeGroups`. The
 * read and the write use the same key, which ties the deletion to the list on the screen.
 */
import { useState } from 'react';
import { Text } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { ask } from '#/components/overlay/ask';
import { Card } from '#/components/screen/Card';
import { Empty } from '#/components/screen/Empty';
import { Reading } from '#/components/screen/Reading';
import { Screen } from '#/components/screen/Screen';
import { StatusBadge } from '#/components/screen/StatusBadge';
import { ordersOf, panelOf, portsOf } from '#/components/switch/panel';
import { type } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import { getDeviceName } from '#/core/helpers/deviceInfo';
import { toast } from '#/core/helpers/toast';
import type { ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { isMediumInUse } from '#/model/switch/portState';
import { changeGroups } from './changeSwitch';
import { DeleteButton } from './DeleteButton';
import { readShownGroups, removeGroup, type ShownGroup, switchGroupsKey } from './groups';
import { riskOfParting } from './joinRules';

/**
 * Lists a switch's aggregate ports with the ports that each of them joins. The user can delete them, except those that
 * have a layer-3 interface (`isL3Ag`).
 */
export default function DevDetailInfoSetAggregationList({ route }: ScreenProps<'DevDetailInfoSetAggregationList'>) {
  const t = I18n.t;
  const { item } = route.params;
  useHeader({ title: t('switch.aggrList'), subtitle: getDeviceName(item) });
  // The screen that adds a group passes the key from the same function to its write, so adding,
  // deleting and listing agree on it. A change to one of them has to reach the others.
  const key = switchGroupsKey(item);
  const query = useRead(key, () => readShownGroups(route.params));
  // Taken from the panel, not from the query. A port that fails `isMediumInUse` is left out of the
  // cards and of the warning, even if its number is in a group's `lpid`.
  const ports = portsOf(panelOf(route.params)).filter(isMediumInUse);
  /** Returns the ports of a group. `lpid`: their numbers. */
  const membersOf = ({ lpid }: ShownGroup) => ports.filter(({ port }) => lpid.includes(port));

  // `remove.isBusy` is one flag for the whole list; this number tells which card is meant. While
  // group 5 is being deleted, the buttons of 2 and 5 are both disabled, but only that of 5 shows
  // loading.
  const [removedNumber, setRemovedNumber] = useState<number>();
  const remove = useWrite(
    ({ aggregateport }: ShownGroup) => {
      // Set before the write begins, so that the right card shows loading. It isn't cleared
      // afterwards, since it has no effect unless `isBusy` is true.
      setRemovedNumber(aggregateport);
      return changeGroups(route.params, 'aggregationDel', () => removeGroup(route.params, aggregateport));
    },
    key,
    (isShown) => toast.showCenterTips(t(isShown ? 'switch.aggrDelSus' : 'switch.aggrPortSusTip')),
  );
  // Changes nothing by itself: the write starts only from the Delete button of the question, and
  // Cancel has no handler. The message is worked out from the group's ports at the moment of the
  // press.
  const confirm = (group: ShownGroup) => {
    ask({
      title: t('switch.sureDelAggr', { vlanValueEn: group.aggregateport }),
      message: riskOfParting(membersOf(group), route.params),
      buttons: [{ text: t('common.cancel') }, { text: t('common.delete'), onPress: () => remove.run(group) }],
    });
  };
  // Groups with a layer-3 interface get a badge and a note in place of the delete button, so
  // `confirm` can't be reached for them.
  return (
    <Screen refreshing={query.isRefetching} onRefresh={() => void query.refetch()}>
      <Reading
        query={query}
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
              more={
                group.isL3Ag ? undefined : (
                  <DeleteButton
                    disabled={remove.isBusy}
                    loading={remove.isBusy && removedNumber === group.aggregateport}
                    onPress={() => confirm(group)}
                  />
                )
              }
            >
              <Text style={type.text}>{t('switch.portIs', { lpidEn: ordersOf(membersOf(group)) })}</Text>
              {group.isL3Ag ? <Text style={type.note}>{t('switch.aggrRoutes')}</Text> : null}
            </Card>
          ))
        }
      </Reading>
    </Screen>
  );
}
