import { askBefore } from '#/components/overlay/askBefore';
import { Reading } from '#/components/screen/Reading';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Skeleton } from '#/components/screen/Skeleton';
import { StatusBadge } from '#/components/screen/StatusBadge';
import { useWrite } from '#/core/changes/useWrite';
import { sameMac } from '#/core/helpers/mac';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { setBlocked } from '#/model/clients/blackList';
import type { StaInfo } from '#/model/clients/getStaInfoList';
import { entryOf, filterFor } from '#/model/clients/staFilter';
import { staFilterKey } from '#/model/readKeys';
import { mayWrite } from '#/model/share/isShared';
import type { NetworkTarget } from '#/model/store/NetworkTarget';
import { useFilters, useIsOwn } from './reads';

type Props = NetworkTarget & { client: StaInfo; name: string };

/**
 * Shows a button that keeps a client off the network's Wi-Fi, or lets it in again. If only listed clients may join at
 * all, it leads to that list instead.
 */
export function BlockRow({ network, fromNimbo, client, name }: Props) {
  const t = I18n.t;
  const { mac } = client;
  const isOwnPhone = useIsOwn(network);
  const filters = useFilters(network, fromNimbo);
  const setBlock = useWrite(
    (isBlocked: boolean) => setBlocked(network, fromNimbo, entryOf(mac, name), isBlocked),
    staFilterKey(network),
  );
  const isLocked = setBlock.isBusy || (fromNimbo && mayWrite(network) === false);
  const askToBlock = () =>
    askBefore(
      {
        title: t('netInfo.blockTitle', { name }),
        message: t(isOwnPhone(client) ? 'netInfo.blockOwnText' : 'netInfo.blockText'),
        act: t('netInfo.block'),
      },
      () => setBlock.run(true),
    );
  return (
    <Reading query={filters} failure={t('netInfo.filterNotRead')} loading={<Skeleton kind="rows" rows={1} />}>
      {(allFilters) => {
        const { type, macList } = filterFor(allFilters);
        if (type === 'allow') {
          return (
            <Rows note={t('StaBlackWhiteDetail.onlyListed')}>
              <Row
                title={t('StaBlackWhiteList.title')}
                onPress={() => navigate('StaBlackWhiteList', { network, fromNimbo })}
              />
            </Rows>
          );
        }
        const isBlocked = macList.some((blockedClient) => sameMac(blockedClient.mac, mac));
        return isBlocked ? (
          <Rows note={t('netInfo.blockedText')}>
            <Row
              title={t('netInfo.letIn')}
              right={<StatusBadge tone="danger" text={t('netInfo.blocked')} />}
              disabled={isLocked}
              arrow={false}
              onPress={() => setBlock.run(false)}
            />
          </Rows>
        ) : (
          <Rows>
            <Row title={t('netInfo.blockOnWifi')} danger disabled={isLocked} arrow={false} onPress={askToBlock} />
          </Rows>
        );
      }}
    </Reading>
  );
}
