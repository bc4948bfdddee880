import { useEffect, useRef, useState } from 'react';
import { useSelector } from 'react-redux';
import { useHeader } from '#/components/header/useHeader';
import { ask } from '#/components/overlay/ask';
import { tell } from '#/components/overlay/tell';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { toast } from '#/core/helpers/toast';
import { navigate } from '#/core/navigation';
import { kvStorage } from '#/core/storage/kvStorage';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import type { StoreState } from '#/core/store/types';
import { setUserProfile } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { getAppVersion } from '#/platform/phone';
import { Brand } from './Brand';
import { offerReport } from './offerReport';

const TAPS_TO_REVEAL = 10;

type Shake = { shakeEvent: boolean; shakeEventBtn: boolean };

/** Stores whether shaking the phone opens the feedback, and whether the switch for it is shown. */
const useShake = () => {
  const [shake, setShake] = useState<Shake>({ shakeEvent: false, shakeEventBtn: false });
  useEffect(() => {
    void kvStorage.load<Shake>('shakeEvent', (status, stored) => {
      if (status === 1 && stored) setShake(stored);
    });
  }, []);
  const saveShake = (newShake: Shake) => {
    setShake(newShake);
    void kvStorage.save('shakeEvent', newShake);
  };
  return [shake, saveShake] as const;
};

/**
 * Asks the user whether he works for the maker, and if so, marks him as staff in the statistics. If he isn't signed in,
 * only tells him to do so first. Then calls `onAnswered`, whatever the answer.
 */
const askWhetherStaff = (onAnswered: () => void) => {
  const { nimboAuth } = store.getState().app;
  if (!nimboAuth) {
    tell('home.welcomeTip1', I18n.t('home.welcomeTip2'));
    return onAnswered();
  }
  const identify = () => {
    setUserProfile(`${nimboAuth.userFlag}_${nimboAuth.account}_`, { tolvarUser: 'tolvar' });
    onAnswered();
  };
  ask({
    title: I18n.t('home.welcomeTip1'),
    message: I18n.t('home.isTolvar'),
    cancelable: false,
    buttons: [
      { text: I18n.t('home.noTolvar'), onPress: onAnswered },
      { text: I18n.t('home.amTolvar'), onPress: identify },
    ],
  });
};

/**
 * Shows the application's version, agreements and licences. Ten taps on the logo, the introduction or the version
 * reveal hidden functions: test versions, a mark for the maker's staff, and feedback by shaking the phone.
 */
export default function About() {
  useHeader({ title: I18n.t('home.aboutUs') });
  const taps = useRef({ clickBetaCount: 0, clickTolvarCount: 0, shakeCount: 0 });
  const showsBeta = useSelector(({ app }: StoreState) => !!app.displayBeta);
  const [shake, setShake] = useShake();

  const resetTaps = () => Object.assign(taps.current, { clickBetaCount: 0, clickTolvarCount: 0 });
  const onLogo = () => {
    taps.current.clickTolvarCount = 0;
    if (++taps.current.clickBetaCount < TAPS_TO_REVEAL) return;
    taps.current.clickBetaCount = 0;
    store.dispatch(appActions.setDisplayBeta(!showsBeta));
  };
  const onIntroduction = () => {
    taps.current.clickBetaCount = 0;
    if (++taps.current.clickTolvarCount === TAPS_TO_REVEAL) askWhetherStaff(resetTaps);
  };
  const onVersion = () => {
    if (++taps.current.shakeCount < TAPS_TO_REVEAL) return;
    taps.current.shakeCount = 0;
    const isRevealed = !shake.shakeEventBtn;
    toast.showCenterTips(I18n.t(isRevealed ? 'home.welcomeTip3' : 'home.welcomeTip4'));
    setShake({ shakeEvent: isRevealed, shakeEventBtn: isRevealed });
  };
  /** Returns a handler that opens another page. Taps before that no longer count. */
  const openAfterReset = (open: () => void) => () => {
    resetTaps();
    open();
  };

  return (
    <Screen>
      <Brand onLogo={onLogo} onIntroduction={onIntroduction} />
      <Rows>
        {showsBeta ? (
          <Row
            title={I18n.t('home.getExpVersion')}
            onPress={openAfterReset(() => navigate('Update', { beta: true }))}
          />
        ) : null}
        <Row title={I18n.t('privacy.title')} onPress={openAfterReset(() => navigate('PrivacyStatement'))} />
        {/* The agreement is only read here: there is no box to tick. */}
        <Row
          title={I18n.t('disclaim.title')}
          onPress={openAfterReset(() => navigate('RegisterXy', { setXyCheck: () => {} }))}
        />
        <Row title={I18n.t('home.versionIs', { appVersionEn: getAppVersion() })} arrow={false} onPress={onVersion} />
        {shake.shakeEventBtn ? (
          <Row
            title={I18n.t('home.shakeTip')}
            value={I18n.t(shake.shakeEvent ? 'common.yes' : 'common.no')}
            onPress={() => setShake({ shakeEvent: !shake.shakeEvent, shakeEventBtn: true })}
          />
        ) : null}
        <Row title={I18n.t('home.licences')} onPress={openAfterReset(() => navigate('Licences'))} />
        <Row title={I18n.t('home.systemLog')} onPress={openAfterReset(offerReport)} />
      </Rows>
    </Screen>
  );
}
