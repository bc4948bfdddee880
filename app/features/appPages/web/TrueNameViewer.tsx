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

/** The member centre, where users verify their identity. */
export default function TrueNameViewer() {
  const { view, onBack } = useWebBack<OvraWebViewRef>();
  useHeader({ title: I18n.t('account.memberCenter'), onBack });
  const [tries, setTries] = useState(0);
  const [late, setLate] = useState(false);
  const there = useRef(false);
  // biome-ignore lint/correctness/useExhaustiveDependencies: every try has its own time
  useEffect(() => {
    there.current = false;
    const timer = setTimeout(() => setLate(!there.current), LOADING_TIMEOUT_MS);
    return () => clearTimeout(timer);
  }, [tries]);
  if (late) {
    const again = () => {
      setLate(false);
      setTries(tries + 1);
    };
    return (
      <Screen>
        <Failure message={I18n.t('home.netTimeout')} onRetry={again} />
      </Screen>
    );
  }
  return (
    <OvraWebView
      ref={view}
      source={{ uri: withSession(`${getS2b2cUrl()}/#/member/index`) }}
      onLoadEnd={() => {
        there.current = true;
      }}
    />
  );
}
