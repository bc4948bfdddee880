import { useEffect, useRef, useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { lookOnlyNote } from '#/components/network/lookOnlyNote';
import { LoadingModal } from '#/components/overlay/LoadingModal';
import { Picture } from '#/components/picture/Picture';
import { Card } from '#/components/screen/Card';
import { Notice } from '#/components/screen/Notice';
import { Screen } from '#/components/screen/Screen';
import { Tabs } from '#/components/screen/Tabs';
import { space, type } from '#/components/theme';
import { getgobackKey } from '#/core/helpers/goBack';
import { refreshFinDevice, refreshNetInfoDetail } from '#/core/helpers/refreshScreens';
import { back, type ScreenProps, setParams } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { queryClient } from '#/core/useRead';
import { nearbyKey } from '#/model/readKeys';
import { NetworkBlock } from './NetworkBlock';
import { remainingDevices, useConflicts } from './useConflicts';

const resetTip = { kind: 'one', icon: 'router-wireless', mark: { icon: 'restart', tone: 'warning' } } as const;

/**
 * Adds devices that belong to other networks to this one. One tab asks for the password of each network, the other
 * explains how to reset the devices instead.
 */
export default function ConflictHandle({ route }: ScreenProps<'ConflictHandle'>) {
  const t = I18n.t;
  const { params } = route;
  const { fromNimbo, isFindDevice, isLoq, ssidName, network } = params;
  useHeader({ title: t('ConflictHandle.title'), subtitle: network?.networkName });
  const [tab, setTab] = useState<'inputAdd' | 'resetAdd'>('inputAdd');
  const { entries, changeEntry, onAddDevice, isAdopting } = useConflicts(params);
  const note = network && lookOnlyNote(network, !!fromNimbo);
  const hasAdded = entries.some(({ joined }) => joined.length);

  /** Runs when this screen closes. Updates the previous screens, which still list the devices that have been added. */
  const refreshPrevious = () => {
    if (!hasAdded) return;
    // The user came from the search for new devices, or from the network's page.
    if (isFindDevice) refreshFinDevice(ssidName);
    else refreshNetInfoDetail(fromNimbo);
    if (network) void queryClient.resetQueries({ queryKey: nearbyKey(network) });
    const key = getgobackKey('ConflictList');
    const conflictList = entries.flatMap(remainingDevices);
    if (key) setParams({ key, name: 'ConflictList' }, { conflictList });
  };
  const latestRefresh = useRef(refreshPrevious);
  latestRefresh.current = refreshPrevious;
  useEffect(() => () => latestRefresh.current(), []);

  return (
    <Screen
      top={
        <Tabs
          tabs={[
            { value: 'inputAdd', label: t(isLoq ? 'ConflictHandle.addDirectly' : 'ConflictHandle.addByDevicePwd') },
            { value: 'resetAdd', label: t('ConflictHandle.addByResetDevice') },
          ]}
          value={tab}
          onChange={setTab}
        />
      }
      foot={hasAdded ? <Button onPress={() => back()}>{t('common.back')}</Button> : undefined}
    >
      {note}
      {tab === 'inputAdd' && !onAddDevice ? <Notice text={t('ConflictHandle.joinOnSite')} /> : null}
      {tab === 'inputAdd' ? (
        entries.map((entry) => (
          <NetworkBlock
            key={entry.networkId}
            entry={entry}
            fromNimbo={fromNimbo}
            onChange={(fields) => changeEntry(entry.networkId, fields)}
            onAdd={note ? undefined : onAddDevice && (() => void onAddDevice(entry))}
          />
        ))
      ) : (
        <Card style={styles.tip}>
          <Picture source={resetTip} style={styles.picture} />
          <Text style={[type.name, styles.centred]}>{t('ConflictHandle.holdResetBtn')}</Text>
          <Text style={[type.text, styles.centred]}>{t('ConflictHandle.holdResetBtn5sec')}</Text>
          <Text style={[type.text, styles.centred]}>{t('ConflictHandle.waitForFlashing')}</Text>
        </Card>
      )}
      <LoadingModal visible={isAdopting} txt={t('ConflictHandle.plsWait')} />
    </Screen>
  );
}

const styles = StyleSheet.create({
  tip: { alignItems: 'center', paddingVertical: space.xl },
  picture: { width: 200 },
  centred: { textAlign: 'center' },
});
