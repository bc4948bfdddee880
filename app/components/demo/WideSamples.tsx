/*
 * Draws a list of full-width components with invented data, each under a heading that names it.
 * The table of samples maps a heading to a function that draws the sample, and WideSamples calls
 * these functions in the order of the table. Samples that need state are small components of their
 * own, so that pressing one redraws only that one. Texts are chosen while drawing, not when the
 * module loads.
 */
import { type ReactNode, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { NpsRating } from '../feedback/NpsRating';
import { OnlineStatusTabs } from '../header/OnlineStatusTabs';
import { HomeRouterExchange, TwoAccessPoints, TwoDevices } from '../network/MixPictures';
import { MixSceneTip } from '../network/MixSceneTip';
import { NetworkItem } from '../network/NetworkItem';
import { BasicNavigate } from '../spare/BasicNavigate';
import { HomeTabHeader } from '../spare/HomeTabHeader';
import { ImageHeader } from '../spare/ImageHeader';
import { LoginBtn } from '../spare/LoginBtn';
import { NoNetworkPage } from '../spare/NoNetworkPage';
import { NoNetworkTip } from '../spare/NoNetworkTip';
import { NpsScoreBar } from '../spare/NpsScoreBar';
import { SearchView } from '../spare/SearchView';
import { SectionGap } from '../spare/SectionGap';
import { StepBar } from '../spare/StepBar';
import { StepDots } from '../spare/StepDots';
import { space, type } from '../theme';
import { words } from './words';

/**
 * A function rather than a constant, so that the words follow the language in use at the time of
 * drawing.
 */
const steps = () => [words('Project', '项目'), words('Internet', '外网'), words('Wi-Fi', '无线')];

/**
 * Holds the active tab, which OnlineStatusTabs takes from its parent. The state can't move into
 * the table's function: that is called as plain code, so its hooks would belong to WideSamples.
 */
function Tabs() {
  const [tab, setTab] = useState(0);
  return <OnlineStatusTabs activeTab={tab} tabPress={setTab} />;
}

/** The head of the project tab. Its search button opens the search bar in the head's place. */
function Search() {
  // The state lives above both parts that change it: the head's searchCallBack sets it, and the
  // search bar's cancelSearch, passed in through titleView, clears it.
  const [isSearching, setSearching] = useState(false);
  return (
    <HomeTabHeader
      moduleKey="Project"
      headTitle={words('Projects', '项目')}
      headValue={words('None yet', '暂无')}
      title={words('A project to look around in', '体验项目')}
      value={words('Nothing in it can be broken.', '可随意操作')}
      dataList={[]}
      isShowSearchModal={isSearching}
      searchCallBack={() => setSearching(true)}
      titleView={
        <View style={styles.search}>
          <SearchView cancelSearch={() => setSearching(false)} />
        </View>
      }
    />
  );
}

/**
 * Shared by both network items, which add their own sync state. Months count from zero in
 * Date.UTC, so 2 means March.
 */
const network = () => ({ networkName: words('Harbour View Hotel', '海景酒店'), createTime: Date.UTC(2024, 2, 5) });

/** Components as wide as their screen. */
const samples: Record<string, () => ReactNode> = {
  'HomeTabHeader, SearchView': () => <Search />,
  ImageHeader: () => <ImageHeader title={words('Forgotten password', '找回密码')} />,
  LoginBtn: () => <LoginBtn style={styles.login} />,
  BasicNavigate: () => <BasicNavigate configStepText={steps()} step={1} />,
  OnlineStatusTabs: () => <Tabs />,
  StepBar: () => <StepBar active={[true, true, false, false]} />,
  // The three flags go with the three texts of steps(), so change both together.
  StepDots: () => <StepDots active={[true, true, false]} stepText={steps()} />,
  'NetworkItem, SectionGap': () => (
    <>
      <NetworkItem networkItem={{ ...network(), syncNimboStatus: 'SYNCOK' }} />
      <SectionGap />
      <NetworkItem
        networkItem={{
          ...network(),
          syncNimboStatus: 'SYNCERR',
          syncErrorMsg: words('The cloud refused this name', '云端拒绝了该名称'),
        }}
      />
    </>
  ),
  MixSceneTip: () => (
    <MixSceneTip
      text={words('Serves only part of this network', '仅支持该网络的部分设备')}
      explainText={words(
        'The diagnosis reaches Vanlo devices. Kuma devices are left out of it and keep working.',
        '诊断仅支持 Vanlo 设备，Kuma 设备不参与诊断，仍可正常工作。',
      )}
      rightIcon
      modalbox={{ height: 330 }}
      containerStyle={styles.inset}
    />
  ),
  'TwoDevices, TwoAccessPoints, HomeRouterExchange': () => (
    <>
      <TwoDevices />
      <TwoAccessPoints />
      <HomeRouterExchange />
    </>
  ),
  NoNetworkTip: () => <NoNetworkTip />,
  NoNetworkPage: () => <NoNetworkPage />,
  'NpsScoreBar, NpsRating': () => (
    <View style={styles.inset}>
      <NpsScoreBar />
      <NpsRating npsId="scene" npsTitle={words('the tools', '工具')} />
    </View>
  ),
};

/**
 * The name can serve as the key because an object can't hold the same one twice. A sample that
 * shows several components lists them all in its name.
 */
export const WideSamples = () =>
  Object.entries(samples).map(([name, draw]) => (
    <View key={name} style={styles.sample}>
      <Text role="heading" style={styles.name}>
        {name}
      </Text>
      {draw()}
    </View>
  ));

/**
 * The negative margin lets a sample reach past its parent's sides by space.l. Headings add the
 * same margin back to line up with the parent again, and so do samples with the inset style.
 */
const styles = StyleSheet.create({
  sample: { marginHorizontal: -space.l, gap: space.s },
  name: { ...type.label, marginHorizontal: space.l },
  inset: { marginHorizontal: space.l, gap: space.m },
  search: { flex: 1, marginHorizontal: -space.l },
  login: { marginTop: 0 },
});
