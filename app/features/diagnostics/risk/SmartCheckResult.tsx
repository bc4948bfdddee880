import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Empty } from '#/components/screen/Empty';
import { Notice } from '#/components/screen/Notice';
import { Reading } from '#/components/screen/Reading';
import { RunProgress } from '#/components/screen/RunProgress';
import { Screen } from '#/components/screen/Screen';
import { StatCard } from '#/components/screen/StatCard';
import { navigate, replace, type ScreenProps } from '#/core/navigation';
import { rememberScreen } from '#/core/rememberScreen';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { mayWrite } from '#/model/share/isShared';
import { Done } from './Done';
import { RiskCard } from './RiskCard';
import type { RiskItem } from './riskCheck';
import { isRepairable, updateFixStateInRisicoList } from './risks';
import { useRepair } from './useRepair';
import { useRisks } from './useRisks';

const t = I18n.t;

/** Returns the percentage of finished repairs, or undefined for a single one. */
const repairedShare = (list: RiskItem[] = []) =>
  list.length > 1 ? (100 * list.filter(({ fixState }) => fixState !== 'START').length) / list.length : undefined;

/**
 * Lists the risks that the cloud has found in a network. At the user's request it repairs those that it can, also
 * while the screen is closed.
 */
export default function SmartCheckResult({ route }: ScreenProps<'SmartCheckResult'>) {
  const { network, networkDiagnosisId } = route.params;
  useHeader({ title: t('smartCheck.smartCheckResult'), subtitle: network.networkName });
  const query = useRisks(network, networkDiagnosisId);

  /** A repair is over, and has left risks that the cloud could repair. */
  const [isRepairIncomplete, setRepairIncomplete] = useState(false);
  const { run, isRepairing, repairs, error, refetch } = useRepair(network, networkDiagnosisId, async () => {
    const isHere = rememberScreen();
    const { data, isSuccess } = await query.refetch();
    if (!isSuccess) return;
    if (data.risicoList.some(isRepairable)) setRepairIncomplete(true);
    else if (isHere()) replace('SmartCheckSuccess', { network, networkDiagnosisId });
  });
  const openNetwork = () => {
    trackEvent(eventRecords.evClickRepairNextTime, undefined, network);
    navigate('NetInfoDetailTabs', { network, localOnly: false, fromNimbo: true });
  };

  const foundRisks = query.data?.risicoList ?? [];
  const markRepairing = (item: RiskItem) => (isRepairable(item) ? { ...item, fixState: 'START' } : item);
  const risks = updateFixStateInRisicoList(repairs, isRepairing ? foundRisks.map(markRepairing) : foundRisks);
  const laterButton = (
    <Button key="later" onPress={openNetwork}>
      {t('common.processNextTime')}
    </Button>
  );
  const repairButton = (
    <Button key="repair" type="primary" onPress={run}>
      {t('smartCheck.onekeyRepair')}
    </Button>
  );
  const repairableCount = risks.filter(isRepairable).length;
  const mayRepair = repairableCount && mayWrite(network) !== false;
  const buttons = mayRepair ? [laterButton, repairButton] : laterButton;
  const uncheckedCount = query.data?.unchecked;
  return (
    <Screen foot={isRepairing || !query.data ? undefined : buttons}>
      <Reading
        query={query}
        failure={t('smartCheck.getSmartCheckResultFail')}
        isEmpty={({ risicoList }) => !risicoList.length && !isRepairing}
        empty={
          uncheckedCount ? (
            <Empty
              icon="help-circle"
              title={t('smartCheck.notAllChecked')}
              text={t('smartCheck.unchecked', { count: uncheckedCount })}
            />
          ) : (
            <Empty picture={<Done />} title={t('smartCheck.noRisks')} text={t('smartCheck.noRisksNote')} />
          )
        }
      >
        {() => (
          <>
            {isRepairing ? (
              <RunProgress
                percent={repairedShare(repairs)}
                title={t('smartCheck.repairRisk')}
                note={t('smartCheck.pleaseWait')}
              />
            ) : (
              <View style={styles.figure}>
                <StatCard
                  tone="warning"
                  label={t('smartCheck.found')}
                  value={risks.length}
                  note={t(`smartCheck.${repairableCount ? 'repairRiskTip' : 'byHandTip'}`)}
                />
              </View>
            )}
            {isRepairIncomplete && repairableCount && !isRepairing ? (
              <Notice text={t('smartCheck.notRepaired', { count: repairableCount })} />
            ) : null}
            {uncheckedCount ? <Notice text={t('smartCheck.unchecked', { count: uncheckedCount })} /> : null}
            {error ? (
              <Notice
                text={t('smartCheck.getRepairResultFail')}
                action={t('common.retry')}
                onAction={() => refetch()}
              />
            ) : null}
            {risks.map((item) => (
              <RiskCard key={item.name} item={item} />
            ))}
          </>
        )}
      </Reading>
    </Screen>
  );
}

// In a row, the card is only as high as its content.
const styles = StyleSheet.create({ figure: { flexDirection: 'row' } });
