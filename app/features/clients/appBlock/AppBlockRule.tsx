import { useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { lookOnlyNote } from '#/components/network/lookOnlyNote';
import { askName } from '#/components/overlay/askName';
import { askToConfirm } from '#/components/overlay/askToConfirm';
import { tell } from '#/components/overlay/tell';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { LateNotice } from '#/components/screen/LateNotice';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { Segments } from '#/components/screen/Segments';
import { useWayBack } from '#/components/screen/useWayBack';
import { Canceled } from '#/core/changes/Canceled';
import { Unanswered } from '#/core/changes/ensureSuccess';
import { useWrite } from '#/core/changes/useWrite';
import { toast } from '#/core/helpers/toast';
import { back, navigate, type ScreenProps } from '#/core/navigation';
import { reasonOf } from '#/core/reasonOf';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { listed, sentences } from '#/core/text/phrases';
import {
  checkIpSegment,
  DEFAULT_RANGE,
  deletePolicies,
  newRange,
  rangeOf,
  type StoredPolicy,
  savePolicy,
  timeGroupOf,
  timeGroups,
} from '#/model/clients/appPolicies';

/** Lets the user block applications for a range of IP addresses at certain times, or change or delete such a rule. */
export default function AppBlockRule({ route }: ScreenProps<'AppBlockRule'>) {
  const t = I18n.t;
  const { network, fromNimbo, item, cb: renewList } = route.params;
  const [remark, setRemark] = useState(item?.comment || t('common.unremark'));
  const [range, setRange] = useState(item ? rangeOf(item) : newRange(network));
  const [times, setTimes] = useState(item ? timeGroupOf(item.tr_group) : t('common.allTime'));
  const [applist, setApplist] = useState(item?.applist ?? []);
  const form = JSON.stringify([remark, range, times, applist]);
  const [firstForm] = useState(form);
  const [isChecked, setChecked] = useState(false);
  const rangeError = checkIpSegment(range);

  const [fault, setFault] = useState<string>();
  /**
   * Saves the rule, or deletes `removedRule`. If no answer comes, goes back to the list, which shows what the gateway
   * has by now.
   */
  const write = useWrite(
    async (removedRule?: StoredPolicy) => {
      const isDeletion = !!removedRule;
      const comment = remark === t('common.unremark') ? '' : remark;
      const details = { networkName: network.lnid };
      if (isDeletion) trackEvent(eventRecords.delAppBlockRule, details, { network, fromNimbo });
      else trackEvent(eventRecords.saveAppBlockRule, { ...details, applist }, { network });
      try {
        if (removedRule) await deletePolicies(network, fromNimbo, [removedRule]);
        else await savePolicy(network, fromNimbo, { comment, applist, range: range.replaceAll(' ', ''), times }, item);
      } catch (error) {
        console.log('a rule for applications was not written', error);
        const failure = t(isDeletion ? 'common.delConfigFail' : 'common.saveConfigError');
        if (error instanceof Canceled) throw error;
        if (!(error instanceof Unanswered)) throw new Error(sentences(failure, reasonOf(error)));
        // The list shows what the gateway has by now.
        back(route);
        tell('common.notice', reasonOf(error));
        // Ends the write without a second message.
        throw new Canceled();
      } finally {
        renewList?.();
      }
      return isDeletion;
    },
    [],
    (isDeletion) => {
      toast.success(t(isDeletion ? 'common.delConfigOK' : 'common.saveConfigOk'));
      back(route);
    },
    { setFault },
  );
  const lookOnly = lookOnlyNote(network, fromNimbo);
  useHeader({
    title: remark,
    subtitle: network.networkName,
    onBack: useWayBack(route, form !== firstForm && !lookOnly && !write.isBusy),
    right: !lookOnly && {
      label: t('appBlock.addRemark'),
      icon: 'pencil',
      disabled: write.isBusy,
      onPress: () =>
        askName({
          title: t('appBlock.addRemark'),
          name: remark,
          check: () => '',
          onConfirm: (text) => setRemark(text || t('common.unremark')),
        }),
    },
  });
  const save = () => {
    setChecked(true);
    if (rangeError) return;
    if (!applist.length) return void toast.showCenterTips(t('appBlock.selectOneApp'));
    write.run();
  };
  const saveButton = (
    <Button key="save" type="primary" loading={write.isBusy} onPress={save}>
      {t(write.isBusy ? 'appBlock.configing' : 'common.save')}
    </Button>
  );
  const deleteButton = item && (
    <Button key="delete" onPress={() => askToConfirm(t('appBlock.sure2DelApp'), () => write.run(item))}>
      {t('common.delete')}
    </Button>
  );
  return (
    <Screen
      isLocked={write.isBusy}
      isReadOnly={!!lookOnly}
      foot={lookOnly ?? (deleteButton && !write.isBusy ? [deleteButton, saveButton] : saveButton)}
    >
      {fault ? <LateNotice tone="danger" text={fault} /> : null}
      <Card>
        <Field
          label={t('appBlock.inputIPSection')}
          help={t('appBlock.rangeHelp')}
          error={isChecked ? rangeError || undefined : undefined}
        >
          <Input
            value={range}
            onChangeText={setRange}
            placeholder={DEFAULT_RANGE}
            maxLength={32}
            keyboardType="numbers-and-punctuation"
          />
        </Field>
        <Field
          label={t('appBlock.selectForbitTimeLabel')}
          help={timeGroups().includes(times) ? undefined : t('appBlock.otherTimes', { times })}
        >
          <Segments
            options={timeGroups().map((name) => ({ value: name, label: name }))}
            value={times}
            onChange={setTimes}
          />
        </Field>
      </Card>
      <Rows>
        <Row
          title={t('appBlock.forbitApp')}
          note={listed(applist) || t('appBlock.noSetting')}
          onPress={() =>
            navigate('AppLibrary', {
              network,
              fromNimbo,
              type: applist.length ? 'edit' : 'add',
              blockAppNameList: applist,
              cb: setApplist,
            })
          }
        />
      </Rows>
    </Screen>
  );
}
