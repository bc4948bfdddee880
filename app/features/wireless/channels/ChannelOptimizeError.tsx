import { useHeader } from '#/components/header/useHeader';
import { Empty } from '#/components/screen/Empty';
import { Screen } from '#/components/screen/Screen';
import { back, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';

/**
 * Says that the access points have changed their channels, but the result couldn't be read. The user can try to read it
 * again.
 */
export default function ChannelOptimizeError({ route }: ScreenProps<'ChannelOptimizeError'>) {
  const { network, beforeOptimizeList, cb: compareAgain } = route.params;
  useHeader({ title: I18n.t('optimizeNet.channelOptimize'), subtitle: network.networkName });
  const tryAgain = () => {
    compareAgain(beforeOptimizeList);
    back(route);
  };
  return (
    <Screen>
      <Empty
        icon="alert-circle-outline"
        title={I18n.t('optimizeNet.getOptimizedDeviceError')}
        text={I18n.t('common.noAccess2')}
        action={I18n.t('common.retry')}
        onAction={tryAgain}
      />
    </Screen>
  );
}
