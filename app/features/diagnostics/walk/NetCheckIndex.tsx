/*
 * Reads what the check history holds for the network and offers what fits it: a new walk, the
 * unfinished one, or the last report. New and continued walks both pass through `start`, which
 * lets nobody on before the phone is on the right Wi-Fi. The two differ just in `earlierWalk`,
 * which the walk screen takes up to carry on from. A report opens straight from the stored data,
 * without a check of the Wi-Fi.
 */
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { onNetworkWifi } from '#/components/network/onNetworkWifi';
import { askBefore } from '#/components/overlay/askBefore';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { formatDateTime } from '#/core/helpers/format';
import { navigate, type ScreenProps } from '#/core/navigation';
import { rememberScreen } from '#/core/rememberScreen';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { wifiToJoin } from '#/services/device/phoneWifi';
import { readCheckHistory } from '../checkHistory';
import type { KeptChecks, NetCheckTest } from './walkTypes';

const words = (key: string, params?: object) => I18n.t(`NetCheck.${key}`, params);

const momentOf = (time: number) => formatDateTime(time, 'yyyy-MM-dd hh:mm');

/**
 * Explains how to check a network's Wi-Fi by a walk through the building. The user starts a walk, continues one that
 * he broke off, or opens the last report.
 */
export default function NetCheckIndex({ route }: ScreenProps<'NetCheckIndex'>) {
  const { network, topoType, topoInfo } = route.params;
  const { lnid, ssidList, mainSsid, networkName } = network;
  useHeader({ title: words('wholeNetCheck'), subtitle: networkName });
  // The key contains `lnid`, so that one network's history isn't shown for another. The object
  // around the history tells an empty history from one that is still being read.
  const { data } = useRead(['netCheck', lnid], async () => ({
    last: await readCheckHistory<KeptChecks>(lnid),
  }));
  // The stored layout gets names of its own, because `topoType` and `topoInfo` from the route
  // describe the network now, not at the time of the report. While nothing is read or stored, all
  // four are undefined and the rows for them stay away.
  const { testData, progress: unfinishedWalk, topoType: lastTopoType, topoInfo: lastTopoInfo } = data?.last ?? {};

  /** Opens the walk once the phone is on the network's Wi-Fi. `earlierWalk`: the one to continue. */
  const start = async (earlierWalk?: NetCheckTest) => {
    // `rememberScreen` runs at the tap, before the wait, so it remembers this screen even if the
    // user moves on meanwhile. Without the Wi-Fi, nothing opens.
    if (!(await onNetworkWifi(network, rememberScreen()))) return;
    navigate('MoveCheck', { network, topoType, topoInfo, earlierWalk });
  };
  // Takes no parameter, so the button's press event can't end up in `start` as an earlier walk.
  const startAnew = () => {
    if (!unfinishedWalk) return void start();
    // Tells the user how many measured spots the unfinished walk has, before he decides to begin
    // again.
    const message = words('anewNote', { count: unfinishedWalk.speedTestResult.length });
    // `start` runs only after the user agrees, and has to get no walk here, or it would continue
    // one.
    askBefore({ title: words('anew'), message, act: words('startWalking') }, start);
  };
  return (
    <Screen
      foot={
        <Button type="primary" onPress={startAnew}>
          {words('startWalking')}
        </Button>
      }
    >
      <Rows>
        <Row icon="wifi" title={words('join', { ssid: wifiToJoin(ssidList, mainSsid) })} note={words('joinNote')} />
        <Row icon="walk" title={words('walk')} note={words('walkNote')} />
        <Row icon="speedometer" title={words('stop')} note={words('stopNote')} />
        <Row icon="clipboard-check" title={words('handOver')} note={words('handOverNote')} />
      </Rows>
      {unfinishedWalk || testData ? (
        <Rows>
          {unfinishedWalk ? (
            <Row
              icon="walk"
              title={words('goOn')}
              note={words('begunAt', {
                time: momentOf(unfinishedWalk.checkStart.time),
                count: unfinishedWalk.speedTestResult.length,
              })}
              onPress={() => start(unfinishedWalk)}
            />
          ) : null}
          {testData ? (
            <Row
              icon="history"
              title={words('lastReport')}
              note={momentOf(testData.checkEnd.time)}
              onPress={() => {
                trackEvent(eventRecords.evViewCheckNetHistory, network);
                // The network comes from the route, as the stored copy was saved without its
                // secrets; the layout comes from the history, to match `testData`.
                navigate('NetCheckReport', { testData, network, topoType: lastTopoType, topoInfo: lastTopoInfo });
              }}
            />
          ) : null}
        </Rows>
      ) : null}
    </Screen>
  );
}
