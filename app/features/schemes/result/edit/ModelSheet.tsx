import { useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { Button } from '#/components/kit/Button';
import { Press } from '#/components/kit/Press';
import { ModalSheet } from '#/components/overlay/ModalSheet';
import { SheetHead } from '#/components/overlay/SheetHead';
import { outlineColor, radius, size, space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import type { SchemeDeviceRow, SimilarModel } from '../../making/schemeRecords';
import { DevicePicture } from '../DevicePicture';
import { modelOf, modelsFor } from './withModel';

type Props = { isOpen: boolean; row: SchemeDeviceRow; onClosed: () => void; onChoose: (model: SimilarModel) => void };

/**
 * A sheet on which the user chooses another model for a device of a quote. It describes each one before he confirms it.
 */
export const ModelSheet = ({ isOpen, row, onClosed, onChoose }: Props) => (
  <ModalSheet isOpen={isOpen} position="bottom" swipeToClose={false} onClosed={onClosed} label={title()}>
    {(close) => (
      <>
        <SheetHead title={title()} onClose={close} />
        <Models
          row={row}
          onConfirm={(model) => {
            onChoose(model);
            close();
          }}
        />
      </>
    )}
  </ModalSheet>
);

const title = () => I18n.t('device.recommendDevice');

/**
 * Shows the model that the user has pressed, above a grid of all models to choose from, with a button that confirms it.
 */
function Models({ row, onConfirm }: { row: SchemeDeviceRow; onConfirm: (model: SimilarModel) => void }) {
  const [candidate, setCandidate] = useState(() => modelOf(row));
  return (
    <>
      <View style={styles.candidate}>
        <DevicePicture model={candidate.model} size={72} />
        <View style={styles.words}>
          <Text style={type.name}>{candidate.model}</Text>
          <Text numberOfLines={3} style={type.note}>
            {candidate.shotDesc}
          </Text>
        </View>
      </View>
      <ScrollView role="radiogroup" aria-label={title()} style={styles.list} contentContainerStyle={styles.grid}>
        {modelsFor(row).map((model) => {
          const isChosen = model.model === candidate.model;
          return (
            <View key={model.model} style={styles.cell}>
              <Press
                role="radio"
                aria-checked={isChosen}
                onPress={() => setCandidate(model)}
                style={[styles.model, isChosen && styles.chosen]}
              >
                <Text numberOfLines={2} style={[styles.name, isChosen && styles.chosenName]}>
                  {model.model}
                </Text>
              </Press>
            </View>
          );
        })}
      </ScrollView>
      <View style={styles.foot}>
        <Button type="primary" onPress={() => onConfirm(candidate)}>
          {I18n.t('common.confirm')}
        </Button>
      </View>
    </>
  );
}

const styles = StyleSheet.create({
  candidate: { flexDirection: 'row', alignItems: 'center', gap: space.l, paddingHorizontal: space.l },
  words: { flex: 1, gap: 2 },
  list: { flexGrow: 0, flexShrink: 1, marginTop: space.l },
  grid: { flexDirection: 'row', flexWrap: 'wrap', paddingHorizontal: space.m },
  cell: { width: '33.33%', padding: space.xs },
  model: {
    minHeight: size.touch,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: space.xs,
    borderWidth: 1,
    borderColor: outlineColor,
    borderRadius: radius.input,
  },
  chosen: { borderColor: Colors.primary5, backgroundColor: Colors.primary1 },
  name: { ...type.text, textAlign: 'center' },
  chosenName: { color: Colors.primary5, fontWeight: '600' },
  foot: { padding: space.l },
});
