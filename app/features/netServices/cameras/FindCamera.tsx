/*
 * Holds the chosen tab and the search for cameras, and shares them with the header, the screen and
 * the content of the tab. The search lives here and not in the tab, because the header's button
 * starts it and the scroll setting depends on its result. It therefore also outlasts a change of
 * tabs.
 */
import { useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { Screen } from '#/components/screen/Screen';
import { Tabs } from '#/components/screen/Tabs';
import type { ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { CamerasByRecorder } from './CamerasByRecorder';
import { CamerasByTraffic } from './CamerasByTraffic';
import type { CameraSource } from './cameras';
import { useCameraSearch } from './useCameraSearch';

/** Lists a network's cameras on two tabs: those that its switches see, and those that its video recorders report. */
export default function FindCamera({ route }: ScreenProps<'FindCamera'>) {
  const t = I18n.t;
  const { network } = route.params;
  const [source, setSource] = useState<CameraSource>('traffic');
  const search = useCameraSearch(network);
  const isByTraffic = source === 'traffic';
  useHeader({
    title: t('ipc.cameras'),
    subtitle: network.networkName,
    right: isByTraffic
      ? { label: t('Faq.searchAgain'), icon: 'shuaxin', disabled: search.isBusy, onPress: search.run }
      : undefined,
  });
  const tabs = [
    { value: 'traffic', label: t('ipc.inNetwork') },
    { value: 'recorders', label: t('ipc.atRecorders') },
  ] as const;
  // Only one of screen and list may scroll. With 3 cameras on the traffic tab `!3` is false, and
  // the list scrolls by itself; with 0 cameras, or before the first result, the screen does.
  return (
    <Screen
      top={<Tabs<CameraSource> tabs={[...tabs]} value={source} onChange={setSource} />}
      scroll={!isByTraffic || !search.query.data?.cameras.length}
    >
      {isByTraffic ? <CamerasByTraffic network={network} search={search} /> : <CamerasByRecorder network={network} />}
    </Screen>
  );
}
