import { StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { useSelector } from 'react-redux';
import { Iconfont } from '#/components/icon/Iconfont';
import { Press } from '#/components/kit/Press';
import { usePageWidth } from '#/components/pageWidth';
import { textWidth } from '#/components/textWidth';
import { lineOf, radius, type } from '#/components/theme';
import { addressOf } from '#/components/web/banner';
import { openWebPage } from '#/components/web/openWebPage';
import { Colors } from '#/core/constants/Colors';
import { Constant } from '#/core/constants/Constant';
import { Provider, Sale } from '#/core/helpers/roles';
import { navigate } from '#/core/navigation';
import type { StoreState } from '#/core/store/types';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { chatPage } from '#/services/cloud/supportPages';

type Banner = { appkey?: string; url?: string };
type Key = 'speedtest' | 'customerService' | 'ovraProgramIntl' | 'ovraProgram' | 'boss';
type Tool = { key: Key; label: string; icon: string; banner?: Banner };

const onToolPress = (key: Key, title: string, banner?: Banner) => {
  const actions: Record<Key, () => void> = {
    speedtest: () => navigate('SpeedTestIndex'),
    customerService: () => openWebPage(title, chatPage()),
    ovraProgramIntl: () => openWebPage(title, '/#/partner/program'),
    ovraProgram: () => openWebPage(title, '/#/partner/program'),
    boss: () => openWebPage(title, addressOf(banner?.url ?? '') || '/#/boss'),
  };
  trackEvent(eventRecords.evApp2Home2Tool, key);
  actions[key]();
};

/** Returns the third tool: for service providers and sellers their back office, else the partner programme. */
const useProgramme = (): Tool => {
  const type = useSelector(
    ({ userCenter }: StoreState) => (userCenter.teamMembers as { team?: { teamType?: string } } | null)?.team?.teamType,
  );
  const banners = useSelector(({ userCenter }: StoreState) => userCenter.userCenterBannerList) as {
    list?: Banner[];
  } | null;
  if (Constant.isIntlVersion()) return { key: 'ovraProgramIntl', label: 'home.ovraProgram', icon: 'yizhichi' };
  const banner = Array.isArray(banners?.list) ? banners.list.find(({ appkey }) => appkey === 'boss') : undefined;
  return banner || type === Provider || type === Sale
    ? { key: 'boss', label: 'projectV2.bossSystem', icon: 'view-dashboard', banner }
    : { key: 'ovraProgram', label: 'home.ovraProgram', icon: 'yizhichi' };
};

/** Wider tiles aren't higher. */
const MAX_SCALED_WIDTH = 130;

/**
 * Shows three tools above the projects: a speed test, the customer service, and the partner programme or, for service
 * providers and sellers, their back office.
 */
export function ToolBar() {
  const width = usePageWidth(true);
  const { fontScale } = useWindowDimensions();
  const programme = useProgramme();
  const tools: Tool[] = [
    { key: 'speedtest', label: 'projectV2.speedTest', icon: 'cesu_new' },
    { key: 'customerService', label: 'home.customerService', icon: 'headset' },
    programme,
  ];
  /** The width of a tile. */
  const tile = (width - 48) / 3;
  const height = (Math.min(tile, MAX_SCALED_WIDTH) * 60) / 104;
  const picture = Math.min(height * 0.45, height - 34);
  const padding = Constant.isIntlVersion() ? 6 : 12;
  // Beside the second line of a long label there is no room for the picture.
  const isLong = tools.some(({ label }) => textWidth(I18n.t(label), type.label) * fontScale > tile - padding);
  return (
    <View style={styles.bar}>
      {tools.map(({ key, label, icon, banner }) => {
        const title = I18n.t(label);
        return (
          <View key={key} style={{ width: tile }}>
            <Press
              onPress={() => onToolPress(key, title, banner)}
              style={[
                styles.tile,
                { minHeight: height, paddingTop: padding, paddingLeft: padding },
                isLong && { paddingBottom: picture + 4 },
              ]}
            >
              <Iconfont name={icon} size={picture} color={`${Colors.primary5}66`} style={styles.picture} />
              <Text numberOfLines={2} style={styles.label}>
                {title}
              </Text>
            </Press>
            {key === 'boss' ? (
              <View pointerEvents="none" style={styles.hint}>
                <Text numberOfLines={1} style={styles.hintText}>
                  {I18n.t('projectV2.bossHint')}
                </Text>
              </View>
            ) : null}
          </View>
        );
      })}
    </View>
  );
}

const styles = StyleSheet.create({
  bar: {
    flexDirection: 'row',
    justifyContent: 'space-between',
    marginHorizontal: 4,
    paddingVertical: 8,
    paddingHorizontal: 12,
  },
  tile: {
    flexGrow: 1,
    borderRadius: radius.tile,
    overflow: 'hidden',
    backgroundColor: Colors.primary1,
  },
  picture: { position: 'absolute', right: 6, bottom: 4 },
  label: { ...type.text, fontWeight: '600', lineHeight: lineOf(18) },
  hint: {
    position: 'absolute',
    top: -6,
    left: 0,
    width: 50,
    alignItems: 'center',
    borderRadius: radius.badge,
    borderBottomLeftRadius: 0,
    backgroundColor: Colors.warning5,
  },
  hintText: { ...type.note, color: Colors.white },
});
