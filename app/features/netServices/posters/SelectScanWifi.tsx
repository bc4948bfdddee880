/*
 * Reads the Wi-Fis together with the posters' entries in one query, and derives the rest from that
 * on each render: which Wi-Fis are free, which one is selected and what note a row shows. The only
 * state is the id of the row that was tapped. `next` passes the selected Wi-Fi on to `QrCodePage`.
 */
import { useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Empty } from '#/components/screen/Empty';
import { Notice } from '#/components/screen/Notice';
import { Reading } from '#/components/screen/Reading';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { navigate, type ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import type { Ssid } from '#/services/device/wireless';
import { isClosed, isForWifi, postersKey, readSsidsAndPosters } from './posters';
import { useIsCurrent } from './useIsCurrent';

/**
 * Lets the user choose the Wi-Fi for a new poster. Wi-Fis that have a poster, or no password that all share, can't be
 * chosen.
 */
export default function SelectScanWifi({ route }: ScreenProps<'SelectScanWifi'>) {
  const t = I18n.t;
  useHeader({ title: t('scanConnectWifi.scanWifiRelatedConf') });
  const { network, fromNimbo, loadData } = route.params;
  const query = useRead([...postersKey(network), 'wifis'], () => readSsidsAndPosters(network));
  // Until the first read is done both lists are empty, so nothing is selected and the button stays
  // disabled.
  const { ssids = [], entries = [] } = query.data ?? {};
  // Cached rows can be shown while they are read again, but the user can't go on with them: a
  // password may have changed.
  const isCurrent = useIsCurrent(query);
  // The id is kept rather than the Wi-Fi itself, so that after another read the selection points
  // to the new object. If that Wi-Fi is no longer free, the selection falls back to the default.
  const [wlanId, setWlanId] = useState<Ssid['wlanId']>();

  const hasPoster = (ssid: Ssid) => entries.some(isForWifi(ssid));
  // If the first Wi-Fi has a poster, the second is closed and the third is free, this is
  // `[third]`, and the third is selected without a tap.
  const freeSsids = ssids.filter((ssid) => !hasPoster(ssid) && !isClosed(ssid));
  // Customers scan the poster, so the guests' Wi-Fi is offered first.
  const selectWifi =
    freeSsids.find(isForWifi({ wlanId })) ?? freeSsids.find(({ isGuest }) => isGuest === 'true') ?? freeSsids[0];

  const choose = (ssid: Ssid) => {
    trackEvent(eventRecords.evClickSelectWifi, undefined, { network, fromNimbo });
    setWlanId(ssid.wlanId);
  };
  // The button is already disabled without a selection; the check here also narrows the type for
  // `navigate`.
  const next = () => {
    trackEvent(eventRecords.evClickConfirmWifiNext, undefined, { network, fromNimbo });
    if (selectWifi) navigate('QrCodePage', { network, fromNimbo, selectWifi, loadData });
  };
  // The poster is checked first, so a closed Wi-Fi that has one gets the note about the poster.
  const noteOf = (ssid: Ssid) => {
    if (hasPoster(ssid)) return t('scanConnectWifi.hasPoster');
    return isClosed(ssid) ? t('scanConnectWifi.noCommonPassword') : undefined;
  };
  return (
    <Screen
      foot={
        <Button type="primary" disabled={!selectWifi || !isCurrent} onPress={next}>
          {t('scanConnectWifi.generateQrCode')}
        </Button>
      }
    >
      <Reading
        query={query}
        failure={t('scanConnectWifi.getWifiListFail')}
        isEmpty={() => !ssids.length}
        empty={<Empty icon="wifi-off" title={t('scanConnectWifi.noWifi')} text={t('scanConnectWifi.noWifiText')} />}
      >
        {() => (
          <>
            <Rows title={t('scanConnectWifi.selectQrCodeWifi')}>
              {ssids.map((ssid) => (
                <Row
                  key={ssid.wlanId}
                  icon="wifi"
                  title={ssid.ssidName}
                  note={noteOf(ssid)}
                  chosen={ssid === selectWifi}
                  disabled={!freeSsids.includes(ssid)}
                  onPress={() => choose(ssid)}
                />
              ))}
            </Rows>
            {freeSsids.length ? null : <Notice tone="primary" text={t('scanConnectWifi.noneLeft')} />}
          </>
        )}
      </Reading>
    </Screen>
  );
}
