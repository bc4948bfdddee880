import { StyleSheet, Text, View } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { Press } from '#/components/kit/Press';
import { Gradient } from '#/components/picture/Gradient';
import { radius, space, type } from '#/components/theme';
import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import { useRead } from '#/core/useRead';
import {
  getBossSystemPublishBoard,
  getBossSystemPublishOrder,
  getBossSystemUserRealname,
  type Ranked,
} from '#/features/company';
import { useLogin } from './useLogin';

/** Reads the user's rank by sales leads. It is absent if he has none. */
const readOwnRank = async (): Promise<{ rank?: number }> => {
  const order = await ensureSuccess(getBossSystemPublishOrder());
  return { rank: order?.found ? order.rank : undefined };
};

/** Reads the user's region, and the first three there. */
const readTopRanks = async (): Promise<{ bigZone: string; clueTopRankList: Ranked[] }> => {
  const { bigZone = '' } = (await ensureSuccess(getBossSystemUserRealname())) ?? {};
  if (!bigZone) return { bigZone, clueTopRankList: [] };
  const { results } = await ensureSuccess(getBossSystemPublishBoard(bigZone, 3));
  return { bigZone, clueTopRankList: results ?? [] };
};

const medals: Record<number, string> = { 1: '#F0AC40', 2: '#A1B7C6', 3: '#D3AC6B' };

const BLANK_LINE = '\u00a0';

/** A user with one of the first ranks, and his medal. */
function Portrait({ name, rank }: Ranked) {
  const medal = medals[rank];
  return (
    <View accessible role="img" aria-label={`${rank}. ${name}`} style={styles.figure}>
      <View style={[styles.portrait, medal ? { borderColor: medal } : null]}>
        <Iconfont name="account" size={26} color={Colors.primary5} />
        {medal ? (
          <View style={styles.cup}>
            <Iconfont name="trophy" size={12} color={medal} />
          </View>
        ) : null}
      </View>
      <Text numberOfLines={1} style={styles.name}>
        {name}
      </Text>
    </View>
  );
}

/** Takes the room of a portrait. */
const PortraitRoom = () => (
  <View aria-hidden style={styles.invisible}>
    <Portrait name={BLANK_LINE} rank={0} />
  </View>
);

/**
 * Shows the user's rank by sales leads, and the first three of his region. Their room is kept until they are read, and if
 * there are none: the buttons below must not move. A tap calls `onPress`.
 */
export function BackOfficeCard({ onPress }: { onPress: () => void }) {
  const t = I18n.t;
  const account = useLogin()?.account ?? '';
  const { data: own } = useRead(['clueRank', account], readOwnRank);
  const { data: region, error: regionError } = useRead(['topClueRanks', account], readTopRanks);
  const { bigZone = '', clueTopRankList = [] } = region ?? {};
  let note = BLANK_LINE;
  if (clueTopRankList.length) note = labelled(bigZone, t('userCenterIntl.top3Rank'));
  else if (region) note = t('userCenterIntl.noTopRanks');
  else if (regionError) note = t('userCenterIntl.ranksFailed');
  return (
    <View style={styles.card}>
      <Gradient from="#88B8FF" to="#2B6AFF" />
      <Press
        aria-label={`${t('userCenterIntl.bossSystem')}, ${t('userCenterIntl.showDetail')}`}
        onPress={onPress}
        style={styles.head}
      >
        <Iconfont name="account-tie" color={Colors.white} />
        <Text style={styles.title}>{t('userCenterIntl.bossSystem')}</Text>
        <Text style={styles.text}>{t('userCenterIntl.showDetail')}</Text>
        <Iconfont name="youjiantou02" size={20} color={Colors.white} />
      </Press>
      <View style={styles.line}>
        <Text style={styles.text}>{t('userCenterIntl.myClueRank')}</Text>
        <Text style={styles.rank}>{own ? (own.rank ?? t('userCenterIntl.noRank')) : '–'}</Text>
      </View>
      <View style={styles.board}>
        <Text style={type.note}>{note}</Text>
        <View style={styles.figures}>
          {clueTopRankList.length ? null : <PortraitRoom />}
          {clueTopRankList.map(({ name, rank }) => (
            <Portrait key={`${rank} ${name}`} name={name} rank={rank} />
          ))}
        </View>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  card: { gap: space.s, padding: space.l, borderRadius: radius.card, overflow: 'hidden' },
  head: { flexDirection: 'row', alignItems: 'center', gap: space.s, minHeight: 28 },
  title: { ...type.header, color: Colors.white, flex: 1 },
  text: { ...type.text, color: Colors.white },
  line: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  rank: { ...type.figure, color: Colors.white },
  board: { gap: space.m, padding: space.m, borderRadius: 12, backgroundColor: Colors.bg3 },
  figures: { flexDirection: 'row', justifyContent: 'space-around', gap: space.s },
  invisible: { opacity: 0 },
  figure: { flex: 1, alignItems: 'center', gap: space.xs },
  portrait: {
    width: 50,
    height: 50,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 2,
    borderColor: 'transparent',
    borderRadius: 25,
    backgroundColor: Colors.primary1,
  },
  cup: { position: 'absolute', right: -4, bottom: -4, padding: 3, borderRadius: 10, backgroundColor: Colors.bg3 },
  name: { ...type.note, color: Colors.text1 },
});
