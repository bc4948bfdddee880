/*
 * Shows two cards, one for each family of access points, with the online and total counts that the
 * network record carries in mixSceneData. The same component draws both, and they differ in what a
 * press does. The first opens the channel page straight away. The second runs a write whose result
 * is a function, and its button stays busy until that write has ended.
 */
import { Text } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Card } from '#/components/screen/Card';
import { DeviceCount } from '#/components/screen/DeviceCount';
import { Screen } from '#/components/screen/Screen';
import { type } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import type { ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import { openChannels } from '../channels/openChannels';
import { cloudOptimisation } from './cloudOptimisation';

type FamilyProps = {
  title: string;
  text: string;
  /**
   * Shown as 0 if the network has no count. The total has no such default and is passed on as
   * undefined.
   */
  onlineCount?: number;
  totalCount?: number;
  isBusy?: boolean;
  onPress: () => void;
};

/** A family of access points, with the button of its tool. */
const Family = ({ title, text, onlineCount = 0, totalCount, isBusy, onPress }: FamilyProps) => (
  <Card title={title} more={<DeviceCount icon="wifi" name={title} online={onlineCount} all={totalCount} />}>
    <Text style={type.text}>{text}</Text>
    <Button loading={isBusy} onPress={onPress} accessibilityLabel={labelled(title, I18n.t('OptimizeIntl.optimise'))}>
      {I18n.t('OptimizeIntl.optimise')}
    </Button>
  </Card>
);

/**
 * Lets the user choose which access points to optimise, in a network that has two families of them. Each family has a
 * tool of its own.
 */
export default function MixOptimizeHome({ route }: ScreenProps<'MixOptimizeHome'>) {
  const { network, fromNimbo } = route.params;
  const { mixSceneData } = network;
  useHeader({ title: I18n.t('toolkit.channelOptimize'), subtitle: network.networkName });
  // cloudOptimisation resolves to a function, and the success callback calls it. So nothing opens
  // until the call has succeeded, and if it fails, the user stays on this page.
  const openCloudTool = useWrite(
    () => cloudOptimisation(network),
    [],
    (open) => open(),
  );
  return (
    <Screen>
      <Text style={type.text}>{I18n.t('OptimizeIntl.twoFamilies')}</Text>
      <Family
        title={I18n.t('OptimizeIntl.vanloPoints')}
        text={I18n.t('OptimizeIntl.vanloNote')}
        onlineCount={mixSceneData?.vanloApOnline}
        totalCount={mixSceneData?.vanloApTotal}
        onPress={() => openChannels(network, fromNimbo)}
      />
      <Family
        title={I18n.t('OptimizeIntl.kumaPoints')}
        text={I18n.t('OptimizeIntl.kumaNote')}
        onlineCount={mixSceneData?.kumaApOnline}
        totalCount={mixSceneData?.kumaApTotal}
        isBusy={openCloudTool.isBusy}
        onPress={() => openCloudTool.run()}
      />
    </Screen>
  );
}
