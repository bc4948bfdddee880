import { useEffect } from 'react';
import type { ScreenProps } from '#/core/navigation';
import { networkStore } from '#/model/store/networkStore';
import { NetworkPage } from './NetworkPage';

type Props = ScreenProps<'NetInfoDetailTabs' | 'InternetTabSmart'>;

function Visit({ route }: Props) {
  const { network } = route.params;
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each visit, whatever becomes of the record
  useEffect(() => {
    const { lnid, enterNimboNetTimes = 0 } = network;
    network.enterNimboNetTimes = enterNimboNetTimes + 1;
    void networkStore.updateNetwork({ lnid, enterNimboNetTimes: network.enterNimboNetTimes });
  }, []);
  return <NetworkPage route={route} />;
}

/** A network's page through the cloud. Another network may open in the same place, as from the list of alarms. */
export default function NetInfoDetailTabs({ route }: Props) {
  return <Visit key={route.params.network.lnid} route={route} />;
}
