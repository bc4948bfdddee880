import { useDeferredValue, useEffect, useMemo, useState } from 'react';
import { RefreshControl, ScrollView, StyleSheet, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { ChooseProjectMethodOld } from '#/components/network/ChooseProjectMethodOld';
import { pageColumn, useWholeWindow } from '#/components/pageWidth';
import { FloatingButton } from '#/components/screen/FloatingButton';
import { Notice } from '#/components/screen/Notice';
import { Tabs } from '#/components/screen/Tabs';
import { space } from '#/components/theme';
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
import { FilterBar, FilterPanel, FilterRoom, useProjectFilter } from './projects/FilterBar';
import { initJPush } from './projects/initJPush';
import { useInternet } from './projects/internetCheck';
import { ListNotice } from './projects/ListNotice';
import { type EmptyReason, Placeholder } from './projects/Placeholder';
import { ProjectList } from './projects/ProjectList';
import { filterProjectList, searchProjects } from './projects/projectFilter';
import { OWN, SHARED, type TabIndex } from './projects/projectTabs';
import { SearchBar, useSearchBar } from './projects/SearchBar';
import { ShareReceipt } from './projects/ShareReceipt';
import { ToolBar } from './projects/ToolBar';
import { useActivation } from './projects/useActivation';
import { useProjects } from './projects/useProjects';
import { useRenewal } from './projects/useRenewal';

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
  const renewal = useRenewal(activeTab, isLoggedIn, hasInternet);
  const { isRenewing, isEmpty, isPart, showLoadingPortText, failure, isRead, isPulled, pull } = renewal;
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

  /** Returns why there are no rows, or undefined if there are some. */
  const findEmptyReason = (): EmptyReason | undefined => {
    if (showLoadingPortText) return 'requested';
    if (projects.length) return foundNetworks.length ? undefined : 'noMatch';
    if (!isLoaded) return 'loading';
    if (!isLoggedIn) return own.length ? 'noShared' : 'signedOut';
    // Just after a renewal, `useProjects` may not have its rows yet.
    if (isRenewing || !isEmpty()) return 'loading';
    if (failure || isNoNet) return 'failed';
    return activeTab === OWN ? 'first' : 'noShared';
  };
  const reason = findEmptyReason();
  const isWaitingForRows = reason === 'loading' || reason === 'requested';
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

  // The page of the first project has a button of its own, which may replace the page that is loading.
  const isFirstPossible = reason === 'first' || reason === 'loading';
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
        {reason ? (
          <ScrollView
            contentContainerStyle={styles.content}
            keyboardShouldPersistTaps="handled"
            refreshControl={refresh}
          >
            {notices}
            {typedName ? <View style={styles.gap} /> : <ToolBar />}
            <Placeholder
              {...{ reason, activeTab, isLoggedIn, renewal }}
              typed={searchValue}
              onClear={clear}
              onCreate={create}
            />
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
        <ListNotice
          isOffline={isNoNet}
          isPart={isPart && projects.length > 0}
          onRetry={pull}
          isAboveButton={hasRoomForCreate}
        />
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
  float: { position: 'absolute', right: space.l, bottom: space.l },
});
