import { StyleSheet, View } from 'react-native';
import { ActivityIndicatorText } from '#/components/screen/ActivityIndicatorText';
import { Failure } from '#/components/screen/Failure';
import { Skeleton } from '#/components/screen/Skeleton';
import { space } from '#/components/theme';
import { I18n } from '#/core/text/I18n';
import { FirstProject, LoginOffer, LookAround, NoMatch, NoShared } from './EmptyProjects';
import { OWN, type TabIndex } from './projectTabs';
import type { useRenewal } from './useRenewal';

/** Why there are no rows. */
export type EmptyReason = 'requested' | 'noMatch' | 'loading' | 'signedOut' | 'failed' | 'noShared' | 'first';

type Props = {
  reason: EmptyReason;
  activeTab: TabIndex;
  isLoggedIn: boolean;
  /** What the user searches for. */
  typed: string;
  renewal: ReturnType<typeof useRenewal>;
  /** Shows all projects again. */
  onClear: () => void;
  onCreate: () => void;
};

/** Stands in place of the list of projects: says why it has no rows, and what the user can do. */
export const Placeholder = (props: Props) => <View style={styles.column}>{contentOf(props)}</View>;

const contentOf = ({ reason, activeTab, isLoggedIn, typed, renewal, onClear, onCreate }: Props) => {
  const { showLoadingPortText, isRenewing, isRead, isPart, failure, pull } = renewal;
  switch (reason) {
    case 'requested':
      return <ActivityIndicatorText text={showLoadingPortText} />;
    case 'noMatch':
      return <NoMatch typed={typed} isReading={isRenewing && !isRead} isPart={isPart} onClear={onClear} />;
    case 'loading':
      return [1, 2, 3, 4].map((index) => <Skeleton key={index} rows={1} />);
    case 'signedOut':
      return (
        <>
          <LoginOffer />
          {activeTab === OWN ? <LookAround isLoggedIn={false} /> : null}
        </>
      );
    case 'failed':
      return <Failure title={I18n.t('projectV2.notRead')} error={failure ?? { kind: 'offline' }} onRetry={pull} />;
    case 'noShared':
      return <NoShared isLoggedIn={isLoggedIn} />;
    case 'first':
      return <FirstProject onCreate={onCreate} />;
  }
};

const styles = StyleSheet.create({ column: { gap: space.m, paddingHorizontal: space.l } });
