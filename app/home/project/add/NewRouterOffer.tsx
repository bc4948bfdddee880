import { useEffect, useState } from 'react';
import { ask } from '#/components/overlay/ask';
import { Urls } from '#/core/constants/Urls';
import { DEVICE_ADMIN_USER, DEVICE_FACTORY_PASSWORD } from '#/core/deviceAccount';
import { commonDelay } from '#/core/helpers/time';
import { useIsInFront } from '#/core/inFront';
import { rememberScreen } from '#/core/rememberScreen';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { kindOfWifi } from '#/features/createNet';
import { useTurn } from '#/features/projectHome';
import { readUnfinishedProjects } from '#/model/create/unfinishedProjects';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { loginKestro } from '#/services/device/login';
import { readCurrentSsid } from '#/services/device/phoneWifi';
import { gotoCreateNet } from './addRouter';

/** The time after which a router has changed its Wi-Fi. */
const WIFI_CHANGE_MS = 20000;

/** The Wi-Fis whose router has been offered since the application started. */
const offeredSsids = new Set<string>();

/**
 * Returns the name of the phone's Wi-Fi if its router isn't set up yet: it still accepts the factory password. Doesn't
 * try that on routers whose Wi-Fi shows that they are set up, because a wrong password uses up one of their tries.
 */
const checkOvra = async (): Promise<string | undefined> => {
  const ssid = await readCurrentSsid();
  if (!ssid || offeredSsids.has(ssid) || kindOfWifi(ssid) === 'configured') return undefined;
  if ((await readUnfinishedProjects()).some(({ foundOn }) => foundOn === ssid)) {
    // The router already has its new password. If it also got its new Wi-Fi, it is set up, and this one ends soon.
    await commonDelay(WIFI_CHANGE_MS);
    return (await readCurrentSsid()) === ssid ? ssid : undefined;
  }
  const login = await loginKestro(Urls.kestro254, DEVICE_ADMIN_USER, DEVICE_FACTORY_PASSWORD, 1, { stop: false });
  return login.kestroSid && ssid;
};

/** Starts the setup, for `emptyHome` if there is one. */
const setUp = (ssid: string, emptyHome?: NetworkRecord) => {
  // Makes the offer again after the user has signed in.
  if (!store.getState().app.nimboAuth) offeredSsids.delete(ssid);
  return gotoCreateNet(emptyHome);
};

/** Asks the user whether he wants to set up the router behind the Wi-Fi `ssid` now. */
const offerSetup = (ssid: string, emptyHome?: NetworkRecord) => {
  offeredSsids.add(ssid);
  ask({
    title: I18n.t('home.newRouter'),
    message: I18n.t('home.newRouterText', { ssid }),
    buttons: [
      { text: I18n.t('common.processNextTime'), style: 'cancel' },
      { text: I18n.t('home.setUpNow'), onPress: () => void setUp(ssid, emptyHome) },
    ],
  });
};

/**
 * Looks once whether the phone is on the Wi-Fi of a new router, and offers to set it up, for `emptyHome` if there is
 * one. Shows nothing itself. To look again, give it another `key`.
 */
export default function NewRouterOffer({ emptyHome }: { emptyHome?: NetworkRecord }) {
  const [ssid, setSsid] = useState<string>();
  const isItsTurn = useTurn(!!ssid);
  const isInFront = useIsInFront();
  const [isHere] = useState(rememberScreen);
  // biome-ignore lint/correctness/useExhaustiveDependencies: once; behind another page, a router may be being set up
  useEffect(() => {
    if (!isInFront) return;
    let isOpen = true;
    void checkOvra().then(
      (newSsid) => isOpen && setSsid(newSsid),
      () => {},
    );
    return () => {
      isOpen = false;
    };
  }, []);
  useEffect(() => {
    if (!isItsTurn || !ssid) return;
    // The user may just have opened the setup himself.
    if (isHere()) offerSetup(ssid, emptyHome);
    setSsid(undefined);
  }, [isItsTurn, ssid, emptyHome, isHere]);
  return null;
}
