import { type ReactNode, useDeferredValue, useEffect, useMemo, useState } from 'react';
import { RefreshControl, ScrollView, StyleSheet, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { ChooseProjectMethodOld } from '#/components/network/ChooseProjectMethodOld';
import { tell } from '#/components/overlay/tell';
import { pageColumn, useWholeWindow } from '#/components/pageWidth';
import { ActivityIndicatorText } from '#/components/screen/ActivityIndicatorText';
import { Failure } from '#/components/screen/Failure';
import { FloatingButton } from '#/components/screen/FloatingButton';
import { Notice } from '#/components/screen/Notice';
import { Skeleton } from '#/components/screen/Skeleton';
import { Tabs } from '#/components/screen/Tabs';
import { radius, shadow, space } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { navigate } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { gotoLogin } from '#/features/account';
import { isListWhole } from '#/model/sync/syncNetworks';
import { getNimboAllDeviceTypeMap } from '#/services/cloud/deviceTypes';
import { addByCode, createByWifi, mayAddProject } from './projects/addProject';
import { DemoTip } from './projects/DemoTip';
import { FirstProject, LoginOffer, LookAround, NoMatch, NoShared } from './projects/EmptyProjects';
import { FilterBar, FilterPanel, FilterRoom, useProjectFilter } from './projects/FilterBar';
import { initJPush } from './projects/initJPush';
import { useInternet } from './projects/internetCheck';
import { ProjectList } from './projects/ProjectList';
import { filterProjectList, searchProjects } from './projects/projectFilter';
import { OWN, SHARED, type TabIndex } from './projects/projectTabs';
import { SearchBar, useSearchBar } from './projects/SearchBar';
import { ShareReceipt } from './projects/ShareReceipt';
import { ToolBar } from './projects/ToolBar';
import { useActivation } from './projects/useActivation';
import { useProjects } from './projects/useProjects';
import { useRenewal } from './projects/useRenewal';

const explainNoInternet = () => tell('projectV2.noInternetTitle', I18n.t('projectV2.noInternetText'));

/** What the page shows below its tabs. */
type Face = 'requested' | 'list' | 'noMatch' | 'loading' | 'signedOut' | 'failed' | 'noShared' | 'first';

/**
 * Lists the installer's own projects on one tab, and those that others share with him on the other. He can search and
 * filter them, open one, or create a new one.
 */
export default function Project() {
  const [activeTab, setActiveTab] = useState<TabIndex>(OWN);
  const [searchValue, setSearchValue] = useState('');
  /** Whether the sheet is open on which the user chooses how to add a project. */
  const [isShowProject, setShowProject] = useState(false);
  const { own, ownCount, shared, version, isLoaded, account, isLoggedIn } = useProjects();
  const hasInternet = useInternet();
  const isNoNet = hasInternet === false;
  const { isRenewing, isEmpty, isPart, showLoadingPortText, failure, isRead, isPulled, pull } = useRenewal(
    activeTab,
    isLoggedIn,
    hasInternet,
  );
  const ownFilter = useProjectFilter();
  const sharedFilter = useProjectFilter();
  useEffect(() => initJPush(account), [account]);
  // Scanning a device's code needs the models, and on site there may be no Internet. New ones come out all the time.
  useEffect(() => {
    if (isLoggedIn) void getNimboAllDeviceTypeMap(true);
  }, [isLoggedIn]);

  const projects = activeTab === OWN ? own : shared;
  const filter = activeTab === OWN ? ownFilter : sharedFilter;
  /** Lags behind while thousands of projects are searched. What stands around the rows changes with them. */
  const typedName = useDeferredValue(searchValue);
  const foundNetworks = useMemo(
    () => searchProjects(filterProjectList(projects, filter.applied), typedName),
    [projects, filter.applied, typedName],
  );
  const bar = useSearchBar(foundNetworks.length);
  const activation = useActivation(styles.notice);

  /** Returns what to show below the tabs: the list of projects, or why there is none. */
  const chooseFace = (): Face => {
    if (showLoadingPortText) return 'requested';
    if (projects.length) return foundNetworks.length ? 'list' : 'noMatch';
    if (!isLoaded) return 'loading';
    if (!isLoggedIn) return own.length ? 'noShared' : 'signedOut';
    // Just after a renewal, `useProjects` may not have its rows yet.
    if (isRenewing || !isEmpty()) return 'loading';
    if (failure || isNoNet) return 'failed';
    return activeTab === OWN ? 'first' : 'noShared';
  };
  const face = chooseFace();
  const isWaitingForRows = face === 'loading' || face === 'requested';
  // Also without projects: the tabs below it would move if it went.
  const hasSearch = isLoggedIn || projects.length > 0;
  const isSearchHidden = bar.isHidden && !searchValue;

  useWholeWindow();
  useHeader({
    title: I18n.t('home.projects'),
    noBack: true,
    wide: true,
    right: [
      ...(hasSearch && !isSearchHidden
        ? []
        : [{ label: I18n.t('Search.hint'), icon: 'fangdajing', onPress: () => navigate('Search') }]),
      { label: I18n.t('projectV2.sweepCode'), icon: 'saoma', onPress: () => void addByCode() },
    ],
  });

  const _onTabPress = (index: TabIndex) => {
    if (index === activeTab) return;
    filter.onHideFilterItemPress();
    bar.show();
    setSearchValue('');
    setActiveTab(index);
  };
  const clear = () => {
    filter.clear();
    setSearchValue('');
  };
  const create = () => {
    trackEvent(eventRecords.evClickCreareNewProject3, { nowHasProject: own.length > 0 });
    if (mayAddProject()) setShowProject(true);
  };
  const begin = (way: 'scan' | 'create') => {
    setShowProject(false);
    void (way === 'scan' ? addByCode() : createByWifi());
  };

  const pages: Record<Exclude<Face, 'list'>, () => ReactNode> = {
    requested: () => <ActivityIndicatorText text={showLoadingPortText} />,
    noMatch: () => <NoMatch typed={searchValue} isReading={isRenewing && !isRead} isPart={isPart} onClear={clear} />,
    loading: () => [1, 2, 3, 4].map((index) => <Skeleton key={index} rows={1} />),
    signedOut: () => (
      <>
        <LoginOffer />
        {activeTab === OWN ? <LookAround isLoggedIn={false} /> : null}
      </>
    ),
    failed: () => <Failure title={I18n.t('projectV2.notRead')} error={failure ?? { kind: 'offline' }} onRetry={pull} />,
    noShared: () => <NoShared isLoggedIn={isLoggedIn} />,
    first: () => <FirstProject onCreate={create} />,
  };
  // The page of the first project has a button of its own, which may replace the page that is loading.
  const isFirstPossible = face === 'first' || face === 'loading';
  const hasRoomForCreate = activeTab === OWN && !searchValue;
  const hasCreate = hasRoomForCreate && (isLoggedIn ? !isFirstPossible : own.length > 0);
  /** Returns the number of a tab's projects, or undefined if there are none as long as the list may be incomplete. */
  const countOf = (count: number, list: 'own' | 'shared') => {
    const isComplete = isLoggedIn ? isRead && isListWhole(list) : isLoaded;
    return count || isComplete ? count : undefined;
  };
  const refresh = isLoggedIn ? <RefreshControl refreshing={isPulled} onRefresh={pull} /> : undefined;
  // They scroll with the list: a low screen has no room for both.
  const notices = (
    <>
      {!isLoggedIn && own.length ? (
        <View style={styles.notice}>
          <Notice text={I18n.t('projectV2.signedOut')} action={I18n.t('projectV2.goLogin')} onAction={gotoLogin} />
        </View>
      ) : null}
      {activation.notice}
    </>
  );

  // It comes by itself, so it lies over the rows: above them it would push away what the user is about to press.
  const lateNotice = isNoNet ? (
    <Notice
      key="offline"
      tone="danger"
      icon="zhuyi"
      text={I18n.t('projectV2.currentNetUseless')}
      action={I18n.t('projectV2.why')}
      onAction={explainNoInternet}
    />
  ) : isPart && projects.length ? (
    <Notice
      key="part"
      tone="warning"
      text={I18n.t('projectV2.partlyRead')}
      action={I18n.t('common.retry')}
      onAction={pull}
    />
  ) : null;

  return (
    <View testID="first-screen" style={styles.page}>
      <View style={styles.bar}>
        <View style={[styles.top, pageColumn(true)]}>
          {hasSearch ? <SearchBar value={searchValue} onChangeText={setSearchValue} isHidden={isSearchHidden} /> : null}
          <Tabs
            value={activeTab}
            onChange={_onTabPress}
            tabs={[
              { value: OWN, label: I18n.t('projectV2.mine'), count: countOf(ownCount, 'own') },
              {
                value: SHARED,
                label: I18n.t('projectV2.sharedWithMe'),
                count: isLoggedIn ? countOf(shared.length, 'shared') : undefined,
              },
            ]}
          />
          {projects.length || isWaitingForRows ? <FilterBar filter={filter} /> : <FilterRoom />}
        </View>
      </View>
      <View style={[styles.fill, pageColumn(true)]}>
        <FilterPanel filter={filter} />
        {face !== 'list' ? (
          <ScrollView
            contentContainerStyle={styles.content}
            keyboardShouldPersistTaps="handled"
            refreshControl={refresh}
          >
            {notices}
            {typedName ? <View style={styles.gap} /> : <ToolBar />}
            <View style={styles.face}>{pages[face]()}</View>
          </ScrollView>
        ) : (
          <ProjectList
            head={notices}
            projects={foundNetworks}
            isWhole={isLoaded && (isRead || !isLoggedIn)}
            version={version}
            typed={typedName}
            choice={`${activeTab}${typedName}${JSON.stringify(filter.applied)}`}
            refreshControl={refresh}
            onScroll={bar.onScroll}
          />
        )}
        {lateNotice ? (
          <View style={[styles.float, styles.lateNotice, hasRoomForCreate && styles.aboveButton]}>{lateNotice}</View>
        ) : null}
        {hasCreate ? (
          <View style={styles.float}>
            <FloatingButton icon="jia" label={I18n.t('projectV2.createNewProject')} overRows onPress={create} />
          </View>
        ) : null}
      </View>
      <ChooseProjectMethodOld isOpen={isShowProject} onClosed={() => setShowProject(false)} _tabCreateOrScan={begin} />
      {activation.dialog}
      <DemoTip isWanted={isLoaded && !own.length && shared.some(({ extendGroup }) => !!extendGroup)} />
      <ShareReceipt onAccepted={() => (activeTab === SHARED ? pull() : _onTabPress(SHARED))} />
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: Colors.bg1 },
  fill: { flex: 1 },
  bar: { backgroundColor: Colors.bg3 },
  top: { paddingHorizontal: space.l },
  notice: { paddingHorizontal: space.l, paddingTop: space.m },
  content: { flexGrow: 1, paddingBottom: space.l },
  gap: { height: space.m },
  face: { gap: space.m, paddingHorizontal: space.l },
  float: { position: 'absolute', right: space.l, bottom: space.l },
  lateNotice: { left: space.l, borderRadius: radius.card, ...shadow.raised },
  aboveButton: { bottom: 52 + space.l + space.m },
});
