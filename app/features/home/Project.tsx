/*
 * Shows the installer's projects on two tabs, his own and the shared ones. The list of the active
 * tab passes through that tab's filter and then the search, and the result goes to `ProjectList`,
 * unless `face` has a message or placeholder to show instead. Arriving on a tab renews its list
 * while the known projects stay visible. Each tab keeps its own filter, but the search text is
 * common to both and is emptied on a change of tab.
 */
import { type ReactNode, useDeferredValue, useEffect, useMemo, useState } from 'react';
import { RefreshControl, ScrollView, StyleSheet, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { ChooseProjectMethodOld } from '#/components/network/ChooseProjectMethodOld';
import { Failure } from '#/components/screen/Failure';
import { FloatingButton } from '#/components/screen/FloatingButton';
import { Notice } from '#/components/screen/Notice';
import { Skeleton } from '#/components/screen/Skeleton';
import { Tabs } from '#/components/screen/Tabs';
import { space } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { tell } from '#/features/account';
import { Activation } from './projects/Activation';
import { addByCode, createByWifi, mayAddProject } from './projects/addProject';
import { DemoTip } from './projects/DemoTip';
import { FirstProject, LoginOffer, NoMatch, NoShared } from './projects/EmptyProjects';
import { FilterBar, FilterPanel, useProjectFilter } from './projects/FilterBar';
import { initJPush } from './projects/initJPush';
import { useNoInternet } from './projects/internetCheck';
import { ProjectList } from './projects/ProjectList';
import { filterProjectList, searchProjects } from './projects/projectFilter';
import { SearchBar, useSearchBar } from './projects/SearchBar';
import { ShareReceipt } from './projects/ShareReceipt';
import { renewOwn, renewShared, useProjects } from './projects/useProjects';

const OWN = 0;
const SHARED = 1;

const explainNoInternet = () => tell('projectV2.noInternetTitle', I18n.t('projectV2.noInternetText'));

/** Brings a tab up to date when one comes to it, and when it is asked for. */
const useRenewal = (activeTab: number, isLoggedIn: boolean) => {
  // A list and not a flag, because renewals can overlap: those of both tabs, or two of the same
  // tab, which then stands in it twice.
  const [renewing, setRenewing] = useState<number[]>([]);
  // Kept apart from `renewing`, so that the refresh spinner turns only for `pull` and not on each
  // arrival on a tab.
  const [isPulled, setPulled] = useState(false);
  const renew = async (tab: number) => {
    setRenewing((now) => [...now, tab]);
    // A failure is only logged. The lines after it still run, so the tab doesn't stay marked as
    // renewing and `pull` can end its spinner.
    await (tab === OWN ? renewOwn() : renewShared()).catch((error) => console.log('projects not renewed', error));
    // Takes out one entry, not each one of the tab: [0, 1, 0] becomes [1, 0] when a renewal of tab
    // 0 ends, and tab 0 still counts as renewing.
    setRenewing((now) => now.filter((_, at) => at !== now.indexOf(tab)));
  };
  // biome-ignore lint/correctness/useExhaustiveDependencies: each arrival on a tab renews it once
  useEffect(() => {
    // Logging in also changes the dependencies, so the tab that is open then gets renewed without
    // a tap.
    if (isLoggedIn) void renew(activeTab);
  }, [activeTab, isLoggedIn]);
  const pull = async () => {
    setPulled(true);
    await renew(activeTab);
    setPulled(false);
  };
  return { isRenewing: renewing.includes(activeTab), isPulled, pull };
};

/** The installer's projects: his own, and those that others share with him. */
export default function Project() {
  const [activeTab, setActiveTab] = useState(OWN);
  const [searchValue, setSearchValue] = useState('');
  const [isShowProject, setShowProject] = useState(false);
  const { own, ownCount, shared, version, isLoaded, isLoggedIn } = useProjects();
  const { isRenewing, isPulled, pull } = useRenewal(activeTab, isLoggedIn);
  // Both filters exist all the time, as hooks can't be called by condition. `filter` below picks
  // the active one.
  const ownFilter = useProjectFilter();
  const sharedFilter = useProjectFilter();
  const isNoNet = useNoInternet();
  // `void` drops the promise, since an effect may return nothing but a cleanup function. The empty
  // list makes it run once per mount.
  useEffect(() => void initJPush(), []);

  const projects = activeTab === OWN ? own : shared;
  const filter = activeTab === OWN ? ownFilter : sharedFilter;
  // Typing stays fluent with a long list: the field shows `searchValue` at once, while the
  // filtering may lag behind with the earlier text.
  const typed = useDeferredValue(searchValue);
  const found = useMemo(
    () => searchProjects(filterProjectList(projects, filter.applied), typed),
    [projects, filter.applied, typed],
  );
  const bar = useSearchBar(found.length);

  useHeader({
    title: I18n.t('home.projects'),
    noBack: true,
    right: [
      { label: I18n.t('projectV2.searchEverywhere'), icon: 'fangdajing', onPress: () => navigate('Search') },
      { label: I18n.t('projectV2.sweepCode'), icon: 'saoma', onPress: () => void addByCode(activeTab) },
    ],
  });

  // `filter` is still that of the tab being left, so its open panel is closed before the change. A
  // tap on the active tab returns early and keeps the search text.
  const onTabPress = (index: number) => {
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
  // The choice of method opens only if `mayAddProject` agrees, for the floating button as well as
  // for `FirstProject`.
  const create = () => {
    if (mayAddProject()) setShowProject(true);
  };
  // Closes the choice first, then starts the chosen way. A scan also gets the active tab, while
  // creating by Wi-Fi doesn't depend on it.
  const begin = (way: 'scan' | 'create') => {
    setShowProject(false);
    void (way === 'scan' ? addByCode(activeTab) : createByWifi());
  };

  // Returns what to show instead of the list, or undefined for the list itself. The order of the
  // checks decides: known projects come first, so they stay on screen during a renewal or without
  // the Internet. With 3 projects of which the search finds none, it is `NoMatch`.
  const face = (): ReactNode => {
    if (projects.length) return found.length ? undefined : <NoMatch typed={searchValue} onClear={clear} />;
    if (!isLoaded) return <Skeleton rows={5} />;
    // Only reached when the active tab is empty. If there are own projects, that tab must be the
    // shared one, so the offer to log in appears only when there are no own projects either.
    if (!isLoggedIn) return own.length ? <NoShared /> : <LoginOffer />;
    // Comes before the check for the Internet, so a running renewal shows placeholders and the
    // failure appears only once it has ended.
    if (isRenewing) return <Skeleton rows={5} />;
    if (isNoNet) return <Failure title={I18n.t('projectV2.notRead')} error={{ kind: 'offline' }} onRetry={pull} />;
    return activeTab === OWN ? <FirstProject onCreate={create} /> : <NoShared />;
  };
  const page = face();
  // Without a login there is no pulling, just as arriving on a tab renews nothing then.
  const refresh = isLoggedIn ? <RefreshControl refreshing={isPulled} onRefresh={pull} /> : undefined;

  return (
    <View testID="first-screen" style={styles.page}>
      <View style={styles.top}>
        {projects.length ? (
          <SearchBar value={searchValue} onChangeText={setSearchValue} isHidden={bar.isHidden && !searchValue} />
        ) : null}
        <Tabs
          value={activeTab}
          onChange={onTabPress}
          tabs={[
            { value: OWN, label: I18n.t('projectV2.mine'), count: ownCount },
            { value: SHARED, label: I18n.t('projectV2.sharedWithMe'), count: shared.length },
          ]}
        />
        {projects.length > 1 ? <FilterBar filter={filter} /> : null}
      </View>
      <View style={styles.fill}>
        {isNoNet ? (
          <View style={styles.notice}>
            <Notice
              tone="danger"
              icon="zhuyi"
              text={I18n.t('projectV2.currentNetUseless')}
              action={I18n.t('projectV2.why')}
              onAction={explainNoInternet}
            />
          </View>
        ) : null}
        <Activation style={styles.notice} />
        {page ? (
          <ScrollView
            contentContainerStyle={styles.content}
            keyboardShouldPersistTaps="handled"
            refreshControl={refresh}
          >
            {page}
          </ScrollView>
        ) : (
          <ProjectList
            projects={found}
            version={version}
            typed={searchValue}
            choice={`${activeTab}${typed}${JSON.stringify(filter.applied)}`}
            refreshControl={refresh}
            onScrollBeginDrag={bar.onScrollBeginDrag}
            onScrollEndDrag={bar.onScrollEndDrag}
          />
        )}
        {activeTab === OWN && own.length && !searchValue ? (
          <View style={styles.float}>
            <FloatingButton icon="jia" label={I18n.t('projectV2.createNewProject')} onPress={create} />
          </View>
        ) : null}
        <FilterPanel filter={filter} />
      </View>
      <ChooseProjectMethodOld isOpen={isShowProject} onClosed={() => setShowProject(false)} _tabCreateOrScan={begin} />
      <DemoTip isWanted={isLoaded && !own.length && shared.some(({ extendGroup }) => !!extendGroup)} />
      <ShareReceipt onAccepted={() => (activeTab === SHARED ? pull() : onTabPress(SHARED))} />
    </View>
  );
}

/**
 * `content` grows to at least the height of the screen, so a short message can fill it. `float` is
 * taken out of the layout and lies over the list's lower right corner.
 */
const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: Colors.bg1 },
  fill: { flex: 1 },
  top: { paddingHorizontal: space.l, backgroundColor: Colors.bg3 },
  notice: { paddingHorizontal: space.l, paddingTop: space.m },
  content: { flexGrow: 1, gap: space.m, padding: space.l },
  float: { position: 'absolute', right: space.l, bottom: space.l },
});
