import { useSelector } from 'react-redux';
import type { StoreState } from '#/core/store/types';
import { I18n } from '#/core/text/I18n';
import { NoHomeYet } from '../shared/NoHomeYet';
import { TabTitle } from '../shared/TabTitle';
import { useHomeNetwork } from '../shared/useHomeNetwork';
import { SceneItemList } from './SceneItemList';

/**
 * The tab for the family, with items such as the limits for children or the guest Wi-Fi. Without a home, it says what
 * it is for.
 */
export default function Scene() {
  const isSignedIn = useSelector(({ app }: StoreState) => !!app.nimboAuth);
  const network = useHomeNetwork();
  const title = <TabTitle title={I18n.t('homeTab.scene')} home={network} />;
  return isSignedIn && network ? (
    <SceneItemList key={network.lnid} network={network} top={title} />
  ) : (
    <NoHomeYet top={title} text={I18n.t('scene.noHomeText')} />
  );
}
