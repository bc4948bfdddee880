import { useEffect } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { Button } from '#/components/kit/Button';
import { ModalSheet } from '#/components/overlay/ModalSheet';
import { SheetHead } from '#/components/overlay/SheetHead';
import { space, type } from '#/components/theme';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { allSceneList } from '#/model/scene/sceneTables';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

type Props = {
  network: NetworkRecord;
  /** The key of an item, or a key of `titles`. Empty while the sheet is closed. */
  questionModal: string;
  modalHeight?: number;
  onClosed: () => void;
};

const titles = {
  defaultWire: 'sceneConfig.mainWifi',
  guestWire: 'netInfo.guestWifi',
  officeLine: 'scene.office',
  monitorLine: 'scene.monitorVlan',
  lineNet: 'scene.lineNet',
  wireless: 'scene.wireless',
  ovra_iptv: 'scene.iptv',
  knet_iptv: 'scene.iptv',
  allFlow: 'sceneConfig.flowControl',
  udefineFlow: 'pageFlowCtrl.customFlowPolicy',
  flowTemp: 'pageFlowCtrl.applyFlowModule',
};

const TEMPLATE_PREFIX = 'flowTemp_';

/** Returns what to explain. For items that the user has added, that is their kind. */
const topicOf = (key: string): keyof typeof titles => {
  if (key in titles) return key as keyof typeof titles;
  if (key.startsWith(TEMPLATE_PREFIX)) return 'flowTemp';
  return key.includes('lineNet') ? 'lineNet' : 'wireless';
};

/**
 * Opens a sheet that explains a part of the network's set-up, such as the guests' Wi-Fi or television. `questionModal`:
 * the key of that part, or empty to close the sheet.
 */
export function SceneQuestionModal({ network, questionModal, modalHeight, onClosed }: Props) {
  const topic = topicOf(questionModal);
  const isOpen = !!questionModal;
  useEffect(() => {
    if (isOpen) trackEvent(eventRecords.evClickSceneQuestion, topic);
  }, [isOpen, topic]);
  const title = I18n.t(titles[topic]);
  // The key of a template ends in that of its scene. Other texts are about the network's own scene.
  const sceneKey = questionModal.split(TEMPLATE_PREFIX)[1] ?? network.networkScene;
  const scene = allSceneList.find(({ key }) => key === sceneKey);
  return (
    <ModalSheet isOpen={isOpen} position="bottom" label={title} onDismiss={onClosed} style={{ minHeight: modalHeight }}>
      {(close) => (
        <>
          <SheetHead title={title} onClose={close} />
          <ScrollView style={styles.scroll}>
            <Text style={type.text}>{I18n.t(`sceneQuestion.${topic}`, { scene: scene?.name ?? '' })}</Text>
          </ScrollView>
          <View style={styles.foot}>
            <Button type="primary" onPress={close}>
              {I18n.t('common.gotit')}
            </Button>
          </View>
        </>
      )}
    </ModalSheet>
  );
}

const styles = StyleSheet.create({
  scroll: { flexShrink: 1, paddingHorizontal: space.l },
  foot: { padding: space.l },
});
