import { useRef, useState } from 'react';
import { StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { ModalSheet } from '#/components/overlay/ModalSheet';
import { SheetHead } from '#/components/overlay/SheetHead';
import { Pager } from '#/components/screen/Pager';
import { Screen } from '#/components/screen/Screen';
import { shareToWechatSession } from '#/components/share/shareToWechat';
import { space, type } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import { Colors } from '#/core/constants/Colors';
import { goBackToPage } from '#/core/helpers/goBack';
import { toast } from '#/core/helpers/toast';
import type { ScreenProps } from '#/core/navigation';
import { type EventRecord, eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { LandingPicture } from './LandingPicture';
import { Poster } from './Poster';
import { heightOf } from './posterSizes';
import { Steps } from './Steps';
import { capturePoster, useSavePoster } from './useSavePoster';

const pages = ['pagePoster', 'pageConnected', 'pageNotConnected'];

/**
 * Ends the design of a Wi-Fi's poster: shows the poster, and the two pages that guests see after scanning its code.
 * The user saves the poster to the phone's album, or sends it to a chat.
 */
export default function CustomizeFinish({ route }: ScreenProps<'CustomizeFinish'>) {
  const t = I18n.t;
  useHeader({ title: t('scanConnectWifi.scanWifiRelatedConf') });
  const { network, fromNimbo, selectWifi, selectTmp, slogan, imageLogo, imageSuccess, imageFail } = route.params;
  const { width } = useWindowDimensions();
  const [page, setPage] = useState(0);
  const [isSheetOpen, openSheet] = useState(false);
  const [isReady, setReady] = useState(false);
  const poster = useRef<View>(null);
  const track = (event: EventRecord<never>) => trackEvent(event, undefined, { network, fromNimbo });

  const saving = useSavePoster(poster, () => openSheet(false));
  const sharing = useWrite(
    async () => shareToWechatSession({ type: 'imageFile', imageUrl: await capturePoster(poster) }),
    [],
    ({ msg }) => {
      if (msg) toast.showCenterTips(msg);
    },
  );
  const finish = () => {
    track(eventRecords.evClickScanFinish);
    goBackToPage(undefined, fromNimbo ? 'NetInfoDetailTabs' : 'NetInfoDetailTabsLocal');
  };
  return (
    <>
      <Screen
        style={styles.screen}
        top={<Steps step={3} />}
        foot={[
          <Button key="done" onPress={finish}>
            {t('common.complete')}
          </Button>,
          <Button key="download" type="primary" disabled={!isReady} onPress={() => openSheet(true)}>
            {t('scanConnectWifi.downQrCode')}
          </Button>,
        ]}
      >
        <Text accessibilityLiveRegion="polite" style={styles.name}>
          {t(`scanConnectWifi.${pages[page]}`)}
        </Text>
        <Pager width={width} page={page} onPage={setPage} style={styles.pages}>
          <View style={styles.page}>
            <Poster ref={poster} {...{ network, selectWifi, selectTmp, slogan, imageLogo }} onReady={setReady} />
          </View>
          <LandingPicture kind="conSuccess" picture={imageSuccess} />
          <LandingPicture kind="conFail" picture={imageFail} />
        </Pager>
        <View aria-hidden style={styles.dots}>
          {pages.map((name, index) => (
            <View key={name} style={[styles.dot, index === page && styles.now]} />
          ))}
        </View>
      </Screen>
      <ModalSheet
        isOpen={isSheetOpen}
        position="bottom"
        backdropOpacity={0.5}
        backdropPressToClose={false}
        swipeToClose={false}
        onDismiss={() => openSheet(false)}
        label={t('scanConnectWifi.downQrCode')}
      >
        {(close) => (
          <>
            <SheetHead title={t('scanConnectWifi.downQrCode')} onClose={close} />
            <View style={styles.ways}>
              <Button
                type="primary"
                loading={saving.isBusy}
                onPress={() => {
                  track(eventRecords.evClickDownloadScan);
                  saving.run();
                }}
              >
                {t('scanConnectWifi.downToPhotoAlbum')}
              </Button>
              <Button
                loading={sharing.isBusy}
                onPress={() => {
                  track(eventRecords.evClickShareQrCode);
                  sharing.run();
                }}
              >
                {t('scanConnectWifi.shareToOwner')}
              </Button>
              <Text style={styles.hint}>{t('scanConnectWifi.downImgHint')}</Text>
            </View>
          </>
        )}
      </ModalSheet>
    </>
  );
}

const styles = StyleSheet.create({
  screen: { padding: 0, gap: 0 },
  name: { ...type.name, textAlign: 'center', paddingVertical: space.m },
  pages: { flexGrow: 0, height: heightOf(300) },
  page: { alignItems: 'center' },
  dots: { flexDirection: 'row', justifyContent: 'center', gap: 6, paddingVertical: space.s },
  dot: { width: 6, height: 6, borderRadius: 3, backgroundColor: Colors.text4 },
  now: { backgroundColor: Colors.primary5 },
  ways: { gap: space.m, padding: space.l, paddingTop: 0 },
  hint: { ...type.note, textAlign: 'center' },
});
