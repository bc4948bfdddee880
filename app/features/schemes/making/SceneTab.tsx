/*
 * Starts a quote from a tile or from the stored draft. A tile either opens `WaySheet` or leads
 * directly to the first step. The draft comes from the query cache under `DRAFT_KEY`, which
 * `dropDraft` also updates, so the card disappears after discarding without any state here.
 */
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Button } from '#/components/kit/Button';
import { Press } from '#/components/kit/Press';
import { Card } from '#/components/screen/Card';
import { IconTile } from '#/components/screen/IconTile';
import { radius, shadow, space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { DRAFT_KEY, dropDraft, type QuoteDraft, readDraft } from './quoteDraft';
import { requestFor } from './schemeNeeds';
import { type SchemeScene, sceneLabel, schemeScenes } from './schemeScenes';
import { continueDraft, draftNote, openFirstStep } from './schemeSteps';
import { track } from './track';
import { WaySheet } from './WaySheet';

const words = (key: string) => I18n.t(`makeSchemes.${key}`);

/** Offers to continue an unfinished quote, or to discard it. */
const DraftCard = ({ draft, onDiscard }: { draft: QuoteDraft; onDiscard: () => void }) => (
  <Card title={words('continueTitle')}>
    <Text style={type.text}>{draftNote(draft)}</Text>
    <View style={styles.buttons}>
      <Button onPress={onDiscard} style={styles.button}>
        {words('discard')}
      </Button>
      <Button type="primary" onPress={() => continueDraft(draft)} style={styles.button}>
        {words('continue')}
      </Button>
    </View>
  </Card>
);

/**
 * Begins a new quote: the user chooses the kind of place that it is for, such as a hotel, and for most kinds also how
 * the quote is made. An unfinished quote can be continued or discarded.
 */
export function SceneTab() {
  // The draft is wrapped in an object because a query may not return undefined, which is what
  // `readDraft` gives if there is none. `quoteDraft.ts` writes the same shape under this key, so
  // both must change together.
  const { data, isPending } = useRead(DRAFT_KEY, async () => ({ draft: await readDraft() }));
  // Kept apart from `isChoosingWay`, so that the tile stays marked after the sheet has closed.
  const [selectedScene, setSelectedScene] = useState<SchemeScene>();
  const [isChoosingWay, setChoosingWay] = useState(false);
  const onPressScene = (scene: SchemeScene) => {
    track(eventRecords.SceneSelect, scene.type);
    setSelectedScene(scene);
    const hasSeveralWays = scene.isOpened;
    // With several ways, `WaySheet` makes the request itself and passes true for its fast way.
    // Here the request is made at once, with false.
    if (hasSeveralWays) setChoosingWay(true);
    else void openFirstStep(requestFor(scene, false));
  };
  // Nothing is drawn until the read has ended; otherwise a card that came late would push the
  // tiles down just as the user presses one.
  const draft = data?.draft;
  // The draft stands above the tiles.
  if (isPending) return null;
  // `WaySheet` is open exactly while it has a scene, so undefined closes it.
  return (
    <>
      {draft ? <DraftCard draft={draft} onDiscard={() => void dropDraft(draft.wish)} /> : null}
      <Text role="heading" style={type.title}>
        {words('whichPlace')}
      </Text>
      <View style={styles.tiles}>
        {schemeScenes.map((scene) => (
          <Press
            key={scene.id}
            onPress={() => onPressScene(scene)}
            style={[styles.tile, scene === selectedScene && styles.selected]}
            pressedStyle={styles.pressed}
          >
            <IconTile name={scene.icon} />
            <Text style={styles.label}>{sceneLabel(scene)}</Text>
          </Press>
        ))}
      </View>
      <WaySheet scene={isChoosingWay ? selectedScene : undefined} onClosed={() => setChoosingWay(false)} />
    </>
  );
}

/**
 * A basis of 40% puts two tiles in a line, since three would need 120%, and `flexGrow` fills the
 * rest. An odd last tile takes the whole line. The border has the colour of the background until
 * the tile is selected, so selecting changes no sizes.
 */
const styles = StyleSheet.create({
  buttons: { flexDirection: 'row', gap: space.m },
  button: { flex: 1 },
  tiles: { flexDirection: 'row', flexWrap: 'wrap', gap: space.m },
  tile: {
    flexGrow: 1,
    flexBasis: '40%',
    alignItems: 'center',
    gap: space.m,
    padding: space.l,
    borderRadius: radius.card,
    borderWidth: 1,
    borderColor: Colors.bg3,
    backgroundColor: Colors.bg3,
    ...shadow.card,
  },
  selected: { borderColor: Colors.primary5 },
  pressed: { backgroundColor: Colors.primary01 },
  label: { ...type.name, textAlign: 'center' },
});
