import { useIsFocused, useNavigation } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import { Image, StyleSheet, useWindowDimensions, View } from 'react-native';
import { useSelector } from 'react-redux';
import { Iconfont } from '#/components/icon/Iconfont';
import { Press } from '#/components/kit/Press';
import { Pager } from '#/components/screen/Pager';
import { radius, space } from '#/components/theme';
import { _navigateToAd, type Banner } from '#/components/web/banner';
import { Colors } from '#/core/constants/Colors';
import { Urls } from '#/core/constants/Urls';
import { displayModeObj } from '#/core/helpers/bannerModes';
import type { StoreState } from '#/core/store/types';
import { eventRecords } from '#/core/telemetry/eventRecords';

type BannerList = { list?: Banner[]; displayMode?: string };

const HEIGHT = 80;
const TURN_MS = 4000;

function Picture({ banner, width }: { banner: Banner; width: number }) {
  const [loaded, setLoaded] = useState(false);
  const navigation = useNavigation();
  const leads = !!banner.url;
  return (
    <Press
      role={leads ? 'link' : 'img'}
      aria-label={banner.title}
      disabled={!leads}
      onPress={() => _navigateToAd(banner, navigation, eventRecords.evClickWeektickets)}
      style={[styles.picture, { width }]}
    >
      {loaded ? null : <Iconfont name="image" size={32} color={Colors.text4} />}
      <Image
        source={{ uri: Urls.nimbo4 + banner.img }}
        resizeMode="stretch"
        onLoad={() => setLoaded(true)}
        style={styles.image}
      />
    </Press>
  );
}

function Carousel({ banners, width }: { banners: Banner[]; width: number }) {
  const [page, setPage] = useState(0);
  const inSight = useIsFocused();
  useEffect(() => {
    if (!inSight || banners.length < 2) return;
    const timer = setTimeout(() => setPage((page + 1) % banners.length), TURN_MS);
    return () => clearTimeout(timer);
  }, [page, inSight, banners.length]);
  return (
    <View>
      <Pager width={width} page={page} onPage={setPage} style={{ width, height: HEIGHT, flexGrow: 0 }}>
        {banners.map((banner) => (
          <Picture key={banner.index} banner={banner} width={width} />
        ))}
      </Pager>
      {banners.length > 1 ? (
        <View style={styles.dots}>
          {banners.map(({ index }, at) => (
            <View key={index} style={[styles.dot, at === page && styles.now]} />
          ))}
        </View>
      ) : null}
    </View>
  );
}

/** What the cloud's editors show to the user. */
export function UserCenterBanner() {
  const { width: window } = useWindowDimensions();
  const stored = useSelector(({ userCenter }: StoreState) => userCenter.userCenterBannerList as BannerList | null);
  const { list = [], displayMode } = stored ?? {};
  if (!list.length) return null;
  const width = window - 24;
  const banners = [...list].sort((a, b) => a.index - b.index);
  if (displayMode === displayModeObj.rotation) return <Carousel key={list.length} banners={banners} width={width} />;
  return (
    <View style={styles.list}>
      {banners.map((banner) => (
        <Picture key={banner.index} banner={banner} width={width} />
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  list: { gap: 10 },
  picture: {
    height: HEIGHT,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.card,
    overflow: 'hidden',
    backgroundColor: Colors.line4,
  },
  image: { position: 'absolute', width: '100%', height: '100%' },
  dots: { position: 'absolute', bottom: 2, alignSelf: 'center', flexDirection: 'row', gap: space.xs },
  dot: { width: 8, height: 2, borderRadius: 1, backgroundColor: Colors.text3 },
  now: { backgroundColor: Colors.white },
});
