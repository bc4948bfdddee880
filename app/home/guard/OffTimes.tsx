import { Text } from 'react-native';
import { clockNote } from '#/components/device/clockNote';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { type } from '#/components/theme';
import { weekdayEn } from '#/core/helpers/weekday';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import type { AclStaInfo } from '#/model/clients/aclClients';
import { forMatAclRule } from '#/model/clients/aclRules';
import type { NetworkTarget } from '#/model/store/NetworkTarget';
import type { AccessCtrlRule } from '#/services/cloud/accessControl';
import { isLookOnly } from '../shared/LookOnly';
import { renameGuarded } from './changeGuard';
import { isAllAllow } from './guarded';
import { showGuardChange, showName } from './useGuarded';

type Props = NetworkTarget & { client: AclStaInfo };

const bedtime = { days: [...weekdayEn], start: '20:00', end: '07:00' };

/** Lists the weekly times at which the client has no Internet. A tap opens them, and the last row adds another. */
export function OffTimes({ network, fromNimbo, client }: Props) {
  const t = I18n.t;
  // Rules for today alone are shown by `ChildCard`.
  const weeklyRules = client.guardInfo?.ruleList?.filter((rule) => rule.type !== 'single') ?? [];
  const clockText = weeklyRules.length ? clockNote('project', client.guardInfo?.zone) : undefined;
  const areLimitsLifted = isAllAllow(client);
  const editStaNameCb = (name: string) => showName(network, client.mac, name);
  const saveName = (name: string) => renameGuarded(network, client, name);
  const openRules = () =>
    navigate('AclRuleList', { network, fromNimbo, item: client, from: 'home', editStaNameCb, saveName });
  // Proposes the days that have no times yet.
  const freeDays = weekdayEn.filter((day) => !weeklyRules.some(({ selectWeekDay }) => selectWeekDay?.includes(day)));
  const proposal = { ...bedtime, days: freeDays.length ? freeDays : bedtime.days };
  const loadData = (addedRule?: AccessCtrlRule) => {
    if (!addedRule) return;
    const { rule } = forMatAclRule(addedRule);
    showGuardChange(network, client.mac, ({ ruleList = [], ...guard }) => {
      // The new rule may have been read already.
      const otherRules = ruleList.filter(({ ruleName }) => ruleName !== rule.ruleName);
      return { ...guard, ruleList: [...otherRules, rule] };
    });
  };
  const addRule = () => navigate('AclRule', { network, fromNimbo, loadData, staInfo: client, type: 'add', proposal });
  return (
    <Rows
      title={t('guardKid.onInternetTime')}
      head={clockText ? <Text style={type.note}>{clockText}</Text> : undefined}
      note={t(areLimitsLifted ? 'guardKid.notNow' : 'guardKid.offTimesText')}
    >
      {weeklyRules.map(({ showStartTime: start = '', showEndTime: end = '', showWeekday, selectWeekDay, ruleName }) => {
        const until = start > end ? t('accessControl.tomorrow', { time: end }) : end;
        const times = start ? `${start} – ${until}` : t('accessControl.otherTimes');
        return (
          <Row
            key={ruleName}
            title={<Text style={type.name}>{times}</Text>}
            note={selectWeekDay?.length === weekdayEn.length ? t('guardKid.everyDay') : showWeekday}
            disabled={areLimitsLifted}
            onPress={openRules}
          />
        );
      })}
      <Row
        icon={weeklyRules.length ? 'plus' : 'bed'}
        title={t(weeklyRules.length ? 'guardKid.addAnother' : 'guardKid.addTimes')}
        note={weeklyRules.length ? undefined : t('guardKid.addTimesText')}
        disabled={areLimitsLifted || isLookOnly(network)}
        onPress={addRule}
      />
    </Rows>
  );
}
