/*
 * Shows a page of the cloud and watches its loading with a timer for each attempt. When the time
 * is up and loading hasn't ended, a failure screen replaces the web view; trying again mounts a
 * new view and starts a new timer.
 */
import { useEffect, useRef, useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { Failure } from '#/components/screen/Failure';
import { Screen } from '#/components/screen/Screen';
import { OvraWebView, type OvraWebViewRef } from '#/components/web/OvraWebView';
import { I18n } from '#/core/text/I18n';
import { getS2b2cUrl } from '#/services/cloud/hosts';
import { withSession } from '#/services/cloud/pageSession';
import { useWebBack } from './useWebBack';

const LOADING_TIMEOUT_MS = 30000;

/**
 * Opens the page of the cloud where users verify their identity. If it hasn't loaded after a while, offers to try
 * again.
 */
export default function TrueNameViewer() {
  const { view, onBack } = useWebBack<OvraWebViewRef>();
  useHeader({ title: I18n.t('account.memberCenter'), onBack });
  const [attempt, setAttempt] = useState(0);
  const [isLate, setIsLate] = useState(false);
  // The timer reads this when it fires. A state value would be the one from the render that
  // started the timer.
  const isLoaded = useRef(false);
  // biome-ignore lint/correctness/useExhaustiveDependencies: every try has its own time
  useEffect(() => {
    isLoaded.current = false;
    // The timer isn't stopped by loading; it then sets false, which changes nothing.
    const timer = setTimeout(() => setIsLate(!isLoaded.current), LOADING_TIMEOUT_MS);
    return () => clearTimeout(timer);
  }, [attempt]);
  // The web view is unmounted here, so `onBack` finds no view and leaves the screen.
  if (isLate) {
    const loadAgain = () => {
      setIsLate(false);
      // The new number makes the effect run again, which resets `isLoaded` and the time.
      setAttempt(attempt + 1);
    };
    return (
      <Screen>
        <Failure message={I18n.t('home.netTimeout')} onRetry={loadAgain} />
      </Screen>
    );
  }
  return (
    <OvraWebView
      ref={view}
      source={{ uri: withSession(`${getS2b2cUrl()}/#/member/index`) }}
      onLoadEnd={() => {
        isLoaded.current = true;
      }}
    />
  );
}
