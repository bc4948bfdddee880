/*
 * Turns the findings handed over in the route into rows, one for each kind of problem, and leads
 * from each row to its remedy. The page reads nothing itself when it opens. Offline devices open a
 * page directly, while the channel and firmware rows first run a task through `useWrite`, which
 * disables the row until it is done.
 */
import { useHeader } from '#/components/header/useHeader';
import { Empty } from '#/components/screen/Empty';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { useWrite } from '#/core/changes/useWrite';
import { navigateByName, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { deviceUpgradeProcess } from '#/features/upgrade';
import { optimisationOpenerFor } from './openChannels';

/**
 * Lists what can be improved in a network: devices that are offline, congested channels and old firmware. A press opens
 * the tool that helps.
 */
export default function NetCheckOptimize({ route }: ScreenProps<'NetCheckOptimize'>) {
  const { network, upgradeInfo, channelObj } = route.params;
  useHeader({ title: I18n.t('NetCheck.toImprove'), subtitle: network.networkName });
  // Missing counts are taken as 0, and the result never falls below 0: 5 devices with 3 online
  // give 2, while 3 with 5 online give 0.
  const offlineCount = Math.max((network.totalCount ?? 0) - (network.onlineCount ?? 0), 0);
  // The count matters only if `show` is set; otherwise the row stays away whatever the number
  // says.
  const congestedCount = channelObj?.show ? channelObj.count : 0;
  const hasNewFirmware = upgradeInfo?.status === 'NEEDUPDATE';
  // Works in two steps: the task finds out which tool suits the network and returns a function,
  // and the success callback then calls it to open that tool.
  const openChannelTool = useWrite(
    () => optimisationOpenerFor(network, true),
    [],
    (open) => open(),
  );
  // The report may be old: by now the upgrade may be planned, or done.
  const upgrade = useWrite(() => deviceUpgradeProcess(undefined, network, true), []);
  if (!offlineCount && !congestedCount && !hasNewFirmware) {
    return (
      <Screen>
        <Empty icon="chenggong" title={I18n.t('NetCheck.nothingToImprove')} />
      </Screen>
    );
  }
  return (
    <Screen>
      <Rows>
        {offlineCount ? (
          <Row
            icon="gaojing"
            title={I18n.t('NetCheck.devicesOffline', { count: offlineCount })}
            note={I18n.t('devDetail.why')}
            onPress={() => navigateByName('NetOffDevInfo', { network, flag: 'FromNimbo', localOnly: false })}
          />
        ) : null}
        {congestedCount ? (
          <Row
            icon="wifi"
            title={I18n.t('NetCheck.channelsCongested', { count: congestedCount })}
            note={I18n.t('NetCheck.channelsCongestedNote')}
            disabled={openChannelTool.isBusy}
            onPress={openChannelTool.run}
          />
        ) : null}
        {hasNewFirmware ? (
          <Row
            icon="refresh"
            title={I18n.t('NetCheck.newFirmware')}
            note={I18n.t('NetCheck.newFirmwareNote')}
            disabled={upgrade.isBusy}
            onPress={upgrade.run}
          />
        ) : null}
      </Rows>
    </Screen>
  );
}
