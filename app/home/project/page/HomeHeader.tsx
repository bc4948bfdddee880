/*
 * Draws the head of the first tab from its props and keeps no state of its own. An undefined
 * `userName` turns the user's line into the login prompt, `onChoose` turns the title into a
 * button, and `home` adds the line with state and traffic. On that line, `Speeds` brings both
 * rates to one unit and hands each to `Speed`, once as text to show and once as text to be read
 * out.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Iconfont, type IconName } from '#/components/icon/Iconfont';
import { Press } from '#/components/kit/Press';
import { pageColumn } from '#/components/pageWidth';
import { Gradient } from '#/components/picture/Gradient';
import { useInsets } from '#/components/screen/useInsets';
import { radius, size, space, type Tone, tones, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { type Rate, ratesInOneUnit, rateText } from '#/core/helpers/rates';
import { I18n, numberText, withUnit } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { AddMenu } from '../add/AddMenu';

/**
 * `tone` colours the icon and the words alike; the pill behind them stays white.
 */
export type HomeStatus = { tone: Tone; icon: IconName; text: string };

const Status = ({ tone, icon, text }: HomeStatus) => (
  <View role="status" style={styles.status}>
    <Iconfont name={icon} size={16} color={tones[tone].text} />
    <Text numberOfLines={1} style={[styles.statusText, { color: tones[tone].text }]}>
      {text}
    </Text>
  </View>
);

/**
 * A screen reader reads `label` and `rate` as one image, while the screen has `shown`. The two
 * differ because the download appears as a bare number, which would mean little when heard alone.
 */
const Speed = ({ icon, label, rate, shown }: { icon: IconName; label: string; rate: string; shown: string }) => (
  <View role="img" aria-label={`${label} ${rate}`} style={styles.speed}>
    <Iconfont name={icon} size={16} color={Colors.white} />
    <Text style={styles.rate}>{shown}</Text>
  </View>
);

/** The traffic of the home, with one unit for both speeds. */
const Speeds = (rate: Rate) => {
  // The converted numbers are for the screen, where the unit follows the upload and counts for the
  // download too. The spoken labels take the unconverted rates, as each is heard by itself.
  const { up, down, unit } = ratesInOneUnit(rate);
  return (
    <>
      <Speed
        icon="arrow-down"
        label={I18n.t('NetInfoDetail.downloadSpeed')}
        rate={rateText(rate.down)}
        shown={numberText(down)}
      />
      <Speed
        icon="arrow-up"
        label={I18n.t('NetInfoDetail.uploadSpeed')}
        rate={rateText(rate.up)}
        shown={withUnit(up, unit)}
      />
    </>
  );
};

/**
 * Only undefined means signed out: an empty `userName` would still bring the add menu and hide the
 * red dot.
 */
type Props = {
  /** Undefined if no user is signed in. */
  userName?: string;
  /**
   * Called from the same button whether it bears the user's name or the login prompt, so the
   * caller must decide where it leads.
   */
  onUser: () => void;
  /**
   * Without it, `status` and `rates` have no effect, because their whole line is left out. The add
   * menu depends on `userName` instead and may get no home.
   */
  home?: NetworkRecord;
  /** The home's name, or else the application's. */
  title: string;
  /** What the application is for, while no home is known. */
  text?: string;
  status?: HomeStatus;
  /**
   * May be undefined while the traffic is unread; the space for it then stays empty, so that
   * nothing moves when the speeds arrive.
   */
  rates?: Rate;
  /** Lets the user choose another home. */
  onChoose?: () => void;
};

/**
 * The blue head of the first tab: the user or the login, the home's name, its state and its traffic. It stays in place
 * while the page scrolls.
 */
export function HomeHeader({ userName, onUser, home, title, text, status, rates, onChoose }: Props) {
  const { top } = useInsets();
  // Built once for both forms of the title. The button and the plain view share a style, so the
  // name keeps its place whether or not another home can be chosen.
  const name = (
    <Text role="heading" numberOfLines={1} style={styles.name}>
      {title}
    </Text>
  );
  // A top inset of 0 is replaced by 20: the padding is then 20 + `space.xs`, while an inset of 44
  // gives 44 + `space.xs`.
  return (
    <View style={[styles.head, { paddingTop: (top || 20) + space.xs }]}>
      <Gradient from={Colors.primary5} to={Colors.primary6} />
      <View style={[styles.column, pageColumn()]}>
        <View style={styles.line}>
          <Press onPress={onUser} style={styles.user}>
            <View style={styles.picture}>
              <Iconfont name="account" size={22} color={Colors.primary5} />
              {userName === undefined ? <View style={styles.dot} /> : null}
            </View>
            <Text numberOfLines={1} style={styles.userName}>
              {userName ?? I18n.t('project.loginMore')}
            </Text>
          </Press>
          {userName === undefined ? null : <AddMenu home={home} />}
        </View>
        {onChoose ? (
          <Press onPress={onChoose} aria-label={I18n.t('project.otherHome', { name: title })} style={styles.choose}>
            {name}
            <Iconfont name="chevron-down" size={24} color={Colors.white} />
          </Press>
        ) : (
          <View style={styles.choose}>{name}</View>
        )}
        {text ? <Text style={styles.text}>{text}</Text> : null}
        {home ? (
          <View style={styles.facts}>
            {status ? <Status {...status} /> : null}
            <View style={styles.speeds}>{rates ? <Speeds {...rates} /> : null}</View>
          </View>
        ) : null}
      </View>
    </View>
  );
}

/**
 * `overflow: 'hidden'` on the head cuts the gradient to the rounded corners. The `flexShrink` of
 * the names lets a long one be truncated instead of pushing the add menu or the chevron out of the
 * line.
 */
const styles = StyleSheet.create({
  head: {
    paddingBottom: space.l,
    borderBottomLeftRadius: 22,
    borderBottomRightRadius: 22,
    overflow: 'hidden',
    backgroundColor: Colors.primary5,
  },
  column: { paddingHorizontal: space.l },
  line: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: space.m },
  user: { flexShrink: 1, flexDirection: 'row', alignItems: 'center', gap: space.s, minHeight: size.touch },
  picture: {
    width: 32,
    height: 32,
    borderRadius: 16,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: Colors.white,
  },
  dot: {
    position: 'absolute',
    top: 0,
    right: 0,
    width: 9,
    height: 9,
    borderRadius: 5,
    borderWidth: 1,
    borderColor: Colors.white,
    backgroundColor: Colors.danger5,
  },
  userName: { ...type.text, flexShrink: 1, color: Colors.white },
  choose: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 2,
    minHeight: size.touch,
    maxWidth: '100%',
    alignSelf: 'flex-start',
  },
  name: { fontSize: 24, lineHeight: 30, fontWeight: '700', color: Colors.white, flexShrink: 1 },
  text: { ...type.text, color: Colors.white },
  facts: {
    minHeight: 28,
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    gap: space.s,
  },
  status: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    flexShrink: 1,
    paddingLeft: 6,
    paddingRight: 10,
    paddingVertical: 4,
    borderRadius: radius.full,
    backgroundColor: Colors.white,
  },
  statusText: { ...type.label, flexShrink: 1 },
  // Keeps room for the speeds, which are read later: on a line of their own, they would push the page down.
  speeds: { minWidth: 146, minHeight: 20, flexDirection: 'row', alignItems: 'center', gap: space.s },
  speed: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  rate: { ...type.label, color: Colors.white },
});
