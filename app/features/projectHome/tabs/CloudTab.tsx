import { type ReactNode, useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { shallowEqual, useSelector } from 'react-redux';
import { useHeader } from '#/components/header/useHeader';
import { useInsets } from '#/components/screen/useInsets';
import { OvraTabWebViewLoad } from '#/components/web/OvraTabWebViewLoad';
import { Colors } from '#/core/constants/Colors';
import { Constant } from '#/core/constants/Constant';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import type { StoreState } from '#/core/store/types';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { getAppVersion } from '#/platform/phone';
import { contentLabel } from '../contentLabel';
import { FirstTips, type Tip } from './FirstTips';
import { tabAddresses } from './tabAddresses';

type Name = keyof typeof tabAddresses;

type Props = { name: Name; title?: string; tips: ReactNode };

/** A tab whose content is a page of the cloud. Without a title the page has the whole height. */
function CloudTab({ name, title, tips }: Props) {
  useHeader({ title: title ?? '', noBack: true, hidden: title === undefined });
  const { top } = useInsets();
  // Draws the tab again when its address may have changed.
  useSelector(({ app, userCenter }: StoreState) => ({ app, userCenter }), shallowEqual);
  return (
    <View style={[styles.page, title === undefined && { paddingTop: top }]}>
      <OvraTabWebViewLoad uri={tabAddresses[name]()} />
      {tips}
    </View>
  );
}

type TipFlag = 'discoverTipShow' | 'productTipShow' | 'schemeTipShow';
const setters = {
  discoverTipShow: appActions.setDiscoverTipShow,
  productTipShow: appActions.setProductTipShow,
  schemeTipShow: appActions.setSchemeTipShow,
};

/** Shown until the user has seen them once in this version of the application. */
function VersionTips({ flag, tips }: { flag: TipFlag; tips: Tip[] }) {
  const [version] = useState(getAppVersion);
  const due = useSelector(({ guide }: StoreState) => guide[flag] !== version);
  if (!Constant.isIntlVersion()) return null;
  return <FirstTips tips={tips} due={due} onDone={() => store.dispatch(setters[flag](version))} />;
}

const discoverTips = [
  { name: 'discoverNews', icon: 'newspaper' },
  { name: 'discoverCases', icon: 'office-building' },
  { name: 'discoverFilms', icon: 'play-circle' },
  { name: 'discoverShare', icon: 'share-variant' },
];

export function DiscoveryTab() {
  const label = contentLabel();
  // biome-ignore lint/correctness/useExhaustiveDependencies: once, when the tab is opened for the first time
  useEffect(() => trackEvent(eventRecords.evClickDiscoveryTab, { label }), []);
  return <CloudTab name="Discovery" title={label} tips={<VersionTips flag="discoverTipShow" tips={discoverTips} />} />;
}

const productTips = [
  { name: 'productChoose', icon: 'cart' },
  { name: 'productPlan', icon: 'clipboard-list' },
];

export function ProductTab() {
  useEffect(() => trackEvent(eventRecords.prodList), []);
  return <CloudTab name="Create" tips={<VersionTips flag="productTipShow" tips={productTips} />} />;
}

const schemeTips = [{ name: 'scheme', icon: 'file-document' }];

export function SchemeTab() {
  useEffect(() => trackEvent(eventRecords.evClickSchemeTab), []);
  return (
    <CloudTab
      name="Scheme"
      title={I18n.t('makeSchemes.quotes')}
      tips={<VersionTips flag="schemeTipShow" tips={schemeTips} />}
    />
  );
}

const styles = StyleSheet.create({ page: { flex: 1, backgroundColor: Colors.bg3 } });
