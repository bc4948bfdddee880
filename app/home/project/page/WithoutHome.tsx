import { useState } from 'react';
import { RefreshControl, ScrollView, StyleSheet } from 'react-native';
import { pageColumn } from '#/components/pageWidth';
import { Empty } from '#/components/screen/Empty';
import { Failure } from '#/components/screen/Failure';
import { Skeleton } from '#/components/screen/Skeleton';
import { space } from '#/components/theme';
import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getOwner } from '#/model/store/ownership';
import { getAppName } from '#/platform/phone';
import { NotReached } from '../../shared/NotReached';
import { gotoCreateNet } from '../add/addRouter';
import { explainOtherNetworks, isInCloud } from '../homes/readHomes';
import type { useHomes } from '../homes/useHomes';
import { HomeHeader } from './HomeHeader';
import { NoHome } from './NoHome';
import { RepeaterAway } from './RepeaterAway';

type Props = {
  /** Empty if no user is signed in. */
  account: string;
  userName?: string;
  /** A home without routers, or one that the cloud doesn't have. */
  home?: NetworkRecord;
  /** The name of the home that was shown last. */
  lastName?: string;
  homesQuery: ReturnType<typeof useHomes>['homesQuery'];
  onUser: () => void;
  onChoose: () => void;
};

/**
 * The first page while it can't show a home. Says that the home is still being read, or why it can't be shown: the login
 * has expired, the cloud doesn't have the home, or the homes couldn't be read. Otherwise offers to add a router.
 */
export function WithoutHome({ account, userName, home, lastName, homesQuery, onUser, onChoose }: Props) {
  const t = I18n.t;
  const [isPulled, setPulled] = useState(false);
  const refresh = async () => {
    setPulled(true);
    await homesQuery.refetch();
    setPulled(false);
  };
  const isReading = !!account && !home && homesQuery.isPending;
  const renderPlaceholder = () => {
    if (isReading) {
      return (
        <>
          <Skeleton kind="block" />
          <Skeleton rows={4} />
        </>
      );
    }
    if (!account && getOwner()) {
      return (
        <Empty
          icon="account"
          title={t('cloudCommon.sessionNotValid')}
          action={t('NetInfoDetail.goLogin')}
          onAction={onUser}
        />
      );
    }
    if (home && !isInCloud(home)) return <NotReached home={home} />;
    if (!home && homesQuery.error) {
      return (
        <>
          <RepeaterAway />
          <Failure title={t('home.notRead')} error={homesQuery.error} onRetry={refresh} />
        </>
      );
    }
    return undefined;
  };
  const placeholder = renderPlaceholder();
  const title = home?.networkName ?? (isReading ? lastName : undefined);
  return (
    <>
      <HomeHeader
        userName={userName}
        onUser={onUser}
        title={title ?? getAppName()}
        text={title ? undefined : t('project.homeTips', { appName: getAppName() })}
        onChoose={home && onChoose}
      />
      {placeholder ? (
        <ScrollView
          contentContainerStyle={[styles.placeholder, pageColumn()]}
          refreshControl={<RefreshControl refreshing={isPulled} onRefresh={() => void refresh()} />}
        >
          {placeholder}
        </ScrollView>
      ) : (
        <NoHome
          isPulled={isPulled}
          onRefresh={account ? () => void refresh() : undefined}
          onSignIn={account ? undefined : onUser}
          onAdd={() => void gotoCreateNet(home)}
          note={account && !home ? explainOtherNetworks() : undefined}
        />
      )}
    </>
  );
}

const styles = StyleSheet.create({ placeholder: { padding: space.l, gap: space.m } });
