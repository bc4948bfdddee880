import { useRoute } from '@react-navigation/native';
import { useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { getImage } from '#/components/picture/getImage';
import { Picture } from '#/components/picture/Picture';
import { useWrite } from '#/core/changes/useWrite';
import { toast } from '#/core/helpers/toast';
import { type ScreenProps, setParams } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { captureView } from '#/platform/screenshot';
import { OptionListSheet } from './OptionListSheet';
import { openSharing } from './printers';
import { createShareInfo, printerShareModes, type Shared, sendToChat } from './shareMessages';
import { TestedSheet } from './TestedSheet';

/**
 * Shares a network's printers. `sheets` belongs on the page: after a successful test page, it offers to share, once
 * `isLoading` is false.
 */
export const usePrinterShare = (network: NetworkRecord, isLoading: boolean, onShare?: () => void) => {
  const t = I18n.t;
  const route = useRoute() as ScreenProps<'CloudPrinter'>['route'];
  const [shared, setShared] = useState<Shared>();
  const [isChoosing, setChoosing] = useState(false);
  const picture = useRef<View>(null);
  const opening = useWrite(
    () => openSharing(network),
    [],
    (reply) => {
      setShared(reply);
      setChoosing(true);
    },
  );
  const closeTestModal = () => setParams(route, { isTestSuccess: false });
  const onSharePrinter = () => {
    onShare?.();
    opening.run();
  };
  const shareToSession = async (isConfirmed: boolean, index: number) => {
    setChoosing(false);
    const mode = printerShareModes[index];
    if (!isConfirmed || !mode || !shared) return;
    trackEvent(eventRecords.evSharePrinterUrl, undefined, { shareType: mode.name, network });
    const card = mode.mode === 'SHARE_WXAPP' ? await captureView(picture).catch(() => undefined) : undefined;
    const { msg } = await sendToChat(createShareInfo(index, { ...shared, network, picture: card }));
    if (msg) toast.showCenterTips(msg);
  };
  const sheets = (
    <>
      <TestedSheet
        isOpen={!!route.params?.isTestSuccess && !isLoading}
        onClosed={closeTestModal}
        onShare={onSharePrinter}
      />
      <OptionListSheet
        isOpen={isChoosing}
        initTitle={t('CloudPrinter.selectShareMode')}
        showList={printerShareModes}
        selectedIndex={0}
        modalHeight={240}
        onClosed={(isConfirmed, index) => void shareToSession(isConfirmed, index)}
      />
      {shared ? (
        <View ref={picture} collapsable={false} aria-hidden style={styles.card}>
          <Picture source={getImage(t('imgPath.CloudPrinter_printMiniShare'))} />
        </View>
      ) : null}
    </>
  );
  return { share: onSharePrinter, isOpening: opening.isBusy, sheets };
};

const styles = StyleSheet.create({
  // Captured as the picture of the message, and never visible here.
  card: { position: 'absolute', left: -1000, width: 320, backgroundColor: 'white' },
});
