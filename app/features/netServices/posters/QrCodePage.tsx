/*
 * Draws the poster of the Wi-Fi chosen before and connects three parts by one ref: `Poster`
 * attaches it to its view, `useSavePoster` gets it to save from, and `onReady` tells when there is
 * something to save. Designing the poster doesn't depend on the drawing, so that button works at
 * once.
 */
import { useRef, useState } from 'react';
import { StyleSheet, Text, type View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Screen } from '#/components/screen/Screen';
import { space, type } from '#/components/theme';
import { navigate, type ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { Poster } from './Poster';
import { useSavePoster } from './useSavePoster';

/** Shows a Wi-Fi's new poster in the plain layout. The user saves it as a picture, or goes on to design it. */
export default function QrCodePage({ route }: ScreenProps<'QrCodePage'>) {
  const t = I18n.t;
  useHeader({ title: t('scanConnectWifi.scanWifiRelatedConf') });
  const { network, fromNimbo, selectWifi, loadData } = route.params;
  const poster = useRef<View>(null);
  const [isReady, setReady] = useState(false);
  // The preview sheet passes a callback to close itself; here there is none, so the page stays and
  // the user can still go on to the design.
  const saving = useSavePoster(poster);
  // The event is sent before the save runs, so it counts presses, including those whose save
  // fails.
  const save = () => {
    trackEvent(eventRecords.evClickDownloadScan, undefined, { network, fromNimbo });
    saving.run();
  };
  // `isEdit` is left out, whereas the poster list sets it when it opens the same screen for an
  // existing poster.
  const customize = () => {
    trackEvent(eventRecords.evClickSelfCostomize, undefined, { network, fromNimbo });
    navigate('CustomizeQrCode', { network, fromNimbo, selectWifi, loadData });
  };
  return (
    <Screen
      style={styles.page}
      foot={[
        <Button key="save" disabled={!isReady} loading={saving.isBusy} onPress={save}>
          {t('scanConnectWifi.savePicture')}
        </Button>,
        <Button key="customize" type="primary" onPress={customize}>
          {t('scanConnectWifi.customize')}
        </Button>,
      ]}
    >
      <Text style={styles.text}>{t('scanConnectWifi.posterTip', { name: selectWifi.ssidName })}</Text>
      <Poster ref={poster} network={network} selectWifi={selectWifi} selectTmp="simple" onReady={setReady} />
    </Screen>
  );
}

const styles = StyleSheet.create({
  // A poster is as wide as the narrowest phones.
  page: { alignItems: 'center', paddingHorizontal: 0, gap: space.l },
  text: { ...type.text, textAlign: 'center', paddingHorizontal: space.l },
});
