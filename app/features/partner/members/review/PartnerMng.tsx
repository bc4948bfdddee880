/*
 * Reads a distributor's registered partners together with the reviewer's role, filters them on the
 * device and shows them as rows. One query supplies both, and the search narrows only the partners
 * already read, so typing sends no request. A press on a waiting partner hands the row, the role
 * and a refetch function to the review page through the route's parameters. That page can then
 * work without reading them again, and can bring this list up to date when the review is sent.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Empty } from '#/components/screen/Empty';
import { LongRows } from '#/components/screen/LongRows';
import { Notice } from '#/components/screen/Notice';
import { Reading } from '#/components/screen/Reading';
import { Row } from '#/components/screen/Row';
import { Screen } from '#/components/screen/Screen';
import { SearchField } from '#/components/screen/SearchField';
import { SignedIn } from '#/components/screen/SignedIn';
import { StatusBadge } from '#/components/screen/StatusBadge';
import { space } from '#/components/theme';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { searchTextOf } from '#/core/text/searchTextOf';
import { useRead } from '#/core/useRead';
import { PARTNERS_KEY, type RegisteredPartner, readReviewer, WAITS_FOR_REVIEW } from './registeredPartners';

/**
 * The position is the partner's `state`: 0 is pending, 1 reviewing, 2 certified. Reordering the
 * entries would put the wrong badge on each moved state.
 */
const states = [
  { key: 'Partner.pending', tone: 'warning' },
  { key: 'Partner.reviewing', tone: 'neutral' },
  { key: 'Partner.Certified', tone: 'success' },
] as const;

function PartnerRow({ partner, onPress }: { partner: RegisteredPartner; onPress: () => void }) {
  const { companyName, couponCount, state } = partner;
  // A state beyond the table, such as 3, gives undefined here, and the row then has no badge.
  const badge = states[state];
  return (
    <Row
      title={companyName}
      icon="youhuiquan"
      note={I18n.t('Partner.couponCount', { count: couponCount })}
      right={badge && <StatusBadge text={I18n.t(badge.key)} tone={badge.tone} />}
      onPress={state === WAITS_FOR_REVIEW ? onPress : undefined}
    />
  );
}

/**
 * Lists a distributor's partners, which the user can search. A press on one who waits for a review opens the page for
 * it.
 */
function Partners({ account }: { account: string }) {
  const t = I18n.t;
  const [search, setSearch] = useState('');
  // The account is part of the key, so the lists of two accounts are held apart. `readReviewer`
  // reads partners and role together, and a failure of either one fails the whole query.
  const query = useRead([PARTNERS_KEY, account], () => readReviewer(account));
  // The typed text and the partner's text both pass through `searchTextOf`, so they are compared
  // in the same form.
  const searchText = searchTextOf(search.trim());
  // Undefined until the query has data, which the screen below treats like an empty result: it
  // scrolls by itself unless there are rows for `LongRows`. Name and mail address are joined by a
  // space, so one search covers both.
  const foundPartners = query.data?.partners.filter(({ companyName, account: mail }) =>
    searchTextOf(`${companyName} ${mail}`).includes(searchText),
  );
  // Serves the pull to refresh here and also travels to the review page, which calls it after a
  // successful review.
  const refresh = () => void query.refetch();
  return (
    <Screen
      scroll={!foundPartners?.length}
      top={<SearchField value={search} onChangeText={setSearch} style={{ paddingVertical: 8 }} />}
      refreshing={query.isRefetching}
      onRefresh={refresh}
    >
      <Reading
        query={query}
        failure={t('Partner.listFailed')}
        isEmpty={({ partners }) => !partners.length}
        empty={<Empty icon="mystaff" title={t('Partner.noPartners')} text={t('Partner.noPartnersNote')} />}
      >
        {({ partners, roleInfo }) =>
          foundPartners?.length ? (
            <LongRows
              key={searchText}
              data={foundPartners}
              keyExtractor={({ documentId }) => documentId}
              refreshing={query.isRefetching}
              onRefresh={refresh}
              ListHeaderComponent={
                partners.some(({ state }) => state === WAITS_FOR_REVIEW) ? (
                  <View style={styles.notice}>
                    <Notice tone="primary" text={t('Partner.pendingTip')} />
                  </View>
                ) : null
              }
              renderRow={(item) => (
                <PartnerRow partner={item} onPress={() => navigate('ReviewPartner', { roleInfo, item, refresh })} />
              )}
            />
          ) : (
            <Empty icon="fangdajing" title={t('RegisterIntl.notFound')} />
          )
        }
      </Reading>
    </Screen>
  );
}

/** The partners who have registered with the user's company. */
export default function PartnerMng() {
  useHeader({ title: I18n.t('Partner.registeredMng') });
  return <SignedIn>{(account) => <Partners account={account} />}</SignedIn>;
}

const styles = StyleSheet.create({ notice: { marginBottom: space.m } });
