/*
 * Shows the static routes of a switch and lets the user delete them here or open the form that
 * adds or changes one. `useRead` supplies the list under a key, and the write for deletions is
 * given the same key. Deletions pass through `confirmRemoval`, for one route from its row and for
 * several from the foot of the page. In the choice of several, `isBatch` swaps the buttons of the
 * rows for marks, and `chosenRoutes` narrows the marks to routes that the present list still
 * holds.
 */
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { ask } from '#/components/overlay/ask';
import { LoadingModal } from '#/components/overlay/LoadingModal';
import { tell } from '#/components/overlay/tell';
import { Empty } from '#/components/screen/Empty';
import { LongRows } from '#/components/screen/LongRows';
import { Reading } from '#/components/screen/Reading';
import { Row } from '#/components/screen/Row';
import { Screen } from '#/components/screen/Screen';
import { StatusBadge } from '#/components/screen/StatusBadge';
import { space, type } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import { getDeviceName } from '#/core/helpers/deviceInfo';
import { toast } from '#/core/helpers/toast';
import { navigate, type ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import { useRead } from '#/core/useRead';
import { CardActions } from '../layer3/CardParts';
import { RouteKinds } from './RouteKinds';
import {
  isDefault,
  isNull,
  MAX_DELETED_ROUTES,
  readRoutes,
  removeRoutes,
  type StaticRouteEntry,
  staticRoutesKey,
  toggleRoute,
} from './staticRoutes';

/**
 * With `mark` set the row has no buttons, so `onEdit` and `onDelete` go unused until the choice of
 * several ends.
 */
type RowProps = {
  entry: StaticRouteEntry;
  /** Set while the user chooses several routes to delete. */
  mark?: { chosen: boolean; onPress: () => void };
  onEdit: () => void;
  onDelete: () => void;
};

/**
 * A static route in the list, with buttons to change and delete it. While the user chooses several routes to delete, it
 * has a mark instead.
 */
function RouteRow({ entry, mark, onEdit, onDelete }: RowProps) {
  const t = I18n.t;
  const { target, netmask, gateway, effective } = entry;
  // The buttons get this plain name. The title has a zero-width space after the slash, so that a
  // long address can wrap there.
  const name = `${target}/${netmask}`;
  // Compared as text, so 1 and '1' both count as reachable. A missing or null value means that the
  // state isn't known, and shows no badge; 0 becomes '0' and shows one.
  const isUnreachable = effective !== undefined && effective !== null && `${effective}` !== '1';
  return (
    <Row
      title={
        <View style={styles.head}>
          <Text style={styles.name}>{`${target}/\u200b${netmask}`}</Text>
          {isUnreachable ? <StatusBadge text={t('switch.l3StaticRouteUnReachable')} tone="warning" /> : null}
        </View>
      }
      note={[
        labelled(t('switch.l3RouteType'), t(isNull(entry) ? 'switch.l3NullRoute' : 'switch.l3NormalRoute')),
        labelled(t('switch.l3StaticRouteNethop'), gateway || '--'),
      ].join('\n')}
      {...(mark
        ? { ...mark, several: true }
        : { control: <CardActions name={name} onEdit={onEdit} onDelete={onDelete} /> })}
    />
  );
}

/** Lists the static routes of a switch. The user can add, change and delete them, also several at once (`isBatch`). */
export default function DevDetailL3StaticConfig({ route }: ScreenProps<'DevDetailL3StaticConfig'>) {
  const t = I18n.t;
  const { title, network, item, fromNimbo, productType, routeAbility } = route.params;
  useHeader({ title: title || t('devDetail.staticRouteConfig'), subtitle: getDeviceName(item) });
  // Built in the same way as in `useLostRoutes`. `fromNimbo` is part of it, which keeps a list
  // read through the cloud apart from one read at the switch.
  const key = staticRoutesKey(item, `${fromNimbo}`);
  const query = useRead(key, () => readRoutes(route.params));
  const [isBatch, setBatch] = useState(false);
  // Holds the entry objects themselves. They are compared by identity below, so an equal copy of a
  // marked route doesn't count as marked.
  const [markedRoutes, setMarkedRoutes] = useState<StaticRouteEntry[]>([]);
  const context = { network, item, productType };
  const routes = query.data?.l3StaticRouteList ?? [];
  // A marked route may have gone since.
  const chosenRoutes = markedRoutes.filter((entry) => routes.includes(entry));

  // Clears the marks along with the mode, so that the next choice starts with none.
  const endBatch = () => {
    setBatch(false);
    setMarkedRoutes([]);
  };
  /** Deletes these routes, and ends the choice of several. */
  const remove = useWrite(async (removedRoutes: StaticRouteEntry[]) => {
    // Reported before the attempt, so a deletion that fails is counted too.
    trackEvent(eventRecords.evSwitchClickL3StaticRouteDelete, { fromNimbo, isBatch }, context);
    try {
      await removeRoutes(route.params, removedRoutes);
    } finally {
      // Runs after a failure as well, and the error still reaches `useWrite`. The user then has to
      // choose again from the current list.
      endBatch();
    }
  }, key);

  /** Asks before routes are deleted. Warns if the default route is among them, which leads to the Internet. */
  const confirmRemoval = (removedRoutes: StaticRouteEntry[]) => {
    // The buttons of a row exist only outside the choice of several, so `isBatch` also tells
    // whether one route or a group is meant.
    const question = t(isBatch ? 'switch.l3StaticBatchDeleteConfirm' : 'switch.l3StaticDeleteTips');
    // An empty warning is filtered out of the message, which then has no blank line at its end.
    const warning = removedRoutes.some(isDefault) ? t('switch.l3DefaultRouteGone') : '';
    ask({
      title: t('common.notice'),
      message: [question, warning].filter(Boolean).join('\n'),
      buttons: [
        { text: t('common.cancel'), onPress: () => setBatch(false) },
        { text: t('common.confirm'), onPress: () => remove.run(removedRoutes) },
      ],
    });
  };
  /** Marks a route for deletion, or removes its mark. Says so if too many are marked. */
  const toggle = (entry: StaticRouteEntry) => {
    // Starts from `chosenRoutes` and not from `markedRoutes`, so routes that have gone don't use
    // up the limit. With ten marked and one of them gone, nine count and another can be chosen.
    const newRoutes = toggleRoute(chosenRoutes, entry, routes);
    // Only a refusal is `undefined`. An empty array is truthy, so the last mark can be removed.
    if (newRoutes) setMarkedRoutes(newRoutes);
    else toast.showCenterTips(t('switch.l3BatchDeleteMaxNumTips', { total: MAX_DELETED_ROUTES }));
  };
  /** Opens the form for a route, or for a new one. */
  const open = (routeConfig?: StaticRouteEntry) => {
    const { evSwitchClickL3StaticRouteAdd: adds, evSwitchClickL3StaticRouteEdit: edits } = eventRecords;
    trackEvent(routeConfig ? edits : adds, { fromNimbo }, context);
    // `title` has to follow the spread, or the form would be handed the title of this screen.
    navigate('DevDetailL3StaticConfigAdd', {
      ...route.params,
      title: undefined,
      l3StaticRouteList: routes,
      routeConfig,
    });
  };
  /** Opens the form for a new route, or says that the switch can't have more. */
  const add = () => {
    // Without a known limit the number is infinite and the form opens. With a limit of 8, it opens
    // at 7 routes and is refused at 8.
    const { ipv4RouteNum: total = Number.POSITIVE_INFINITY } = routeAbility ?? {};
    if (routes.length < total) return open();
    tell('common.notice', t('switch.l3StaticRouteNumberLimitTips', { total }), [{ text: t('common.gotit') }]);
  };

  // Deleting is disabled while nothing is chosen, so `confirmRemoval` doesn't get an empty list
  // from here. The choice of several is offered only if there are routes.
  const foot = isBatch
    ? [
        <Button key="cancel" onPress={endBatch}>
          {t('common.cancel')}
        </Button>,
        <Button key="delete" type="danger" disabled={!chosenRoutes.length} onPress={() => confirmRemoval(chosenRoutes)}>
          {[t('common.deleteSelected'), `(${chosenRoutes.length})`].join(' ')}
        </Button>,
      ]
    : [
        ...(routes.length
          ? [
              <Button key="several" onPress={() => setBatch(true)}>
                {t('common.betDelete')}
              </Button>,
            ]
          : []),
        <Button key="add" type="primary" onPress={add}>
          {t('switch.l3StaticRouteAdd')}
        </Button>,
      ];
  // The page itself scrolls only while it has no routes to show; otherwise `LongRows` fills it.
  // The foot appears once the routes are read, since the limit for new ones is counted on them.
  return (
    <Screen scroll={!routes.length} foot={query.data ? foot : undefined}>
      <Reading
        query={query}
        isEmpty={({ l3StaticRouteList }) => !l3StaticRouteList.length}
        empty={
          <>
            <RouteKinds />
            <Empty icon="wangluo" title={t('switch.l3NoRoutes')} text={t('switch.l3NoRoutesTip')} />
          </>
        }
      >
        {({ l3StaticRouteList }) => (
          <LongRows
            data={l3StaticRouteList}
            extraData={[isBatch, chosenRoutes]}
            keyExtractor={(entry, index) => `${entry.id ?? index}`}
            ListHeaderComponent={
              <View style={styles.above}>
                <RouteKinds />
              </View>
            }
            renderRow={(entry) => (
              <RouteRow
                entry={entry}
                mark={isBatch ? { chosen: chosenRoutes.includes(entry), onPress: () => toggle(entry) } : undefined}
                onEdit={() => open(entry)}
                onDelete={() => confirmRemoval([entry])}
              />
            )}
          />
        )}
      </Reading>
      <LoadingModal visible={remove.isBusy} txt={t('switch.deleteLoading')} />
    </Screen>
  );
}

/**
 * `flexShrink` lets a long destination wrap within the row, and `flexWrap` moves the badge below
 * it when both don't fit side by side.
 */
const styles = StyleSheet.create({
  name: { ...type.row, flexShrink: 1 },
  head: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: space.s },
  above: { paddingBottom: space.m },
});
