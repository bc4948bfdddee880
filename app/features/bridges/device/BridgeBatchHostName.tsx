import { useState } from 'react';
import { Text } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Card } from '#/components/screen/Card';
import { Empty } from '#/components/screen/Empty';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { Screen } from '#/components/screen/Screen';
import { useWayBack } from '#/components/screen/useWayBack';
import { type } from '#/components/theme';
import { useFormBaseline } from '#/core/changes/useFormBaseline';
import { useWrite } from '#/core/changes/useWrite';
import { toast } from '#/core/helpers/toast';
import { back, type ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { listed } from '#/core/text/phrases';
import { isNamedBridge, type WdsPairDevice, type WdsPairEntry } from '#/services/device/bridges/bridgeRecords';
import { demandChange, isElsewhere } from '../access/belonging';
import { checkEditPykDeviceName, getGroupName, getPykDeviceHostName, isHead } from '../access/bridgeNames';
import { bridgesKey, useBridge } from '../access/useBridge';
import { type Names, saveNames } from './saveNames';

/** Sorts the bridges at the cameras first: they are renamed before those on the way to them. */
const camerasFirst = (bridges: WdsPairDevice[]) => [...bridges].sort((a, b) => Number(isHead(a)) - Number(isHead(b)));

const nameOf = (bridge: WdsPairDevice) => (isNamedBridge(bridge) ? `${bridge.hostname}` : '');

/** Tells the bridges of a pair apart by their ends of the link and their models. */
const endAndModelOf = (bridge: WdsPairDevice) => {
  const end = I18n.t(isHead(bridge) ? 'netBridgeMng.videoSide' : 'netBridgeMng.cameraEnd');
  return listed([end, getPykDeviceHostName({ ...bridge, hostname: '' })]);
};

/**
 * Lets the user name all wireless bridges of a project on one page. Shows a fault at each name that is wrong or that a
 * bridge has refused.
 */
export default function BridgeBatchHostName({ route }: ScreenProps<'BridgeBatchHostName'>) {
  const t = I18n.t;
  const { params } = route;
  const { network, fromNimbo, wdsList = [], wdsListIdx = [] } = params;
  const runAtBridge = useBridge(params);
  const ownBridgesOf = (pair?: WdsPairEntry) =>
    pair?.list_pair.deviceList.filter((bridge) => !isElsewhere(bridge, network)) ?? [];
  const pairs = wdsListIdx
    .map((index) => ({ index, bridges: ownBridgesOf(wdsList[Number(index)]) }))
    .filter(({ bridges }) => bridges.length);
  const [before, setBefore] = useState<Names>(() =>
    Object.fromEntries(
      pairs.flatMap(({ bridges }) => camerasFirst(bridges).map((bridge) => [bridge.sn, nameOf(bridge)])),
    ),
  );
  const [names, setNames] = useState(before);
  /** What is wrong with a name, or why a bridge has not taken it. */
  const [faults, setFaults] = useState<Names>({});
  const form: Names = Object.fromEntries(Object.entries(names).map(([sn, name]) => [sn, name.trim()]));
  const { base, noteTry } = useFormBaseline(form, before);
  // An empty name counts only if the bridge had one before.
  const changedNames = Object.fromEntries(
    Object.entries(form).filter(([sn, name]) => name !== base[sn] && (name || before[sn])),
  );

  /** Writes the changed names. Closes the page if all bridges have taken theirs, otherwise shows the faults. */
  const save = useWrite(
    async () => {
      trackEvent(eventRecords.evBridgeBantchConfigHostName, undefined, { network, fromNimbo });
      await demandChange(params);
      noteTry();
      return { sentNames: changedNames, refusals: await saveNames(runAtBridge, changedNames) };
    },
    bridgesKey(network),
    ({ sentNames, refusals }) => {
      if (!Object.keys(refusals).length) {
        toast.showCenterTips(t('netBridgeMng.namesSaved'));
        return back(route);
      }
      const savedNames = Object.entries(sentNames).filter(([sn]) => !(sn in refusals));
      setBefore((current) => ({ ...current, ...Object.fromEntries(savedNames) }));
      setFaults(refusals);
    },
    { name: `names ${network.lnid}` },
  );
  useHeader({
    title: t('netBridgeMng.batchNote'),
    subtitle: network.networkName,
    onBack: useWayBack(route, Object.keys(changedNames).length > 0 && !save.isBusy),
  });
  const checkAndSave = () => {
    const wrongNames = Object.entries(changedNames)
      .map(([sn, name]) => [sn, checkEditPykDeviceName(name)])
      .filter(([, fault]) => fault);
    setFaults(Object.fromEntries(wrongNames));
    if (!wrongNames.length) save.run();
  };

  if (!pairs.length) {
    return (
      <Screen>
        <Empty title={t('netBridgeMng.noEquipmentPresent')} />
      </Screen>
    );
  }
  return (
    <Screen
      isLocked={save.isBusy}
      foot={
        <Button
          type="primary"
          loading={save.isBusy}
          disabled={!Object.keys(changedNames).length}
          onPress={checkAndSave}
        >
          {t('createNet.save')}
        </Button>
      }
    >
      <Text style={type.text}>{t('netBridgeMng.forConvenienceSubsequentMaintenance')}</Text>
      {pairs.map(({ index, bridges }) => (
        <Card key={index} title={getGroupName(bridges, index)}>
          {bridges.map((bridge) => (
            <Field key={bridge.sn} label={endAndModelOf(bridge)} error={faults[bridge.sn]}>
              <Input
                value={names[bridge.sn]}
                onChangeText={(name) => {
                  setNames((current) => ({ ...current, [bridge.sn]: name }));
                  setFaults(({ [bridge.sn]: _, ...otherFaults }) => otherFaults);
                }}
                placeholder={t('netBridgeMng.setupPosition')}
                clear
              />
            </Field>
          ))}
        </Card>
      ))}
    </Screen>
  );
}
