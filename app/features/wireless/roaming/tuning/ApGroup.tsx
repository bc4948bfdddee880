/*
 * Shows one tab for each way of grouping, and below it the groups of the chosen way with their
 * numbers of access points. The ways are read first, and the group names depend on the chosen one.
 * Pressing a group opens the picker, whose result goes into `pointsByType`, the page's working
 * copy. Nothing is sent to the network here: the groups leave the page through the parameters of
 * the next one or through `refreshCall`.
 */
import { useState } from 'react';
import { Text } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Reading } from '#/components/screen/Reading';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { Tabs } from '#/components/screen/Tabs';
import { useWayBack } from '#/components/screen/useWayBack';
import { type } from '#/components/theme';
import { back, navigate, type ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { ungrouped, ungroupUnknown, withMembers } from './groups';
import { RoamApPicker } from './RoamApPicker';
import type { RoamOptimizeAp } from './RoamOptimizeAp';
import { RoamProcessBar } from './RoamProcessBar';
import { readGroupNames, readGroupTypes } from './readGroups';

const words = (key: string, params?: object) => I18n.t(`roamOptimize.${key}`, params);

/**
 * Lets the user choose a way of grouping the network's access points, and the access points of each group. The button
 * opens the next page, or with `isEdit` hands the groups back to the page that opened this one.
 */
export default function ApGroup({ route }: ScreenProps<'ApGroup'>) {
  const { network, isEdit, sceneType, apList, selectType, before, refreshCall } = route.params;
  const [hasChanged, setChanged] = useState(false);
  const onBack = useWayBack(route, hasChanged);
  useHeader({ title: I18n.t('toolkit.roamingTuning'), subtitle: network.networkName, onBack });
  // The groups' key extends this one by the way of grouping, so each tab has a read of its own.
  const key = ['roamAbility', network.lnid, sceneType];
  const types = useRead(key, async () => ({ types: await readGroupTypes(network, sceneType) }));
  const [chosenType, setChosenType] = useState(selectType);
  // The user's tab comes first, then the way given by the opening page, then the first one read.
  // It is '' until the ways have arrived, and the read below then gives no groups without asking
  // for any.
  const groupType = chosenType ?? Object.keys(types.data?.types ?? {})[0] ?? '';
  const groups = useRead([...key, groupType], async () => ({
    groups: groupType ? await readGroupNames(network, sceneType, groupType) : {},
  }));
  /** The access points, by the way in which they are grouped. */
  const [pointsByType, setPointsByType] = useState<Record<string, RoamOptimizeAp[]>>(
    selectType ? { [selectType]: apList } : {},
  );
  // A way without an entry starts from all access points passed through `ungrouped`. If the page
  // opens with one way and the user switches to another, the groups of the first stay in
  // `pointsByType` and are there again on switching back.
  const points = pointsByType[groupType] ?? apList.map(ungrouped);
  /** The group whose access points the user is choosing. */
  const [openGroup, setOpenGroup] = useState('');

  // Empty until the names have been read, so `names` and `groupedPoints` are worked out from no
  // groups until then.
  const knownGroups = groups.data?.groups ?? {};
  const names = Object.fromEntries(Object.entries(knownGroups).map(([group, { name }]) => [group, name]));
  // This list decides whether the button is enabled, and it is what leaves the page. The rows and
  // the picker use `points` instead.
  const groupedPoints = ungroupUnknown(points, knownGroups);

  const chooseType = (type: string) => {
    // Usage reports distinguish two ways: by place and by kind of access point.
    trackEvent(/area|zone/i.test(type) ? eventRecords.evRecodeToRoamZoneType : eventRecords.evRecodeToRoamApType);
    // Leaves `hasChanged` alone: looking at another tab doesn't count as a change, but confirming
    // the picker does.
    setChosenType(type);
  };
  const continueOrSave = () => {
    if (!isEdit) {
      return navigate('RoamOptimizePage', { network, sceneType, selectType: groupType, apList: groupedPoints, before });
    }
    // The opening page receives the groups before this one closes. Only the way shown is handed
    // back; choices made under other tabs are dropped with the page.
    refreshCall?.(groupType, groupedPoints);
    back(route);
  };
  return (
    <Screen
      top={
        <>
          {isEdit ? null : <RoamProcessBar currentProcess="apGroup" />}
          {types.data ? (
            <Tabs
              tabs={Object.entries(types.data.types).map(([value, label]) => ({ value, label }))}
              value={groupType}
              onChange={chooseType}
            />
          ) : null}
        </>
      }
      foot={
        <Button type="primary" disabled={!groupedPoints.some(({ isChoose }) => isChoose)} onPress={continueOrSave}>
          {I18n.t(isEdit ? 'createNet.save' : 'createNet.nextStep')}
        </Button>
      }
    >
      <Text style={type.text}>{words('roamGroupApHint')}</Text>
      <Reading query={types} failure={words('getRoamOptimizeApSortFail')}>
        {() => (
          <Reading query={groups} failure={words('getRoamOptimizeApSortFail')}>
            {(data) => (
              <Rows>
                {Object.entries(data.groups).map(([group, { name, desc }]) => (
                  <Row
                    key={group}
                    title={name}
                    note={desc}
                    value={words('points', {
                      count: points.filter(({ optimizeGroup }) => optimizeGroup === group).length,
                    })}
                    onPress={() => {
                      trackEvent(eventRecords.evRecodeToRoamSelectAp);
                      // The group's key also opens the picker, as `isShow` is derived from it; ''
                      // closes it.
                      setOpenGroup(group);
                    }}
                  />
                ))}
              </Rows>
            )}
          </Reading>
        )}
      </Reading>
      <RoamApPicker
        isShow={!!openGroup}
        apList={points}
        selectSecondType={openGroup}
        names={names}
        cancelCallBack={() => setOpenGroup('')}
        successCallBack={(chosenSns) => {
          // Replaces only the entry of the current way, so choices under the other tabs survive.
          // The first choice under a tab creates its entry from the ungrouped list.
          setPointsByType({ ...pointsByType, [groupType]: withMembers(points, openGroup, chosenSns) });
          // Set on every confirmation, even if the same access points were chosen again.
          setChanged(true);
          setOpenGroup('');
        }}
      />
    </Screen>
  );
}
