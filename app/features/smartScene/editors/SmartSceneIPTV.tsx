import { useRef, useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { Empty } from '#/components/screen/Empty';
import { Reading } from '#/components/screen/Reading';
import { Screen } from '#/components/screen/Screen';
import { type Unsaved, useWayBack } from '#/components/screen/useWayBack';
import type { ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { getNetworkType } from '#/model/scene/config/getNetworkType';
import { readTvPorts } from './saveTv';
import { TvForm } from './TvForm';

/**
 * Reads which ports the network has, and shows the form that sets up television. If there are no ports for it, says
 * that it needs a switch.
 */
export default function SmartSceneIPTV({ route }: ScreenProps<'SmartSceneIPTV'>) {
  const { params, key } = route;
  const { network, initialData } = params;
  // The form keeps its first data, even if it is read again.
  const firstData = useRef<Awaited<ReturnType<typeof readTvPorts>>>(undefined);
  const query = useRead(['ports for television', network.lnid, key], async () => {
    firstData.current ??= await readTvPorts(network, initialData);
    return firstData.current;
  });
  const [unsaved, setUnsaved] = useState<Unsaved>(false);
  useHeader({
    title: I18n.t('pageIPTV.iptvAccessNet'),
    subtitle: network.networkName,
    onBack: useWayBack(route, unsaved),
  });
  // A gateway ("ovra") has ports for television itself. Behind a command-line router, only switches have them.
  const hasPorts = !!query.data && (getNetworkType(network) === 'ovra' || query.data.loqDevList.length > 0);
  return hasPorts && query.data ? (
    <TvForm params={params} situation={query.data} onEdit={setUnsaved} />
  ) : (
    <Screen>
      <Reading query={query} failure={I18n.t('pageSceneConfig.initializingFail')}>
        {() => <Empty icon="television" title={I18n.t('NetSceneSmart.oneKovDisable')} />}
      </Reading>
    </Screen>
  );
}
