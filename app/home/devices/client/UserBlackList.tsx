/*
 * Shows which clients one network keeps out, and lets the user act on them. The screen reads the
 * network's filters, and `filterFor` picks the one whose type and `macList` decide what is drawn:
 * an empty state, a notice, or a row for each entry. Every row makes its own write with
 * `useBlock`, which is tied to the key of the same filters. Adding clients happens on another
 * page, to which the foot button passes the network.
 */
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Empty } from '#/components/screen/Empty';
import { Notice } from '#/components/screen/Notice';
import { Reading } from '#/components/screen/Reading';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { macText } from '#/core/helpers/mac';
import { toast } from '#/core/helpers/toast';
import { navigate, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useFilters } from '#/features/clients';
import { filterFor, type MacEntry } from '#/model/clients/staFilter';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { isLookOnly, LookOnly } from '../../shared/LookOnly';
import { useBlock } from './useBlock';

/** A blocked client, with a button that lets it in again. */
function BlockedRow({ network, entry }: { network: NetworkRecord; entry: MacEntry }) {
  const t = I18n.t;
  // `||` also catches an empty name, so the title then falls back to the MAC, which the note shows
  // as well.
  const name = entry.name || macText(entry.mac);
  // The callback ignores the `isBlocked` it gets, because a row only ever runs the write with
  // `false`.
  const { run, isBusy } = useBlock(network, () => toast.success(t('homeDeviceInfo.removeOk')));
  return (
    <Row
      icon="account-cancel"
      title={name}
      note={macText(entry.mac)}
      control={
        <Button
          size="small"
          accessibilityLabel={t('blackList.letIn', { name })}
          disabled={isLookOnly(network)}
          loading={isBusy}
          onPress={() => run([entry], false)}
        >
          {t('homeDeviceInfo.letIn')}
        </Button>
      }
    />
  );
}

/**
 * Lists the clients that may not join the home's Wi-Fi, each with a button that lets it in again. Another button blocks
 * more clients.
 */
export default function UserBlackList({ route }: ScreenProps<'UserBlackList'>) {
  const t = I18n.t;
  const { network, fromNimbo } = route.params;
  useHeader({ title: t('scene.blackListName'), subtitle: network.networkName });
  const query = useFilters(network, true);
  // With an "allow" filter, `macList` doesn't hold blocked clients, so a row with a button to let
  // them in would be wrong. A notice takes the place of the rows, and the foot button is disabled.
  // This is also `false` while nothing has been read, which is why that button checks `query.data`
  // separately.
  const isOnlyListed = !!query.data && filterFor(query.data).type === 'allow';
  const add = () => navigate('UserBlackConfig', { network, fromNimbo });
  return (
    <Screen
      foot={
        <Button type="primary" disabled={!query.data || isOnlyListed || isLookOnly(network)} onPress={add}>
          {t('blackList.blackAddName')}
        </Button>
      }
      refreshing={query.isRefetching}
      onRefresh={() => void query.refetch()}
    >
      <LookOnly network={network} />
      <Reading
        query={query}
        failure={t('blackList.notRead')}
        isEmpty={(filters) => !filterFor(filters).macList.length}
        empty={<Empty icon="account-cancel" title={t('blackList.nobody')} text={t('blackList.nobodyText')} />}
      >
        {(filters) =>
          isOnlyListed ? (
            <Notice text={t('blackList.onlyListed')} />
          ) : (
            <Rows note={t('blackList.note')}>
              {filterFor(filters).macList.map((entry) => (
                <BlockedRow key={entry.mac} network={network} entry={entry} />
              ))}
            </Rows>
          )
        }
      </Reading>
    </Screen>
  );
}
