import { useSelector } from 'react-redux';
import type { StoreState } from '#/core/store/types';
import { I18n } from '#/core/text/I18n';
import { NoHomeYet } from '../shared/NoHomeYet';
import { TabTitle } from '../shared/TabTitle';
import { useHomeNetwork } from '../shared/useHomeNetwork';
import { HomeBasePage } from './HomeBasePage';

/** The tab with the home's Wi-Fi and its router. */
export default function Base() {
  const isSignedIn = useSelector(({ app }: StoreState) => !!app.nimboAuth);
  const network = useHomeNetwork();
  const title = <TabTitle title={I18n.t('homeTab.base')} home={network} />;
  return isSignedIn && network ? (
    <HomeBasePage key={network.lnid} network={network} top={title} />
  ) : (
    <NoHomeYet top={title} text={I18n.t('baseScene.noHomeText')} />
  );
}
