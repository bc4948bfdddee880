import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Screen } from '#/components/screen/Screen';
import { space, type } from '#/components/theme';
import { Refused } from '#/core/changes/ensureSuccess';
import { useWrite } from '#/core/changes/useWrite';
import { Colors } from '#/core/constants/Colors';
import { toast } from '#/core/helpers/toast';
import { push, type ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { keepChosenScene } from '#/model/prepare/networkScene';
import { setSceneTipStatus } from '#/model/scene/config/sceneRecords';
import { allSceneList, preselectedIndexFor } from '#/model/scene/sceneTables';
import { setSceneType } from '#/model/scene/setSceneType';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { SceneListPicker } from './SceneListPicker';

/** Tells the cloud a network's scene. Returns false if it refuses. */
const sendSceneType = async (network: NetworkRecord, nimboKey: string) => {
  try {
    await setSceneType(network, nimboKey);
    return true;
  } catch (error) {
    if (error instanceof Refused) return false;
    throw error;
  }
};

/**
 * Lets the user choose what kind of site a network is for, such as an office or a hotel, if it has none yet. Stores the
 * choice in the cloud, and then opens the page that waits for the network's devices.
 */
export default function PageSceneSelector({ route }: ScreenProps<'PageSceneSelector'>) {
  const { network, isFirstEnter, opsid } = route.params;
  const [sceneIndex, setSceneIndex] = useState(() => preselectedIndexFor(network.sceneType));
  const names = allSceneList.map(({ name }) => name);
  useHeader({ title: I18n.t('sceneSelector.projectSceneSelect') });
  // Notes that the user has seen the choice.
  useEffect(() => setSceneTipStatus(network), [network]);

  const submit = useWrite(
    async () => {
      const { key = network.networkScene ?? '', nimboKey = '' } = allSceneList[sceneIndex] ?? {};
      if (!(await sendSceneType(network, nimboKey))) return undefined;
      await keepChosenScene(network, nimboKey);
      trackEvent(eventRecords.evSelectScene, { scene: nimboKey }, { network });
      return key;
    },
    [],
    (sceneSelected) => {
      if (sceneSelected === undefined) return toast.showCenterTips(I18n.t('PageSceneSelector.setFailed'), 2000);
      push('PageTopoFind', { network, fromNimbo: true, sceneSelected, isFirstEnter, opsid });
    },
  );
  return (
    <Screen
      isLocked={submit.isBusy}
      foot={
        <Button type="primary" loading={submit.isBusy} onPress={submit.run}>
          {I18n.t('PageSceneSelector.hasSelected')}
        </Button>
      }
    >
      <Text style={type.text}>{I18n.t('PageSceneSelector.topTip')}</Text>
      <View style={styles.list}>
        <SceneListPicker
          dataList={names}
          initItem={names[sceneIndex]}
          onPickerChange={(name) => setSceneIndex(names.indexOf(name))}
        />
      </View>
    </Screen>
  );
}

const styles = StyleSheet.create({
  // As wide as the screen.
  list: { marginHorizontal: -space.l, backgroundColor: Colors.bg3 },
});
