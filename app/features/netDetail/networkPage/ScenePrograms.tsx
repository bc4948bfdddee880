import { useEffect, useRef, useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { Press } from '#/components/kit/Press';
import { useTabStrip } from '#/components/screen/useTabStrip';
import { radius, space, type } from '#/components/theme';
import { Unanswered } from '#/core/changes/ensureSuccess';
import { Colors } from '#/core/constants/Colors';
import { afterDrawing } from '#/core/helpers/time';
import { toast } from '#/core/helpers/toast';
import { navigate } from '#/core/navigation';
import { reasonOf } from '#/core/reasonOf';
import { I18n } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
import { sceneProgramKeyList } from '#/model/scene/sceneTables';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { changePurpose } from './changePurpose';
import { chooseProgram, type SceneProgramRow, usePrograms } from './programs';
import { readAnew } from './readNetwork';

/** Gives the network another scene, and reads it again. */
const changeScene = async (network: NetworkRecord, scene: { key: string }) => {
  try {
    await changePurpose(network, scene.key);
  } catch (error) {
    const failure = error instanceof Unanswered ? '' : I18n.t('NetSceneSmart.switchSceneFailed');
    return toast.showCenterTips(sentences(failure, reasonOf(error)), 3000);
  }
  await readAnew(network);
};

type StripProps = {
  rows: SceneProgramRow[];
  /** The name of the tab that the user has just pressed, in this line or another. It is drawn as chosen at once. */
  pressedName?: string;
  onPress: (row: SceneProgramRow) => void;
};

/**
 * Shows what can be set up on the network, such as cameras, as tabs in one line, which scrolls sideways to the chosen
 * one.
 */
function Strip({ rows, pressedName, onPress }: StripProps) {
  const chosenRow = rows.find(({ name }) => name === pressedName) ?? rows.find(({ isChecked }) => isChecked);
  const { strip, noteOffset } = useTabStrip(chosenRow?.name, space.xxl * 2);
  return (
    <ScrollView ref={strip} horizontal showsHorizontalScrollIndicator={false} style={styles.strip}>
      <View role="tablist" style={styles.programs}>
        {rows.map((row) => (
          <Press
            key={row.name}
            role="tab"
            aria-selected={row === chosenRow}
            onPress={() => onPress(row)}
            onLayout={noteOffset(row.name)}
            style={[styles.program, row === chosenRow && styles.chosen]}
          >
            <Text style={[type.label, row === chosenRow && styles.chosenText]}>{row.name}</Text>
          </Press>
        ))}
      </View>
    </ScrollView>
  );
}

/**
 * Shows what can be set up for the network's kind of place, such as cameras or television, as tabs. The page below
 * shows the chosen one. A group has a second line of tabs. One tab opens a page instead, on which the user chooses
 * another kind of place.
 */
export function ScenePrograms({ network }: { network: NetworkRecord }) {
  const programs = usePrograms(network);
  const [pressedName, setPressedName] = useState<string>();
  const cancelPage = useRef(() => {});
  const firstProgram = programs?.[0];
  // biome-ignore lint/correctness/useExhaustiveDependencies: each visit begins with the first tab, the network itself
  useEffect(() => {
    if (firstProgram && !firstProgram.isChecked) chooseProgram(network, firstProgram.name);
  }, []);
  // A grey shape keeps the place of the tabs until they are read. Networks that aren't in the cloud have no such tabs.
  const isInCloud = !!network.nimboGroupId;
  if (!programs) return isInCloud ? <View style={[styles.program, styles.toCome]} /> : null;
  // A single tab is only shown where the grey shape was: without it, the page would jump up.
  if (programs.length < 2 && !isInCloud) return null;
  const press = (row: SceneProgramRow, level?: 'sub') => {
    if (row.key === sceneProgramKeyList.set.key) {
      return navigate('SmartSceneSet', { network, setCurrentScene: (scene) => void changeScene(network, scene) });
    }
    // The page below takes longer to draw than the tab. That of a tab pressed just before isn't drawn any more.
    setPressedName(row.name);
    cancelPage.current();
    cancelPage.current = afterDrawing(() => {
      chooseProgram(network, row.name, level);
      setPressedName(undefined);
    });
  };
  const programsOfGroup = programs.find(({ isChecked }) => isChecked)?.subList ?? [];
  return (
    <>
      <Strip rows={programs} pressedName={pressedName} onPress={(row) => press(row)} />
      {/* A single programme is chosen already. */}
      {programsOfGroup.length > 1 ? (
        <Strip rows={programsOfGroup} pressedName={pressedName} onPress={(row) => press(row, 'sub')} />
      ) : null}
    </>
  );
}

const styles = StyleSheet.create({
  strip: { flexGrow: 0, marginHorizontal: -space.l },
  programs: { flexDirection: 'row', gap: space.s, paddingHorizontal: space.l },
  program: {
    minHeight: 40,
    justifyContent: 'center',
    paddingHorizontal: space.l,
    borderRadius: radius.full,
    backgroundColor: Colors.bg3,
  },
  toCome: { width: 96, backgroundColor: Colors.line2 },
  chosen: { backgroundColor: Colors.primary5 },
  chosenText: { color: Colors.white },
});
