import { StyleSheet, Text, View } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { Press } from '#/components/kit/Press';
import { Gradient } from '#/components/picture/Gradient';
import { radius, space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import { queryClient, useRead } from '#/core/useRead';
import {
  getBossSystemPublishBoard,
  getBossSystemPublishOrder,
  getBossSystemUserRealname,
  type Ranked,
} from '#/features/company';
import { useLogin } from './useLogin';

type Ranks = { success?: boolean; bigZone: string; myClueRank?: number; clueTopRankList: Ranked[] };

/**
 * Reads the user's region, his rank by sales leads and the first three there. Keeps former values that can't be read.
 */
const readRanks = async (before: Ranks = { bigZone: '', clueTopRankList: [] }): Promise<Ranks> => {
  const ranks = { ...before };
  const user = await getBossSystemUserRealname();
  if (user?.success) ranks.bigZone = user.bigZone ?? '';
  const order = await getBossSystemPublishOrder();
  if (order?.success && order.found) ranks.myClueRank = order.rank;
  if (!user?.bigZone) return ranks;
  const { success, results } = await getBossSystemPublishBoard(user.bigZone, 3);
  if (success && results?.length) ranks.clueTopRankList = results.map(({ name, rank }) => ({ name, rank }));
  return ranks;
};

const medals: Record<number, string> = { 1: '#F0AC40', 2: '#A1B7C6', 3: '#D3AC6B' };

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

/** Shows the user's rank by sales leads, and the first three of his region. A tap calls `onPress`. */
export function BackOfficeCard({ onPress }: { onPress: () => void }) {
  const t = I18n.t;
  const account = useLogin()?.account ?? '';
  const key = ['clueRanks', account];
  const { data } = useRead(key, () => readRanks(queryClient.getQueryData(key)));
  const { bigZone = '', myClueRank, clueTopRankList = [] } = data ?? {};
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
        <Text style={styles.rank}>{myClueRank ?? t('userCenterIntl.noRank')}</Text>
      </View>
      {clueTopRankList.length ? (
        <View style={styles.board}>
          <Text style={type.note}>{labelled(bigZone, t('userCenterIntl.top3Rank'))}</Text>
          <View style={styles.figures}>
            {clueTopRankList.map((entry) => (
              <Portrait key={`${entry.rank} ${entry.name}`} {...entry} />
            ))}
          </View>
        </View>
      ) : null}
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
  figures: { flexDirection: 'row', justifyContent: 'space-around' },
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
