import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { lookOnlyNote } from '#/components/network/lookOnlyNote';
import { askToConfirm } from '#/components/overlay/askToConfirm';
import { Empty } from '#/components/screen/Empty';
import { Reading } from '#/components/screen/Reading';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { useWrite } from '#/core/changes/useWrite';
import { toast } from '#/core/helpers/toast';
import { navigate, type ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { listed } from '#/core/text/phrases';
import { useRead } from '#/core/useRead';
import { deletePolicies, rangeOf, readPolicies, type StoredPolicy, timeGroupOf } from '#/model/clients/appPolicies';

/**
 * Lists the rules that block applications, with the addresses and times for which they hold. The user can add and open
 * rules, and delete them all.
 */
export default function AppBlockList({ route }: ScreenProps<'AppBlockList'>) {
  const t = I18n.t;
  const { network, fromNimbo } = route.params;
  const query = useRead(['appBlock', network.lnid, `${fromNimbo}`], () => readPolicies(network, fromNimbo));
  const clear = useWrite(
    async (rules: StoredPolicy[]) => {
      trackEvent(eventRecords.delAppBlockRule, { networkName: network.lnid }, { network, fromNimbo });
      await deletePolicies(network, fromNimbo, rules);
    },
    ['appBlock', network.lnid],
    () => toast.success(t('common.delConfigOK')),
  );
  const lookOnly = lookOnlyNote(network, fromNimbo);
  const rules = query.data ?? [];
  const askToClear = () => askToConfirm(t('appBlock.tips'), () => clear.run(rules), { act: t('appBlock.clearAll') });
  useHeader({
    title: t('appBlock.title'),
    subtitle: network.networkName,
    right:
      rules.length && !lookOnly
        ? { label: t('appBlock.clearAll'), disabled: clear.isBusy, onPress: askToClear }
        : undefined,
  });
  const open = (item?: StoredPolicy) =>
    navigate('AppBlockRule', { network, fromNimbo, type: item ? 'edit' : 'add', item, cb: () => void query.refetch() });
  return (
    <Screen
      refreshing={query.isRefetching}
      onRefresh={() => void query.refetch()}
      isLocked={clear.isBusy}
      foot={
        lookOnly ??
        (query.data ? (
          <Button type="primary" onPress={() => open()}>
            {t('common.add')}
          </Button>
        ) : undefined)
      }
    >
      <Reading
        query={query}
        failure={t('accessControl.getConfigFail')}
        isEmpty={() => !rules.length}
        empty={<Empty icon="jinzhi" title={t('appBlock.noConfig')} text={t('appBlock.noConfigText')} />}
      >
        {() => (
          <Rows>
            {rules.map((rule) => (
              <Row
                key={rule.policy}
                title={rule.comment || t('common.unremark')}
                note={`${listed(rule.applist)}\n${timeGroupOf(rule.tr_group)} · ${rangeOf(rule)}`}
                onPress={() => open(rule)}
              />
            ))}
          </Rows>
        )}
      </Reading>
    </Screen>
  );
}
