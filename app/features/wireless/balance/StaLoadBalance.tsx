import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Iconfont } from '#/components/icon/Iconfont';
import { Button } from '#/components/kit/Button';
import { Press } from '#/components/kit/Press';
import { ask } from '#/components/overlay/ask';
import { askToConfirm } from '#/components/overlay/askToConfirm';
import { LoadingModal } from '#/components/overlay/LoadingModal';
import { Empty } from '#/components/screen/Empty';
import { MultiSelectList } from '#/components/screen/MultiSelectList';
import { Notice } from '#/components/screen/Notice';
import { Reading } from '#/components/screen/Reading';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { size, space, type } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import { Colors } from '#/core/constants/Colors';
import { navigate, type ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import { useRead } from '#/core/useRead';
import { mayWrite } from '#/model/share/isShared';
import type { BalanceGroup } from '#/services/cloud/loadBalance';
import { BalanceHelp } from './BalanceHelp';
import { balanceGroupsKey, deleteGroups, MAX_GROUPS, readGroups } from './balanceGroups';
import { explain } from './explain';
import { FLOW } from './groupRules';

const words = (key: string, params?: object) => I18n.t(`StaLoadBalance.${key}`, params);

const noteOf = ({ mode, deviceList }: BalanceGroup) =>
  [
    labelled(words('mode'), words(mode === FLOW ? 'loadByFlow' : 'loadBySta')),
    labelled(words('apMembers'), deviceList.length),
  ].join('\n');

/**
 * Lists the groups of access points among which the controller distributes clients. The user can add, edit and delete
 * groups, also several at once.
 */
export default function StaLoadBalance({ route }: ScreenProps<'StaLoadBalance'>) {
  const { network, fromNimbo } = route.params;
  const target = { network, fromNimbo };
  const isReadOnly = fromNimbo && mayWrite(network) === false;
  const [isHelping, setHelping] = useState(false);
  useHeader({
    title: words('title'),
    subtitle: network.networkName,
    right: { label: words('help'), icon: 'help-circle', onPress: () => setHelping(true) },
  });
  const key = balanceGroupsKey(network);
  const query = useRead([...key, `${fromNimbo}`], async () => ({ groups: await readGroups(target) }));
  const groups = query.data?.groups ?? [];

  const [isMarking, setMarking] = useState(false);
  const [markedNames, setMarkedNames] = useState<string[]>([]);
  const endMarking = () => {
    setMarking(false);
    setMarkedNames([]);
  };
  const remove = useWrite(
    (names: string[]) => deleteGroups(target, names),
    key,
    () => setMarkedNames([]),
  );

  const add = () => {
    if (groups.length >= MAX_GROUPS) return explain(words('maxLoadBalanceGroup'));
    trackEvent(eventRecords.evApLBClickAdd, {}, target);
    navigate('StaLoadBalanceAdd', { ...target, balanceList: groups, isEdit: false });
  };
  const edit = (loadbalance: BalanceGroup) => {
    trackEvent(eventRecords.evApLBEdit, {}, target);
    navigate('StaLoadBalanceAdd', { ...target, balanceList: groups, isEdit: true, loadbalance });
  };
  const askToRemove = ({ groupName }: BalanceGroup) =>
    askToConfirm(words('deleteGroupConfirm', { groupName }), () => {
      trackEvent(eventRecords.evApLBDelete, {}, target);
      remove.run([groupName]);
    });
  /** Asks the user whether to delete the marked groups, and deletes them if he confirms. */
  const askToRemoveMarked = () =>
    ask({
      title: I18n.t('common.notice'),
      message: words('deleteSelectGroupConfirm'),
      buttons: [
        // The marks are kept for the next time.
        { text: I18n.t('common.cancel'), onPress: () => setMarking(false) },
        {
          text: I18n.t('common.confirm'),
          onPress: () => {
            trackEvent(eventRecords.evApLBBatchDelete, {}, target);
            setMarking(false);
            // Leaves out marked groups that have disappeared from the list meanwhile.
            remove.run(groups.map(({ groupName }) => groupName).filter((name) => markedNames.includes(name)));
          },
        },
      ],
    });

  const deleteText = `${words('deleteSelectGroup')} (${markedNames.length})`;
  const buttons = isMarking
    ? [
        <Button key="deleteMarked" type="danger" onPress={askToRemoveMarked}>
          {deleteText}
        </Button>,
      ]
    : [
        <Button key="several" onPress={() => setMarking(true)}>
          {words('batchDelete')}
        </Button>,
        <Button key="add" type="primary" onPress={add}>
          {words('addGroup')}
        </Button>,
      ];
  return (
    <Screen
      foot={groups.length && !isReadOnly ? buttons : undefined}
      refreshing={query.isRefetching}
      onRefresh={() => void query.refetch()}
    >
      {isReadOnly ? <Notice tone="primary" text={I18n.t('projectV2.onlyReadSharedProject')} /> : null}
      <Reading
        query={query}
        failure={words('notRead')}
        isEmpty={() => !groups.length}
        empty={
          <>
            <Empty
              icon="scale-balance"
              title={words('emptyTipTitle')}
              text={words('emptyTips')}
              action={isReadOnly ? undefined : words('addLoadGroups')}
              onAction={add}
            />
            <Text style={styles.warning}>{words('emptyTips2')}</Text>
          </>
        }
      >
        {() => (
          <>
            <View style={styles.head}>
              <Text role="heading" style={styles.title}>
                {words('loadBalanceGroup')}
              </Text>
              {isMarking ? (
                <Press reach={12} onPress={endMarking}>
                  <Text style={styles.action}>{I18n.t('common.cancel')}</Text>
                </Press>
              ) : null}
            </View>
            {isMarking ? (
              <MultiSelectList
                items={groups}
                idOf={({ groupName }) => groupName}
                marked={markedNames}
                onChange={(names) => setMarkedNames(names.map(String))}
              >
                {(group, choice) => <Row title={group.groupName} note={noteOf(group)} {...choice} />}
              </MultiSelectList>
            ) : (
              <Rows>
                {groups.map((group) => (
                  <Row
                    key={group.groupName}
                    title={group.groupName}
                    note={noteOf(group)}
                    control={
                      isReadOnly ? undefined : (
                        <View style={styles.icons}>
                          <GroupButton icon="pencil" label={words('editGroup')} group={group} onPress={edit} />
                          <GroupButton icon="delete" label={words('deleteGroup')} group={group} onPress={askToRemove} />
                        </View>
                      )
                    }
                  />
                ))}
              </Rows>
            )}
          </>
        )}
      </Reading>
      <LoadingModal visible={remove.isBusy} txt={words('deleteLoading')} />
      <BalanceHelp isOpen={isHelping} onClose={() => setHelping(false)} />
    </Screen>
  );
}

type GroupButtonProps = { icon: string; label: string; group: BalanceGroup; onPress: (group: BalanceGroup) => void };

const GroupButton = ({ icon, label, group, onPress }: GroupButtonProps) => (
  <Press aria-label={labelled(label, group.groupName)} onPress={() => onPress(group)} style={styles.icon}>
    <Iconfont name={icon} size={20} color={Colors.text2} />
  </Press>
);

const styles = StyleSheet.create({
  warning: { ...type.note, color: Colors.danger5, textAlign: 'center', paddingHorizontal: space.l },
  head: { flexDirection: 'row', alignItems: 'center', gap: space.m },
  title: { ...type.header, flex: 1 },
  action: { ...type.label, color: Colors.primary5 },
  icons: { flexDirection: 'row', marginRight: -space.m },
  icon: { width: size.touch, height: size.touch, alignItems: 'center', justifyContent: 'center' },
});
