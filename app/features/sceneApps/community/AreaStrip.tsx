import { useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { Press } from '#/components/kit/Press';
import { ModalSheet } from '#/components/overlay/ModalSheet';
import { SheetHead } from '#/components/overlay/SheetHead';
import { radius, size, space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';

const AREAS_PER_PAGE = 5;

type Props = { areas: string[]; chosenIndex: number; onChoose: (index: number) => void };

/**
 * Draws a button for each of these areas, and marks the chosen one. `firstIndex`: the index of the first of them among
 * all areas.
 */
const AreaButtons = ({ areas, chosenIndex, onChoose, firstIndex = 0 }: Props & { firstIndex?: number }) =>
  areas.map((area, position) => {
    const index = firstIndex + position;
    const isChosen = index === chosenIndex;
    return (
      <Press
        key={index}
        role="radio"
        aria-checked={isChosen}
        onPress={() => onChoose(index)}
        style={[styles.choice, isChosen && styles.chosen]}
      >
        <Text numberOfLines={1} style={[type.text, isChosen && styles.chosenText]}>
          {area || '--'}
        </Text>
      </Press>
    );
  });

/**
 * Lets the user choose one of a few buildings or areas. If there are more, the button "..." opens a sheet with all of
 * them.
 */
export function AreaStrip({ areas, chosenIndex, onChoose }: Props) {
  const title = I18n.t('SmartCommunity.selectBuilding');
  const [isOpen, setOpen] = useState(false);
  const firstIndex = AREAS_PER_PAGE * Math.floor(chosenIndex / AREAS_PER_PAGE);
  return (
    <View style={styles.strip}>
      <ScrollView horizontal showsHorizontalScrollIndicator={false} style={styles.page}>
        <View role="radiogroup" aria-label={title} style={styles.strip}>
          <AreaButtons
            areas={areas.slice(firstIndex, firstIndex + AREAS_PER_PAGE)}
            firstIndex={firstIndex}
            chosenIndex={chosenIndex}
            onChoose={onChoose}
          />
        </View>
      </ScrollView>
      {areas.length > AREAS_PER_PAGE ? (
        <Press aria-label={title} onPress={() => setOpen(true)} style={styles.choice}>
          <Text style={type.text}>...</Text>
        </Press>
      ) : null}
      <ModalSheet
        isOpen={isOpen}
        position="bottom"
        coverScreen
        swipeToClose={false}
        label={title}
        onClosed={() => setOpen(false)}
      >
        {(close) => (
          <>
            <SheetHead title={title} onClose={close} />
            <ScrollView contentContainerStyle={styles.all} style={styles.sheet}>
              <AreaButtons
                areas={areas}
                chosenIndex={chosenIndex}
                onChoose={(index) => {
                  onChoose(index);
                  close();
                }}
              />
            </ScrollView>
          </>
        )}
      </ModalSheet>
    </View>
  );
}

const styles = StyleSheet.create({
  strip: { flexDirection: 'row', gap: space.s },
  page: { flex: 1 },
  choice: {
    minWidth: size.touch,
    maxWidth: '100%',
    height: size.touch,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: space.m,
    borderRadius: radius.tile,
    backgroundColor: Colors.bg1,
    outlineOffset: -2,
  },
  chosen: { backgroundColor: Colors.primary5 },
  chosenText: { color: Colors.white, fontWeight: '600' },
  sheet: { flexGrow: 0, flexShrink: 1 },
  all: { flexDirection: 'row', flexWrap: 'wrap', gap: space.s, padding: space.l },
});
