import { useRef, useState } from 'react';
import { Constant } from '#/core/constants/Constant';
import { getUrlAllParams, stringTurnBoolen } from '#/core/helpers/url';
import { back, replace, type ScreenProps, useBackButton } from '#/core/navigation';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { userLogOperation } from '#/core/telemetry/userLog';
import { userLogData } from '#/core/telemetry/userLogData';
import { I18n } from '#/core/text/I18n';
import { openLink } from '#/platform/links';
import type { WebViewNavigation } from '#/platform/webView';
import { getWebPages } from '#/services/cloud/webPages';
import { inviteToRate } from '../feedback/EvaluateModal';
import { type StackEntry, stackEntries } from '../header/stackEntries';
import { useHeader } from '../header/useHeader';
import { ServicedPage, type ServicedPageRef } from './ServicedPage';

export type WebPageParams = {
  url?: string;
  title?: string;
  /** The page's role. "videoBackList" and "SKIP" change what the back button does. */
  key?: string;
  /** The address of the list of lessons, to which "videoBackList" goes back. */
  allListuri?: string;
  /** Which demonstration this is. */
  routeKey?: string;
  /** In the international edition, back calls `onBack` and leaves the screen at once. */
  fromUpdate?: boolean;
  onBack?: () => void;
  /** 1: back leaves the screen at once. */
  backOr?: number;
  reloadFunc?: () => void;
  headRightOptions?: (StackEntry | null)[] | null;
};

const { experience } = userLogData;
const demos = new Map([
  ['ppsk', experience.ppskDemoEnd],
  ['networkSharing', experience.networkSharingEnd],
  ['networkSetup', experience.cloudSetupEnd],
]);

/** Reports the end of a demonstration in the international edition. */
const noteEnd = (routeKey = '') => {
  const event = demos.get(routeKey);
  if (event) userLogOperation(experience, event);
  if (routeKey === 'ppsk') {
    const { EU, RU, AS } = getWebPages().sites;
    const site = { EU, RU }[`${store.getState().app.nimboAuth?.continent}`] ?? AS;
    openLink(site).catch((error) => console.warn('the web site could not be opened', error));
  }
};

/**
 * Shows a web page under a header with `title`, or in the Chinese edition with the page's own title. Back steps through
 * the pages that were visited, and then leaves; pages with certain `key`s lead elsewhere instead. At the end of a
 * demonstration in the international edition, the screen closes by itself.
 */
function PageScreen({ route }: ScreenProps<'OvraViewCommon'>) {
  const { params } = route;
  const { url = '', title = '', key, fromUpdate, reloadFunc, headRightOptions } = params;
  const page = useRef<ServicedPageRef>(null);
  const state = useRef<WebViewNavigation>(undefined);
  const [pageTitle, setPageTitle] = useState(title);
  const [noBack, setNoBack] = useState(false);
  const [mayShare, setMayShare] = useState(false);
  const isIntl = Constant.isIntlVersion();
  const leave = () => back({ key: route.key });

  /**
   * Goes back to the web page before this one. Leaves the screen if there is none, if `backOr` is 1, or in the
   * international edition with `fromUpdate`. With the `key` "videoBackList", opens the list of lessons instead, and
   * with "SKIP" the home screen or the introduction. After a demonstration ("vdetail") of the international edition,
   * asks the user to rate it.
   */
  const goBack = () => {
    if (key === 'videoBackList' && params.allListuri) {
      return replace('OvraViewCommon', { title: I18n.t('sellPoint.lessons'), key: '', url: params.allListuri });
    }
    if (key === 'SKIP') {
      const opensHome = !isIntl || store.getState().app.nimboAuth;
      return void store.dispatch(opensHome ? appActions.resetToHome() : appActions.resetToIntroduction());
    }
    if (isIntl && state.current?.url.includes('vdetail')) {
      inviteToRate({ type: 'sonDemo', title: I18n.t('createNet3.inviteEvaluate') });
    }
    if (isIntl && fromUpdate) {
      params.onBack?.();
      return leave();
    }
    if (params.backOr === 1) leave();
    else page.current?.newGoBack();
  };
  // The phone's back button steps through the page's history first.
  useBackButton(goBack);

  const share = { label: I18n.t('components.share'), icon: 'share', onPress: () => page.current?.share() };
  useHeader({
    title: pageTitle,
    onBack: goBack,
    noBack,
    right: stackEntries(headRightOptions) ?? (mayShare && share),
  });

  const onNavigate = (newState: WebViewNavigation) => {
    // A demonstration ends by opening an address without a page.
    const isEnd = isIntl && newState.url.includes('undefined') && !state.current?.url.includes('undefined');
    state.current = newState;
    setMayShare(stringTurnBoolen(getUrlAllParams(newState.url)?.isShowShare));
    const newTitle = newState.title || title;
    if (!isIntl && newTitle && !newTitle.includes('http')) setPageTitle(newTitle);
    if (!isEnd) return;
    noteEnd(params.routeKey);
    leave();
  };

  return (
    <ServicedPage
      ref={page}
      uri={url}
      onNavigationStateChange={onNavigate}
      onReload={reloadFunc}
      onHideBack={setNoBack}
    />
  );
}

/** The screen for all web pages. With `uri` it is part of another screen, and has no header. */
export default function OvraViewCommon(props: ScreenProps<'OvraViewCommon'> | { uri: string }) {
  if ('uri' in props) return <ServicedPage uri={props.uri} />;
  // `navigate` reuses an open screen. The key makes it begin anew for another page.
  return <PageScreen key={props.route.params.url} {...props} />;
}
