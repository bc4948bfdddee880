import { useEffect } from 'react';
import type { ScreenProps } from '#/core/navigation';
import { networkStore } from '#/model/store/networkStore';
import { NetworkPage } from './NetworkPage';

/** A network, looked after through the cloud. */
export default function NetInfoDetailTabs({ route }: ScreenProps<'NetInfoDetailTabs' | 'InternetTabSmart'>) {
  const { network } = route.params;
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each visit, whatever becomes of the record
  useEffect(() => {
    const { lnid, enterNimboNetTimes = 0 } = network;
    network.enterNimboNetTimes = enterNimboNetTimes + 1;
    void networkStore.updateNetwork({ lnid, enterNimboNetTimes: network.enterNimboNetTimes });
  }, []);
  return <NetworkPage route={route} />;
}
