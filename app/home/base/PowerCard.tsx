import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { ActivityIndicator } from '#/components/kit/ActivityIndicator';
import { Radio } from '#/components/kit/Radio';
import { Card } from '#/components/screen/Card';
import { LateNotice } from '#/components/screen/LateNotice';
import { space, type } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import { toast } from '#/core/helpers/toast';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { queryClient, useRead } from '#/core/useRead';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { homeBaseKey } from '../project/homes/useHomeState';
import { isLookOnly } from '../shared/LookOnly';
import { requireOnlineRouter } from '../shared/routerTrouble';
import { getMainPower, type PowerMode, setDevicePower } from './radioPower';

const modes = [
  { mode: 2, name: 'green' },
  { mode: 0, name: 'normal' },
  { mode: 1, name: 'strong' },
] as const;

/** Shows how strongly the home's routers transmit, and lets the user choose it for all of them. */
export function PowerCard({ network }: { network: NetworkRecord }) {
  const t = I18n.t;
  const key = homeBaseKey(network, 'power');
  const { data } = useRead(key, async () => {
    const power = await getMainPower(network);
    // Keeps the mode that was read before.
    if (!power.success) throw new Error('no power');
    return power;
  });
  const [chosenMode, setChosenMode] = useState<PowerMode>();
  const [fault, setFault] = useState<string>();
  const { run, isBusy } = useWrite(
    async (newMode: PowerMode) => {
      const result = await setDevicePower(newMode, network);
      if (result === -1) throw new Error(t('baseScene.wifiSiggalSetFailTips'));
      queryClient.setQueryData(key, { success: true, index: newMode });
    },
    key,
    () => toast.showCenterTips(t('baseScene.saved')),
    { name: `power ${network.lnid}`, setFault },
  );
  const choose = (newMode: PowerMode) => {
    if (isBusy || !requireOnlineRouter(network)) return;
    trackEvent(eventRecords.evClickCloseScene, { oldMode: data?.index, newMode });
    setChosenMode(newMode);
    run(newMode);
  };
  const shownMode = (isBusy ? chosenMode : undefined) ?? data?.index;
  // If only some devices took the mode, it is already chosen and can't be pressed again.
  const isHalfDone = fault && chosenMode !== undefined && chosenMode === data?.index;
  return (
    <Card title={t('baseScene.wifiSigal')} more={isBusy ? <ActivityIndicator /> : undefined}>
      {fault ? (
        <LateNotice
          text={fault}
          action={isHalfDone ? t('common.retry') : undefined}
          onAction={isHalfDone ? () => choose(chosenMode) : undefined}
        />
      ) : null}
      <Radio.Group aria-label={t('baseScene.wifiSigal')} style={styles.modes}>
        {modes.map(({ mode, name }) => (
          <Radio
            key={mode}
            checked={shownMode === mode}
            disabled={isBusy || isLookOnly(network)}
            accessibilityLabel={t(`baseScene.${name}Mode`)}
            onChange={() => choose(mode)}
            style={styles.mode}
          >
            <View style={styles.words}>
              <Text style={type.row}>{t(`baseScene.${name}Mode`)}</Text>
              <Text style={type.note}>{t(`baseScene.${name}ModeTips`)}</Text>
            </View>
          </Radio>
        ))}
      </Radio.Group>
    </Card>
  );
}

const styles = StyleSheet.create({
  modes: { gap: space.m },
  mode: { minHeight: 44, gap: space.m },
  words: { flex: 1 },
});
