/*
 * Shows the scenes that the cloud offers and keeps the user's choice apart from the network's
 * present scene. The present one comes from the first programme in the store, the choice from
 * local state, and a scene is checked if it matches the choice or, without one, the present scene.
 * "Save" writes nothing itself but passes the checked scene to the callback in the route. Renaming
 * does write at once, and it changes the present scene, so the choice has to be fixed beforehand.
 */
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useSelector } from 'react-redux';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { lookOnlyNote } from '#/components/network/lookOnlyNote';
import { askName } from '#/components/overlay/askName';
import { Empty } from '#/components/screen/Empty';
import { Reading } from '#/components/screen/Reading';
import { Screen } from '#/components/screen/Screen';
import { space, type } from '#/components/theme';
import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { useWrite } from '#/core/changes/useWrite';
import { Constant } from '#/core/constants/Constant';
import { toast } from '#/core/helpers/toast';
import { back, type ScreenProps } from '#/core/navigation';
import type { StoreState } from '#/core/store/types';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import type { SmartSceneBusiness } from '#/model/scene/smart/initSmartScene';
import { programName } from '#/model/scene/smart/programName';
import { _initSmartSceneName } from '#/model/scene/smart/sceneKeyList';
import { getSmartSceneInt } from '#/services/cloud/smartScene';
import { callInTenant } from '#/services/cloud/tenants';
import { type Scene, SceneCard, SceneTile } from './SceneCard';
import { Suggestion } from './Suggestion';
import { COMMON, checkAlias, saveAlias } from './sceneAlias';

/** Returns a scene's name. The cloud has names only in English and Chinese. */
const titleOf = (sceneType: string, sceneTypeName: string) => {
  const presetName = _initSmartSceneName(sceneType).sceneName;
  // Each name stands in for the other if it is empty. With the locale "en-GB" the cloud's name
  // comes first, with "de" the preset one.
  return /^(en|zh)/.test(I18n.locale) ? sceneTypeName || presetName : presetName || sceneTypeName;
};

/**
 * Lets the user choose what kind of site a network is for, such as an office or a hotel, which decides the programmes
 * that it offers. "Save" hands the choice to the page that has opened this one. The general kind can be renamed.
 */
export default function SmartSceneSet({ route }: ScreenProps<'SmartSceneSet'>) {
  const t = I18n.t;
  const { network, setCurrentScene } = route.params;
  // Each programme tells the network's scene and the user's name for it.
  const [program] = useSelector(({ internet }: StoreState) => internet.smartSceneArray as SmartSceneBusiness[]);
  // The store's list can be empty. Then no scene is checked until the user chooses one.
  const currentKey = program?.scene;
  const [chosenKey, setChosenKey] = useState<string>();
  const query = useRead(['scenes', network.lnid], async () => {
    const { data } = await ensureSuccess(callInTenant(network, () => getSmartSceneInt(network)));
    return { scenes: data ?? [] };
  });
  useHeader({ title: t('NetSceneSmart.sceneSwitchTitle'), subtitle: network.networkName });

  // The choice is fixed before the write, because `saveAlias` changes the scene in the store. Say
  // the network is "HOTEL" and nothing is chosen: the choice becomes "HOTEL", the present scene
  // becomes the general one, and "Save" is enabled to go back to "HOTEL". In the other order
  // `currentKey` could no longer tell the two apart.
  const rename = useWrite(
    (alias: string) => {
      // The name makes the network "General" in the cloud. The chosen scene stays, and is set by "Save".
      setChosenKey((key) => key ?? currentKey);
      return saveAlias(network, alias);
    },
    [],
    () => {
      toast.showCenterTips(t('sceneApply.editAliasNameSuccess'));
    },
  );
  const alias = program?.alias ?? '';
  // The extra hint appears only if the network isn't of the general kind yet, as renaming then
  // changes its scene, too.
  const askForAlias = () =>
    askName({
      title: t('sceneApply.editName'),
      tips: currentKey === COMMON ? undefined : t('sceneApply.editNameDesc'),
      id: `scene ${network.lnid}`,
      name: alias,
      check: checkAlias,
      onConfirm: rename.run,
    });
  const scenes = (query.data?.scenes ?? []).map(({ sceneType, sceneTypeName, buinessList }) => ({
    key: sceneType,
    title: titleOf(sceneType, sceneTypeName),
    programs: (buinessList ?? []).map(({ businessId, businessName }) => programName(businessId, businessName)),
    isChecked: sceneType === (chosenKey ?? currentKey),
  }));
  const SceneChoice = Constant.isIntlVersion() ? SceneTile : SceneCard;
  const choose = (scene: Scene) => {
    trackEvent(eventRecords.evToggleScene, scene, { network });
    setChosenKey(scene.key);
  };
  // The scene is looked up in this render's `scenes`, so it is still found after the page has been
  // told to go back. The callback is optional, and without it the choice is dropped.
  const save = () => {
    back(route);
    const chosenScene = scenes.find(({ isChecked }) => isChecked);
    if (chosenScene) setCurrentScene?.(chosenScene);
  };
  // If there is a note, it takes the place of the "Save" button and renaming is switched off, so
  // neither of the two writes can be started.
  const lookOnly = lookOnlyNote(network);
  return (
    <Screen
      foot={
        scenes.length
          ? (lookOnly ?? (
              <Button type="primary" disabled={!chosenKey || chosenKey === currentKey} onPress={save}>
                {t('common.save')}
              </Button>
            ))
          : undefined
      }
    >
      <Reading query={query} isEmpty={() => !scenes.length} empty={<Empty title={t('NetSceneSmart.noScenes')} />}>
        {() => (
          <>
            <Text role="heading" style={type.text}>
              {t('NetSceneSmart.sceneSetTips')}
            </Text>
            <View role="radiogroup" aria-label={t('NetSceneSmart.sceneSwitchTitle')} style={styles.grid}>
              {scenes.map((scene) => (
                <SceneChoice
                  key={scene.key}
                  scene={scene}
                  onPress={() => choose(scene)}
                  {...(scene.key === COMMON && { alias, onRename: lookOnly ? undefined : askForAlias })}
                />
              ))}
            </View>
            <Suggestion network={network} />
          </>
        )}
      </Reading>
    </Screen>
  );
}

const styles = StyleSheet.create({ grid: { flexDirection: 'row', flexWrap: 'wrap', gap: space.s } });
