/*
 * Holds the access points, with their groups and levels, in local state that starts from the
 * route's params, and draws them in the groups read for the chosen kind of place and grouping. A
 * slider, a new kind of place and a new grouping each replace the list through the helpers in
 * `groups`. The pages for the last two hand their result back through `refreshCall`, so the edits
 * stay here. Nothing is written to the cloud here: the list goes on to `RoamOptimizeSend`,
 * together with `before` as it came in.
 */
import { useState } from 'react';
import { StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Slider } from '#/components/kit/Slider';
import { Card } from '#/components/screen/Card';
import { Reading } from '#/components/screen/Reading';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { useWayBack } from '#/components/screen/useWayBack';
import { type } from '#/components/theme';
import { navigate, push, type ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import { useRead } from '#/core/useRead';
import { type ConfItem, fillGroups, ungroupForScene, ungroupUnknown, withGroupLevels, withLevel } from './groups';
import { MAX_LEVEL, MIN_LEVEL } from './RoamOptimizeAp';
import { RoamProcessBar } from './RoamProcessBar';
import { readGroups } from './readGroups';

const words = (key: string, params?: object) => I18n.t(`roamOptimize.${key}`, params);

const SPACE_BESIDE_SLIDER = 120;
const MAX_SLIDER_WIDTH = 300;

type GroupProps = { group: ConfItem; finishSlide: (value: number) => void; editApGroup: () => void };

/**
 * Shows a group of access points with a slider for how far their signal reaches. An empty group has a button to fill
 * it.
 */
function Group({ group, finishSlide, editApGroup }: GroupProps) {
  // An empty group has no level, but then no slider is drawn either, so the default never shows.
  const { name, desc, list, level = MIN_LEVEL, levelData } = group;
  // A window 400 wide gives a slider of 280; from 420 on it stays at 300.
  const sliderWidth = Math.min(useWindowDimensions().width - SPACE_BESIDE_SLIDER, MAX_SLIDER_WIDTH);
  // A level without a name shows as the bare number. The names below the slider are spread evenly,
  // not placed at their values; JavaScript lists integer keys in ascending order, so they run from
  // low to high.
  return (
    <Card title={name} more={words('points', { count: list.length })}>
      {desc ? <Text style={type.note}>{desc}</Text> : null}
      {list.length ? (
        <>
          <View style={styles.line}>
            <Text style={type.text}>{words('signalCoverageStrength')}</Text>
            <Text style={type.label}>{levelData[level] ? `${level} · ${levelData[level]}` : level}</Text>
          </View>
          <View style={[styles.slider, { width: sliderWidth }]}>
            <Slider
              min={MIN_LEVEL}
              max={MAX_LEVEL}
              value={level}
              onChange={finishSlide}
              accessibilityLabel={labelled(name, words('signalCoverageStrength'))}
            />
            <View style={styles.line}>
              {Object.entries(levelData).map(([value, label]) => (
                <Text key={value} style={type.note}>
                  {label}
                </Text>
              ))}
            </View>
          </View>
        </>
      ) : (
        <Button onPress={editApGroup}>{words('pleaseSelectAp')}</Button>
      )}
    </Card>
  );
}

/**
 * Lets the user set how far the signal of each group of access points reaches. With `isEdit`, he can also change the
 * kind of place and the groups. "Save" opens the page that sends the settings.
 */
export default function RoamOptimizePage({ route }: ScreenProps<'RoamOptimizePage'>) {
  const { network, isEdit = false, sceneArr = {}, before } = route.params;
  const [sceneType, setSceneType] = useState(route.params.sceneType);
  const [selectType, setSelectType] = useState(route.params.selectType);
  // The way back compares this list with the params by reference, so an edit has to set a new
  // array instead of changing this one in place.
  const [apList, setApList] = useState(route.params.apList);
  // In a new configuration, "Back" only leads to the groups.
  const onBack = useWayBack(route, isEdit && apList !== route.params.apList);
  useHeader({ title: I18n.t('toolkit.roamingTuning'), subtitle: network.networkName, onBack });
  // The key names all that the read depends on, so another kind of place or grouping reads its own
  // groups.
  const query = useRead(['roamAbility', network.lnid, sceneType, selectType, 'levels', `${isEdit}`], () =>
    readGroups(network, { sceneType, selectType, isEdit }),
  );
  const { data } = query;

  // The slider may stop between two levels; `withLevel` rounds, so 5.5 is kept as 6, and leaves
  // the other groups alone.
  const finishSlide = (value: number, group: string) => {
    trackEvent(eventRecords.evRecodeToRoamSignalStrength);
    setApList(withLevel(apList, group, value));
  };
  const editScene = () => {
    trackEvent(eventRecords.evRecodeToRoamEditScenen);
    navigate('RoamSelectScene', {
      network,
      isEdit: true,
      sceneType,
      sceneArr,
      // `RoamSelectScene` calls this only for a different choice. The old groups don't exist in
      // the new kind of place, so the access points leave them, and the new `sceneType` makes
      // `useRead` read the groups that do.
      refreshCall: (scene) => {
        setApList(ungroupForScene(apList, scene));
        setSceneType(scene);
      },
    });
  };
  /** Opens the page that sorts the access points into groups, and takes over the groups that the user saves there. */
  const editApGroup = () => {
    trackEvent(eventRecords.evRecodeToRoamEditApGroup);
    // `navigate` could return to the `ApGroup` below.
    push('ApGroup', {
      network,
      isEdit: true,
      apList: apList.map((ap) => ({ ...ap })),
      sceneType,
      selectType: data?.selectType,
      before,
      // Levels come from this page's list: an access point that joins a group at level 4 gets 4,
      // and the first one in an empty group gets 10.
      refreshCall: (chosenType, newPoints) => {
        setApList(withGroupLevels(apList, newPoints));
        setSelectType(chosenType);
      },
    });
  };
  // "Save" is enabled by this list and also sends it, so both go by the groups that were read.
  // Until then there are none to go by.
  const groupedPoints = ungroupUnknown(apList, data?.groups ?? {});
  // The grouping sent is the one that came with the groups, so there is nothing to submit before
  // they are read.
  const submit = () => {
    if (data)
      navigate('RoamOptimizeSend', { network, sceneType, selectType: data.selectType, apList: groupedPoints, before });
  };
  return (
    <Screen
      top={isEdit ? undefined : <RoamProcessBar currentProcess="signalAdjust" />}
      foot={
        <Button type="primary" disabled={!groupedPoints.some(({ optimizeGroup }) => optimizeGroup)} onPress={submit}>
          {I18n.t('createNet.save')}
        </Button>
      }
    >
      {isEdit ? (
        <Rows>
          <Row title={I18n.t('createNet2.projType')} value={sceneArr[sceneType] ?? '--'} onPress={editScene} />
          <Row
            title={words('ApGroupType')}
            value={data?.firstSort[data.selectType] ?? '--'}
            onPress={data ? editApGroup : undefined}
          />
        </Rows>
      ) : (
        <Text style={type.text}>{words('apApSignalAdjustHint')}</Text>
      )}
      <Reading query={query}>
        {({ groups }) =>
          fillGroups(groups, apList).map((group) => (
            <Group
              key={group.type}
              group={group}
              finishSlide={(value) => finishSlide(value, group.type)}
              editApGroup={editApGroup}
            />
          ))
        }
      </Reading>
    </Screen>
  );
}

const styles = StyleSheet.create({
  line: { flexDirection: 'row', justifyContent: 'space-between' },
  slider: { alignSelf: 'center' },
});
