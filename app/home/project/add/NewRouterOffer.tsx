import { useIsFocused } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import { ask } from '#/components/overlay/ask';
import { Urls } from '#/core/constants/Urls';
import { DEVICE_ADMIN_USER, DEVICE_FACTORY_PASSWORD } from '#/core/deviceAccount';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { kindOfWifi } from '#/features/createNet';
import { useTurn } from '#/features/projectHome';
import { readBegun } from '#/model/create/begun';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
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
  // One whose setup has broken off has its new password already.
  if ((await readBegun()).some(({ foundOn }) => foundOn === ssid)) return ssid;
  const stopFlag = { stop: false };
  const { kestroSid } = await loginKestro(Urls.kestro254, DEVICE_ADMIN_USER, DEVICE_FACTORY_PASSWORD, 1, stopFlag);
  return kestroSid && ssid;
};

const setUp = (ssid: string, emptyHome?: NetworkRecord) => {
  // Who has to sign in first finds the offer again afterwards.
  if (!store.getState().app.nimboAuth) offered.delete(ssid);
  return gotoCreateNet(emptyHome);
};

const offer = (ssid: string, emptyHome?: NetworkRecord) => {
  offered.add(ssid);
  ask({
    title: I18n.t('home.newRouter'),
    message: I18n.t('home.newRouterText', { ssid }),
    buttons: [
      { text: I18n.t('common.processNextTime'), style: 'cancel' },
      { text: I18n.t('home.setUpNow'), onPress: () => void setUp(ssid, emptyHome) },
    ],
  });
};

/** Offers to set up the new router behind the phone's Wi-Fi, for the home that waits for one. Another `key` looks again. */
export default function NewRouterOffer({ emptyHome }: { emptyHome?: NetworkRecord }) {
  const [ssid, setSsid] = useState<string>();
  const isMine = useTurn(!!ssid);
  const isFocused = useIsFocused();
  // biome-ignore lint/correctness/useExhaustiveDependencies: once; behind another page, a router may be being set up
  useEffect(() => {
    if (!isFocused) return;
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
    offer(ssid, emptyHome);
    setSsid(undefined);
  }, [isMine, ssid, emptyHome]);
  return null;
}
