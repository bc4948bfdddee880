import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { Button } from '#/components/kit/Button';
import { Card } from '#/components/screen/Card';
import { Tabs } from '#/components/screen/Tabs';
import { hairline, space, tones, type } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import { toast } from '#/core/helpers/toast';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import type { NetworkTarget } from '#/model/store/NetworkTarget';
import { COMMUNITY_TAB, type CommunityWarning, type WarningStatus } from '#/services/cloud/smartCommunity';
import { communityKey, handleWarning } from './community';
import { timeOf } from './timeOf';

type Act = WarningStatus | 'look';

/** For each state: the names of its tab and of a single warning, and what can be done with one. */
const states: Record<WarningStatus, { tab: string; name: string; acts: Act[] }> = {
  UNTREATED: { tab: 'unSolved', name: 'unSolved', acts: ['PROCESSING', 'FURTHER_PROCESS'] },
  PROCESSING: { tab: 'doing', name: 'doing', acts: ['look'] },
  RECOVERED: { tab: 'done1', name: 'done', acts: [] },
  FURTHER_PROCESS: { tab: 'doingNextTime', name: 'doingNextTime', acts: ['PROCESSING'] },
};
const actNames: Partial<Record<Act, string>> = {
  PROCESSING: 'doItNow',
  FURTHER_PROCESS: 'doingNextTime',
  look: 'lookDetail',
};

/** More would push the rest of the page out of reach. */
const MAX_FIRST_WARNINGS = 5;

type Props = NetworkTarget & { warnings: CommunityWarning[] };

/**
 * Lists the warnings about a residential area's devices, under a tab for each state, from new to solved. The user can
 * change the state of a warning, or open its device. At first, only the first few are shown.
 */
export function Warnings({ network, fromNimbo, warnings }: Props) {
  const words = (key: string) => I18n.t(`SmartCommunity.${key}`);
  const [chosenStatus, setChosenStatus] = useState<WarningStatus>('UNTREATED');
  const [showsAll, setShowsAll] = useState(false);
  const change = useWrite(
    (warning: CommunityWarning, status: WarningStatus) => handleWarning(network, warning, status),
    communityKey(network),
    () => toast.success(words('updateSuccess')),
  );
  const openDevice = (itemInfo: CommunityWarning) => {
    const tab = COMMUNITY_TAB.find(({ nimboType }) => nimboType === itemInfo.deviceType);
    if (!tab) return toast.showCenterTips(words('unknownClassWarn'));
    navigate('CommunityItemDetail', { network, fromNimbo, detailType: tab.detailType, itemInfo });
  };
  const runAct = (warning: CommunityWarning, act: Act) =>
    act === 'look' ? openDevice(warning) : change.run(warning, act);
  const warningsIn = (status: string) => warnings.filter(({ handleStatus }) => handleStatus === status);
  const chosenWarnings = warningsIn(chosenStatus);
  const shownWarnings = showsAll ? chosenWarnings : chosenWarnings.slice(0, MAX_FIRST_WARNINGS);
  return (
    <Card title={words('warnList')}>
      <Tabs
        tabs={Object.entries(states).map(([value, { tab }]) => ({
          value: value as WarningStatus,
          label: words(tab),
          count: warningsIn(value).length,
        }))}
        value={chosenStatus}
        onChange={setChosenStatus}
      />
      {chosenWarnings.length ? null : <Text style={type.note}>{I18n.t('common.noData')}</Text>}
      {shownWarnings.map((warning, index) => {
        const { name, acts } = states[warning.handleStatus];
        return (
          <View key={warning.id} style={[styles.row, !index && styles.first]}>
            <View style={styles.event}>
              <Iconfont
                name="zhuyi"
                size={20}
                color={tones[chosenStatus === 'RECOVERED' ? 'neutral' : 'warning'].text}
              />
              <View style={styles.words}>
                <Text style={type.text}>{warning.warnLog}</Text>
                <Text style={type.note}>{`${timeOf(warning.warnCreateTime)}   ${words(name)}`}</Text>
              </View>
            </View>
            {acts.length ? (
              <View style={styles.acts}>
                {acts.map((act, actIndex) => (
                  <Button
                    key={act}
                    size="middle"
                    type={actIndex || act === 'look' ? undefined : 'primary'}
                    disabled={change.isBusy}
                    onPress={() => runAct(warning, act)}
                  >
                    {words(actNames[act] ?? '')}
                  </Button>
                ))}
              </View>
            ) : null}
          </View>
        );
      })}
      {chosenWarnings.length > MAX_FIRST_WARNINGS ? (
        <Button type="text" onPress={() => setShowsAll(!showsAll)}>
          {showsAll ? I18n.t('netInfo.showLess') : I18n.t('SmartCommunity.showAll', { count: chosenWarnings.length })}
        </Button>
      ) : null}
    </Card>
  );
}

const styles = StyleSheet.create({
  row: { ...hairline, gap: space.m, paddingTop: space.m },
  first: { borderTopWidth: 0, paddingTop: 0 },
  event: { flexDirection: 'row', gap: space.s },
  words: { flex: 1, gap: 2 },
  acts: { flexDirection: 'row', justifyContent: 'flex-end', gap: space.s },
});
