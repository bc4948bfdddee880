import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Empty } from '#/components/screen/Empty';
import { Reading } from '#/components/screen/Reading';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { SignedIn } from '#/components/screen/SignedIn';
import { navigate, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { OwnStanding } from './OwnStanding';
import { SubAccountRow } from './SubAccountRow';
import { isMaster, type SubAccountRecord, useReadSubAccounts } from './subAccounts';

/** Lists the user's sub-accounts and their applications. A user without a master account can apply to one here. */
export default function StaffListIntl({ route }: ScreenProps<'StaffListIntl'>) {
  const { title } = route.params ?? {};
  useHeader({ title: title || I18n.t('Partner.subAccounts') });
  return <SignedIn>{(account) => <SubAccounts account={account} title={title} />}</SignedIn>;
}

/**
 * If the user has a master account, lists its sub-accounts and the applications of other users to become one. Otherwise
 * shows the user's own application to become a sub-account.
 */
function SubAccounts({ account, title }: { account: string; title?: string }) {
  const t = I18n.t;
  const query = useReadSubAccounts(account);
  const role = query.data?.role;
  const applies = role && !isMaster(role);
  useHeader({ title: title || t(applies ? 'Partner.becomeSubAccount' : 'Partner.subAccounts') });
  if (applies) return <OwnStanding account={account} />;
  return (
    <Screen
      refreshing={query.isRefetching}
      onRefresh={() => void query.refetch()}
      foot={
        role ? (
          <Button type="primary" onPress={() => navigate('StaffAddIntl')}>
            {t('Partner.bindMember')}
          </Button>
        ) : undefined
      }
    >
      <Reading
        query={query}
        failure={t('Partner.getSubFailed')}
        isEmpty={({ openApplications, boundAccounts, refusedApplications }) =>
          !openApplications.length && !boundAccounts.length && !refusedApplications.length
        }
        empty={<Empty icon="mystaff" title={t('Partner.noSubAccounts')} text={t('Partner.noSubAccountsText')} />}
      >
        {({ openApplications, boundAccounts, refusedApplications }) => (
          <>
            <Section title={t('Partner.waiting')} list={openApplications} />
            <Section title={t('Partner.subAccounts')} list={boundAccounts} />
            <Section title={t('Partner.rejected')} list={refusedApplications} />
          </>
        )}
      </Reading>
    </Screen>
  );
}

const Section = ({ title, list }: { title: string; list: SubAccountRecord[] }) =>
  list.length ? (
    <Rows title={title}>
      {list.map((item) => (
        <SubAccountRow
          key={item.id ?? item.subUserId}
          item={item}
          onItemPressed={() => navigate('staffDetailIntl', { item })}
        />
      ))}
    </Rows>
  ) : null;
