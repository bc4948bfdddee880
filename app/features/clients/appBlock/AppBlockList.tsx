import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { lookOnlyNote } from '#/components/network/lookOnlyNote';
import { Empty } from '#/components/screen/Empty';
import { Reading } from '#/components/screen/Reading';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { navigate, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { listed } from '#/core/text/phrases';
import { useRead } from '#/core/useRead';
import { rangeOf, readPolicies, type StoredPolicy, timeGroupOf } from '#/model/clients/appPolicies';

/** Lists which applications are blocked for which clients. */
export default function AppBlockList({ route }: ScreenProps<'AppBlockList'>) {
  const t = I18n.t;
  const { network, fromNimbo } = route.params;
  useHeader({ title: t('appBlock.title'), subtitle: network.networkName });
  const query = useRead(['appBlock', network.lnid, `${fromNimbo}`], () => readPolicies(network, fromNimbo));
  const open = (item?: StoredPolicy) =>
    navigate('AppBlockRule', { network, fromNimbo, type: item ? 'edit' : 'add', item, cb: () => void query.refetch() });
  return (
    <Screen
      refreshing={query.isRefetching}
      onRefresh={() => void query.refetch()}
      foot={
        lookOnlyNote(network, fromNimbo) ??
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
        isEmpty={(rules) => !rules.length}
        empty={<Empty icon="jinzhi" title={t('appBlock.noConfig')} text={t('appBlock.noConfigText')} />}
      >
        {(rules) => (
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
