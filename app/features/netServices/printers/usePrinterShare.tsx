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
import { createShareInfo, type PrintPage, printerShareModes, sendToChat } from './shareMessages';
import { TestedSheet } from './TestedSheet';

/**
 * Returns `share`, which lets the user choose how to send others the link to a network's printers, and the `sheets`
 * that this needs on the page. After a successful test page, they offer to share by themselves, once `isLoading` is
 * false.
 */
export const usePrinterShare = (network: NetworkRecord, isLoading: boolean, onShare?: () => void) => {
  const t = I18n.t;
  const route = useRoute() as ScreenProps<'CloudPrinter'>['route'];
  const [printPage, setPrintPage] = useState<PrintPage>();
  const [isModeListOpen, openModeList] = useState(false);
  const pictureView = useRef<View>(null);
  const opening = useWrite(
    () => openSharing(network),
    [],
    (reply) => {
      setPrintPage(reply);
      openModeList(true);
    },
  );
  const closeTestModal = () => setParams(route, { isTestSuccess: false });
  // Opens after a load, and then stays: the page may load its list again.
  const [isOfferOpen, openOffer] = useState(false);
  const isTested = !!route.params?.isTestSuccess;
  if (isTested !== isOfferOpen && !(isTested && isLoading)) openOffer(isTested);
  const onSharePrinter = () => {
    onShare?.();
    opening.run();
  };
  const shareToSession = async (isConfirmed: boolean, index: number) => {
    openModeList(false);
    const mode = printerShareModes[index];
    if (!isConfirmed || !mode || !printPage) return;
    trackEvent(eventRecords.evSharePrinterUrl, undefined, { shareType: mode.name, network });
    const cardPicture = mode.mode === 'SHARE_WXAPP' ? await captureView(pictureView).catch(() => undefined) : undefined;
    const { msg } = await sendToChat(createShareInfo(index, { ...printPage, network, picture: cardPicture }));
    if (msg) toast.showCenterTips(msg);
  };
  const sheets = (
    <>
      <TestedSheet isOpen={isOfferOpen} onDismiss={closeTestModal} onShare={onSharePrinter} />
      <OptionListSheet
        isOpen={isModeListOpen}
        initTitle={t('CloudPrinter.selectShareMode')}
        showList={printerShareModes}
        selectedIndex={0}
        modalHeight={240}
        onClosed={(isConfirmed, index) => void shareToSession(isConfirmed, index)}
      />
      {printPage ? (
        <View ref={pictureView} collapsable={false} aria-hidden style={styles.card}>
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
