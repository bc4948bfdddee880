import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { Button } from '#/components/kit/Button';
import { ModalSheet } from '#/components/overlay/ModalSheet';
import { SheetHead } from '#/components/overlay/SheetHead';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { space } from '#/components/theme';
import { I18n } from '#/core/text/I18n';
import { allSceneList } from '#/model/scene/sceneTables';

type Props = { isOpen: boolean; onClose: () => void; onResult: (choice: { selectChannel: string } | null) => void };

/**
 * Asks the user in what kind of place he has tested the Wi-Fi. He may go on without an answer: then `onResult` gets
 * null.
 */
export function SceneSheet({ isOpen, onClose, onResult }: Props) {
  const [chosenKey, setChosenKey] = useState('');
  const scene = allSceneList.find(({ key }) => key === chosenKey);
  const title = I18n.t('netRoaming.scenePlaceholder');
  return (
    <ModalSheet isOpen={isOpen} position="bottom" label={title} onDismiss={onClose}>
      <SheetHead title={title} onClose={onClose} />
      <ScrollView contentContainerStyle={styles.list}>
        <Rows>
          {allSceneList.map(({ key, name }) => (
            <Row
              key={key}
              title={name}
              chosen={key === chosenKey}
              onPress={() => setChosenKey(key === chosenKey ? '' : key)}
            />
          ))}
        </Rows>
      </ScrollView>
      <View style={styles.foot}>
        <Button type="primary" onPress={() => onResult(scene ? { selectChannel: scene.name } : null)}>
          {I18n.t('netRoaming.sceneBtnText')}
        </Button>
      </View>
    </ModalSheet>
  );
}

const styles = StyleSheet.create({
  list: { paddingHorizontal: space.l, paddingBottom: 1 },
  foot: { padding: space.l },
});
