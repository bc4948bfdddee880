import { NavigationContext } from '@react-navigation/native';
import { type Ref, useContext, useImperativeHandle, useRef, useState } from 'react';
import { navigateByName } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import type { WebViewNavigation } from '#/platform/webView';
import { isCloudAddress } from '#/services/cloud/cloudAddress';
import { ImgShowCommon } from '../media/ImgShowCommon';
import { LoadingModal } from '../overlay/LoadingModal';
import { KeyboardRoom } from '../screen/KeyboardRoom';
import { OvraWebView, type OvraWebViewRef } from './OvraWebView';
import type { PageHost, ShareOrder } from './requests/PageHost';
import { answerPage } from './requests/pageRequests';
import { shareWxImgFile } from './requests/shareMessages';
import { ShareSheets } from './ShareSheets';

export type ServicedPageRef = { newGoBack: () => void; share: () => void };

type Props = {
  ref?: Ref<ServicedPageRef>;
  uri: string;
  navigation?: unknown;
  onNavigationStateChange?: (state: WebViewNavigation) => void;
  /** Called when the page asks to be loaded again. By default, it is. */
  onReload?: () => void;
  /** True: the page hides the back button. False: the page has failed, so the button is needed again. */
  onHideBack?: (isHidden: boolean) => void;
  /** Each time the page has finished loading: the moment to tell it something. */
  onLoaded?: (tell: PageHost['tell']) => void;
};

type Album = { urls: string[]; extendParams?: object };

const BUSY_TIMEOUT_SECONDS = 10;

/**
 * Shows a web page, and does what the cloud's own pages may ask the application for, such as sharing and showing
 * pictures. While another screen is in front, the page can't open a further one.
 */
export function ServicedPage(props: Props) {
  const { ref, uri, navigation, onNavigationStateChange, onReload, onHideBack, onLoaded } = props;
  const view = useRef<OvraWebViewRef>(null);
  const [busyText, setBusyText] = useState('');
  const [order, setOrder] = useState<ShareOrder>();
  const [album, setAlbum] = useState<Album>({ urls: [] });

  const screen = useContext(NavigationContext);
  /** The address that the page is at now. Replies go to the cloud's own pages only. */
  const currentAddress = useRef(uri);

  const host: PageHost = {
    tell: (message) => isCloudAddress(currentAddress.current) && view.current?.postMessage(JSON.stringify(message)),
    busy: setBusyText,
    offerShare: setOrder,
    showPictures: (urls, extendParams) => setAlbum({ urls, extendParams }),
    reload: () => (onReload ? onReload() : view.current?.refresh()),
    hideBack: () => onHideBack?.(true),
    open: (route, params) => screen?.isFocused() === false || navigateByName(route, params),
  };
  useImperativeHandle(ref, () => ({
    newGoBack: () => view.current?.newGoBack(),
    share: () => setOrder({ kind: 'headerRightShare' }),
  }));

  return (
    <KeyboardRoom>
      <OvraWebView
        ref={view}
        source={{ uri }}
        navigation={navigation}
        sendMessage={() => onLoaded?.(host.tell)}
        onMessage={({ nativeEvent }) => void answerPage(host, nativeEvent.data)}
        onNavigationStateChange={(state) => {
          currentAddress.current = state.url;
          onNavigationStateChange?.(state);
        }}
        // A page that has failed offers no way back itself.
        onError={() => onHideBack?.(false)}
      />
      <ImgShowCommon
        imgUrlArray={album.urls}
        extendParams={album.extendParams}
        myRef={view}
        shareWxImgFile={(url) => void shareWxImgFile(host, { url })}
        onShowImgClose={() => setAlbum({ urls: [] })}
      />
      <ShareSheets order={order} onClosed={() => setOrder(undefined)} />
      <LoadingModal
        visible={!!busyText}
        txt={busyText || I18n.t('netInfo.loadingInfo')}
        isTimeOutCloseModal
        timeOut={BUSY_TIMEOUT_SECONDS}
      />
    </KeyboardRoom>
  );
}
