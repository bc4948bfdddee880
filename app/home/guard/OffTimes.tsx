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

/** The times at which the client has no Internet. */
export function OffTimes({ network, fromNimbo, client }: Props) {
  const t = I18n.t;
  // Rules for today alone are shown by `ChildCard`.
  const weekly = client.guardInfo?.ruleList?.filter((rule) => rule.type !== 'single') ?? [];
  const clock = weekly.length ? clockNote('project', client.guardInfo?.zone) : undefined;
  const isFree = isAllAllow(client);
  const editStaNameCb = (name: string) => showName(network, client.mac, name);
  const saveName = (name: string) => renameGuarded(network, client, name);
  const open = () =>
    navigate('AclRuleList', { network, fromNimbo, item: client, from: 'home', editStaNameCb, saveName });
  // Proposes the days that have no times yet.
  const others = weekdayEn.filter((day) => !weekly.some(({ selectWeekDay }) => selectWeekDay?.includes(day)));
  const proposal = { ...bedtime, days: others.length ? others : bedtime.days };
  const loadData = (added?: AccessCtrlRule) => {
    if (!added) return;
    const { rule } = forMatAclRule(added);
    showGuardChange(network, client.mac, ({ ruleList = [], ...guard }) => {
      // The new rule may have been read already.
      const otherRules = ruleList.filter(({ ruleName }) => ruleName !== rule.ruleName);
      return { ...guard, ruleList: [...otherRules, rule] };
    });
  };
  const add = () => navigate('AclRule', { network, fromNimbo, loadData, staInfo: client, type: 'add', proposal });
  return (
    <Rows
      title={t('guardKid.onInternetTime')}
      head={clock ? <Text style={type.note}>{clock}</Text> : undefined}
      note={t(isFree ? 'guardKid.notNow' : 'guardKid.offTimesText')}
    >
      {weekly.map(({ showStartTime: start = '', showEndTime: end = '', showWeekday, selectWeekDay, ruleName }) => {
        const until = start > end ? t('accessControl.tomorrow', { time: end }) : end;
        const times = start ? `${start} – ${until}` : t('accessControl.otherTimes');
        return (
          <Row
            key={ruleName}
            title={<Text style={type.name}>{times}</Text>}
            note={selectWeekDay?.length === weekdayEn.length ? t('guardKid.everyDay') : showWeekday}
            disabled={isFree}
            onPress={open}
          />
        );
      })}
      <Row
        icon={weekly.length ? 'plus' : 'bed'}
        title={t(weekly.length ? 'guardKid.addAnother' : 'guardKid.addTimes')}
        note={weekly.length ? undefined : t('guardKid.addTimesText')}
        disabled={isFree || isLookOnly(network)}
        onPress={add}
      />
    </Rows>
  );
}
