import { Image, StyleSheet, Text, View } from 'react-native';
import { useSelector } from 'react-redux';
import { Iconfont } from '#/components/icon/Iconfont';
import { Press } from '#/components/kit/Press';
import { usePageWidth } from '#/components/pageWidth';
import { Carousel } from '#/components/screen/Carousel';
import { radius, space, type } from '#/components/theme';
import { addressOf, type Banner } from '#/components/web/banner';
import { Colors } from '#/core/constants/Colors';
import type { StoreState } from '#/core/store/types';
import { I18n } from '#/core/text/I18n';
import { openBanner, SHOP_BANNER } from './help';

const MIN_HEIGHT = 180;
/** Wide banners become higher, because a flatter one would cut off too much of its picture. */
const MAX_ASPECT_RATIO = 2.7;

const noBanners: Banner[] = [];

const isLink = ({ index, url }: Banner) => index === SHOP_BANNER || !!url;

const Shop = ({ height }: { height: number }) => (
  <Press role="link" onPress={() => openBanner()} style={[styles.picture, styles.shop, { height }]}>
    <Iconfont name="shopping" size={64} color={Colors.primary5} />
    <Text style={type.title}>{I18n.t('homeService.onlineMall')}</Text>
  </Press>
);

/** Shows the cloud's banners one after another, or a link to the maker's shop if there are none. */
export function Banners() {
  // Not measured: the page below would jump once it is.
  const width = usePageWidth() - 2 * space.l;
  const height = Math.max(MIN_HEIGHT, width / MAX_ASPECT_RATIO);
  const list = useSelector(({ app }: StoreState): Banner[] => app.homeData?.banners?.list ?? noBanners);
  if (!list.length) return <Shop height={height} />;
  return (
    <View style={[styles.picture, { height }]}>
      <Carousel key={list.length} width={width} height={height} nowStyle={styles.now} dotsStyle={styles.dots}>
        {list.map((banner) => (
          <Press
            key={banner.index}
            role={isLink(banner) ? 'link' : 'img'}
            aria-label={banner.title}
            disabled={!isLink(banner)}
            onPress={() => openBanner(banner)}
          >
            <Image source={{ uri: addressOf(banner.img) }} resizeMode="cover" style={{ width, height }} />
          </Press>
        ))}
      </Carousel>
    </View>
  );
}

const styles = StyleSheet.create({
  picture: { borderRadius: radius.card, overflow: 'hidden', backgroundColor: Colors.primary1 },
  shop: { alignItems: 'center', justifyContent: 'center', gap: space.s },
  dots: { bottom: space.m },
  now: { width: 16, backgroundColor: Colors.primary5 },
});
