import { useEffect, useRef, useState } from 'react';
import { Text } from 'react-native';
import { clockNote } from '#/components/device/clockNote';
import { ClockTime } from '#/components/form/ClockTime';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { lookOnlyNote } from '#/components/network/lookOnlyNote';
import { askName } from '#/components/overlay/askName';
import { tell } from '#/components/overlay/tell';
import { Empty } from '#/components/screen/Empty';
import { Reading } from '#/components/screen/Reading';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { type } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import { Constant } from '#/core/constants/Constant';
import { sameMac } from '#/core/helpers/mac';
import { clientName } from '#/core/helpers/staInfo';
import { toast } from '#/core/helpers/toast';
import { navigate, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { queryClient, useRead } from '#/core/useRead';
import { getAccessCtrlInCheck } from '#/model/clients/aclDocument';
import { ALWAYS, forMatAclRule, newRule, type ShownRule, WEEKEND, WORKDAYS } from '#/model/clients/aclRules';
import { checkClientName, renameClient } from '#/model/clients/renameClient';
import { zoneOf } from '#/model/clients/routerZone';
import { saveRules } from '#/model/clients/saveRules';
import { aclKey } from '#/model/readKeys';
import { closeCheckedScene } from '#/model/scene/closeCheckedScene';
import { sceneProgramKeyList } from '#/model/scene/sceneTables';
import type { AccessCtrlRule } from '#/services/cloud/accessControl';
import { QuickRules } from './QuickRules';

const MAX_RULES = 32;

const englishGroups: Record<string, string> = { [WORKDAYS]: 'Weekday', [WEEKEND]: 'Weekend', [ALWAYS]: 'All Time' };

/** "22:00 ~ next day 07:00" */
const Times = ({ rule: { showStartTime = '', showEndTime = '' } }: { rule: ShownRule }) => (
  <Text style={type.title}>
    {`${showStartTime} ~ `}
    <ClockTime time={showEndTime} isNextDay={showStartTime > showEndTime} />
  </Text>
);

/**
 * Lists at what times of the week a client may not use the Internet. The user can add and open such times, and rename
 * the client. Once no client of the network has rules any more, the project's page no longer shows this function as in
 * use.
 */
export default function AclRuleList({ route }: ScreenProps<'AclRuleList'>) {
  const t = I18n.t;
  const { network, fromNimbo, item, index, from, saveName } = route.params;
  const { loadData: onAdded, editStaNameCb: onRenamed, onLoadCb: onLeft, onGuardLoadCb: onRulesRead } = route.params;
  const isHome = from === 'home';
  const [name, setName] = useState(() => clientName(item, fromNimbo));
  const keys = aclKey(network);
  const rename = useWrite(
    async (alias: string) => {
      await (saveName?.(alias) ?? renameClient(network, item.mac, alias));
      onRenamed?.(alias, index);
      return alias;
    },
    keys,
    (alias) => {
      // On site, clients are shown with their own names.
      if (!fromNimbo) return tell('netInfo.updateTerminalNameSuccess', t('netInfo.renamedInCloud'));
      setName(alias);
      toast.success(t('netInfo.updateTerminalNameSuccess'));
    },
  );
  // The cloud stores the rules, also on site.
  const lookOnly = lookOnlyNote(network);
  useHeader({
    title: isHome ? t('guardKid.onInternetTime') : name,
    subtitle: isHome ? name : network.networkName,
    right: {
      label: t('accessControl.rename'),
      disabled: rename.isBusy || !!lookOnly,
      onPress: () =>
        askName({
          title: t('homeDeviceInfo.editName'),
          id: item.mac,
          name,
          check: checkClientName,
          onConfirm: rename.run,
        }),
    },
  });

  const readKey = [...keys, `${fromNimbo}`, 'rules', item.mac];
  const query = useRead(readKey, async () => {
    const reply = await getAccessCtrlInCheck(network, [], fromNimbo);
    if (!reply.success) return reply;
    if (!reply.ruleList.length) closeCheckedScene(sceneProgramKeyList.onlineGuard.key);
    const ruleList = reply.ruleList.filter(({ mac }) => sameMac(mac, item.mac));
    onRulesRead?.(ruleList);
    return { ...reply, ruleList };
  });
  const rules = query.data?.ruleList ?? [];
  const onLeave = useRef(() => {});
  onLeave.current = () => {
    onLeft?.();
    if (query.data) onRulesRead?.(rules);
  };
  useEffect(() => () => onLeave.current(), []);

  /** Shows a new rule at once: the cloud's list takes a while. */
  const showNewRule = (newAclRule?: AccessCtrlRule) => {
    onAdded?.(newAclRule);
    if (!newAclRule) return;
    const { rule } = forMatAclRule(newAclRule);
    queryClient.setQueryData<typeof query.data>(
      readKey,
      (current) => current && { ...current, ruleList: [...current.ruleList, rule] },
    );
  };
  const [isAdding, setAdding] = useState(false);
  /**
   * The days that the user has chosen for a new rule, such as the weekend. Empty if he wants to set the times himself.
   */
  const [chosenDays, setChosenDays] = useState<string>();
  const save = useWrite(
    async (tmngtName: string) => {
      const addedRule = newRule({ mac: item.mac, type: 'cycle', tmngtName });
      await saveRules({ network, fromNimbo, newRule: addedRule });
      showNewRule(addedRule);
    },
    keys,
    () => toast.success(t('accessControl.setSuccess')),
  );
  const open = (ruleInfo?: ShownRule) =>
    navigate('AclRule', {
      network,
      fromNimbo,
      loadData: showNewRule,
      staInfo: { ...item, alias: name },
      ruleInfo,
      type: ruleInfo ? 'edit' : 'add',
    });
  const add = () => {
    setAdding(false);
    if (!chosenDays) return open();
    if (!rules.some((rule) => rule.tmngtName === chosenDays)) return save.run(chosenDays);
    const ruleName = Constant.isIntlVersion() ? englishGroups[chosenDays] : chosenDays;
    toast.showCenterTips(t('accessControl.repreatRuleTips', { ruleName }));
  };
  const askForTimes = () => (rules.length < MAX_RULES ? setAdding(true) : toast.showCenterTips(t('guardKid.timeMax')));

  // Rules for a single day, which allow or block the client today, have their own buttons elsewhere.
  const weeklyRules = rules.filter((rule) => rule.type !== 'single');
  return (
    <Screen
      foot={
        lookOnly ??
        (query.data ? (
          <Button type="primary" loading={save.isBusy} onPress={askForTimes}>
            {t('accessControl.addTime')}
          </Button>
        ) : undefined)
      }
      refreshing={query.isRefetching}
      onRefresh={() => void query.refetch()}
    >
      <Reading
        query={query}
        failure={t('accessControl.getConfigFail')}
        isEmpty={() => !weeklyRules.length}
        empty={<Empty icon="guize" title={t('accessControl.noTimedRule')} text={t('accessControl.noTimedRuleText')} />}
      >
        {() => (
          <Rows
            note={clockNote('project', zoneOf(network))}
            head={<Text style={type.name}>{t('accessControl.accessControlTip')}</Text>}
          >
            {weeklyRules.map((rule) => (
              <Row
                key={rule.ruleName}
                title={rule.showStartTime ? <Times rule={rule} /> : t('accessControl.otherTimes')}
                note={rule.showWeekday}
                onPress={() => open(rule)}
              />
            ))}
          </Rows>
        )}
      </Reading>
      {isAdding ? (
        <QuickRules chosenName={chosenDays} onChange={setChosenDays} onClose={() => setAdding(false)} onConfirm={add} />
      ) : null}
    </Screen>
  );
}
