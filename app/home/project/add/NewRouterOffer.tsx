import { useEffect, useState } from 'react';
import { ask } from '#/components/overlay/ask';
import { Urls } from '#/core/constants/Urls';
import { DEVICE_ADMIN_USER, DEVICE_FACTORY_PASSWORD } from '#/core/deviceAccount';
import { I18n } from '#/core/text/I18n';
import { kindOfWifi } from '#/features/createNet';
import { useTurn } from '#/features/projectHome';
import { loginKestro } from '#/services/device/login';
import { readCurrentSsid } from '#/services/device/phoneWifi';
import { gotoCreateNet } from './addRouter';

/** The Wi-Fis whose router has been offered since the application started. */
const offered = new Set<string>();

/**
 * Whether the phone is on the Wi-Fi of a router that nobody has set up. Others are not asked: a wrong password costs them
 * one of their tries.
 */
const checkOvra = async (): Promise<string | undefined> => {
  const ssid = await readCurrentSsid();
  if (!ssid || offered.has(ssid) || kindOfWifi(ssid) === 'configured') return undefined;
  const stopFlag = { stop: false };
  const { kestroSid } = await loginKestro(Urls.kestro254, DEVICE_ADMIN_USER, DEVICE_FACTORY_PASSWORD, 1, stopFlag);
  return kestroSid && ssid;
};

const offer = (ssid: string) => {
  offered.add(ssid);
  ask({
    title: I18n.t('home.newRouter'),
    message: I18n.t('home.newRouterText', { ssid }),
    buttons: [
      { text: I18n.t('common.processNextTime'), style: 'cancel' },
      { text: I18n.t('home.setUpNow'), onPress: () => void gotoCreateNet() },
    ],
  });
};

/** Offers to set up the new router behind the phone's Wi-Fi. Another `key` looks again. */
export default function NewRouterOffer() {
  const [ssid, setSsid] = useState<string>();
  const isMine = useTurn(!!ssid);
  useEffect(() => {
    let isOpen = true;
    void checkOvra().then(
      (found) => isOpen && setSsid(found),
      () => {},
    );
    return () => {
      isOpen = false;
    };
  }, []);
  useEffect(() => {
    if (!isMine || !ssid) return;
    offer(ssid);
    setSsid(undefined);
  }, [isMine, ssid]);
  return null;
}
