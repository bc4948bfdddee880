import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { Image, StyleSheet, View } from 'react-native';
import { useSelector } from 'react-redux';
import { Iconfont } from '#/components/icon/Iconfont';
import { Press } from '#/components/kit/Press';
import { usePageWidth } from '#/components/pageWidth';
import { Carousel } from '#/components/screen/Carousel';
import { radius } from '#/components/theme';
import { _navigateToAd, type Banner } from '#/components/web/banner';
import { Colors } from '#/core/constants/Colors';
import { Urls } from '#/core/constants/Urls';
import { displayModeObj } from '#/core/helpers/bannerModes';
import type { StoreState } from '#/core/store/types';
import { eventRecords } from '#/core/telemetry/eventRecords';

type BannerList = { list?: Banner[]; displayMode?: string };

const HEIGHT = 80;

/** A banner. A tap opens its page, if it has one. */
function Picture({ banner, width }: { banner: Banner; width: number }) {
  const [loaded, setLoaded] = useState(false);
  const navigation = useNavigation();
  const isLink = !!banner.url;
  return (
    <Press
      role={isLink ? 'link' : 'img'}
      aria-label={banner.title}
      disabled={!isLink}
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

/**
 * Shows the cloud's banners for the tab "Me", one after another or all below each other. Shows nothing if there are
 * none.
 */
export function UserCenterBanner() {
  const pageWidth = usePageWidth();
  const storedBanners = useSelector(
    ({ userCenter }: StoreState) => userCenter.userCenterBannerList as BannerList | null,
  );
  const { list = [], displayMode } = storedBanners ?? {};
  if (!list.length) return null;
  const width = pageWidth - 24;
  const banners = [...list].sort((a, b) => a.index - b.index);
  if (displayMode === displayModeObj.rotation) {
    return (
      <Carousel key={list.length} width={width} height={HEIGHT}>
        {banners.map((banner) => (
          <Picture key={banner.index} banner={banner} width={width} />
        ))}
      </Carousel>
    );
  }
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
});
